/*
 * Sorts unknown payloads by shape before they are used as a board, with a plain yes or no. The
 * checks stop at the outer lists and records, plus two lists within a client's `numbers`; what the
 * lists hold isn't looked at.
 */
import { DATA_SOURCES } from '../cockpits/pod-economics/pod-economics-view'
import { isRecord } from '../contract/bound-answer'

/** They tell whether a payload has the shape of a board. They look at no value. */

const CLIENT_LISTS = ['weeks', 'weekRail', 'topAds', 'winningAds', 'messaging', 'sprint', 'angleOrder']
const CLIENT_RECORDS = ['tiles', 'selectedWeek', 'latestWeek', 'launches', 'whatsWorking', 'numbers']

/**
 * A client without weeks needs nothing but a name, so that state is settled before the lists and
 * records are asked for.
 */
function isClientBoardState(value: unknown): boolean {
  if (!isRecord(value) || typeof value.clientName !== 'string') return false
  if (value.state === 'no_weeks') return true
  const { numbers } = value
  return (
    value.state === 'ready' &&
    typeof value.clientId === 'string' &&
    CLIENT_LISTS.every((key) => Array.isArray(value[key])) &&
    CLIENT_RECORDS.every((key) => isRecord(value[key])) &&
    isRecord(numbers) &&
    Array.isArray(numbers.series) &&
    Array.isArray(numbers.thisWeekVsLast)
  )
}

/**
 * The audience decides which halves may be there: `client` has no agency, `internal` has no client
 * and `exec` needs both. A forbidden key fails even when it holds `undefined`. An unknown audience
 * fails too.
 */
export function isTalvrennBoardView(value: unknown): boolean {
  if (!isRecord(value)) return false
  const hasClient = isClientBoardState(value.client)
  if (value.audience === 'client') return hasClient && !Object.hasOwn(value, 'agency')
  if (value.audience === 'exec') return hasClient && isRecord(value.agency)
  return value.audience === 'internal' && isRecord(value.agency) && !Object.hasOwn(value, 'client')
}

const POD_ECONOMICS_LISTS = [
  ...['people', 'brands', 'snapshots', 'goneBrands'],
  ...['pricingFloors', 'unitEconomics', 'revenueAtRisk', 'notFromSheet'],
]
const POD_ECONOMICS_RECORDS = ['totals', 'assumptions', 'sheetTotals']

/**
 * `dataSource` has to be one of the known sources, not just some text.
 */
export function isPodEconomicsView(value: unknown): boolean {
  return (
    isRecord(value) &&
    typeof value.workspaceName === 'string' &&
    DATA_SOURCES.some((source) => source === value.dataSource) &&
    typeof value.sheetAgentRate === 'number' &&
    POD_ECONOMICS_LISTS.every((key) => Array.isArray(value[key])) &&
    POD_ECONOMICS_RECORDS.every((key) => isRecord(value[key]))
  )
}
