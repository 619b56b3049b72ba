/*
 * Builds the clients part of the board: a tile per service mix, a row per client and a footer of
 * totals. Figures come from the current month's model result, and the context's change function
 * sets them beside the previous month when there is one. Rows join three sources by client id: the
 * client as entered, its overage from the result, and the same client a month earlier. The small
 * helpers below decide what stands in for a missing name or amount.
 */
import { plural } from '../../../../bridge/counted'
import type { AgencyClient, ZelnorClientDetails } from '../model/agency-input'
import type { BookSummary } from '../model/agency-model'
import type { Amount } from '../model/arithmetic'
import type { AmountFormat, BoardViewContext, Direction } from './board-comparison'
import { type BoardFigure, figure, toneOf } from './board-figures'
import {
  DASH_TEXT,
  formatCount,
  formatHours,
  formatPlain,
  formatUsd,
  NOT_AVAILABLE,
  overageText,
  usdPerMonth,
} from './figure-texts'
import type { BoardClientRow, BoardClients, ZelnorClientCells } from './leadership-board-view'
import { SERVICE_MIX_LABEL, SERVICE_MIX_ORDER } from './role-labels'

export function clientsSection(context: BoardViewContext): BoardClients {
  const { current, previous, change, previousMonthName } = context
  const { mixes, clientOverage, book } = current.result
  const overages = new Map(clientOverage.map(({ clientId, overageBilling }) => [clientId, overageBilling]))
  // Without a previous month this is an empty map, so each client simply has no prior. Matching is
  // by id, so a renamed client still finds its earlier retainer.
  const priorClients = new Map(previous?.input.clients.map((client) => [client.clientId, client]))
  return {
    mixTiles: SERVICE_MIX_ORDER.map((mix) => {
      const { mrr, accounts, avgRetainer } = mixes[mix]
      // The change is worked out on the raw amounts, and formatUsd is handed along to write it.
      // The prior is undefined when there is no previous month.
      const changed = change(mrr, previous?.result.mixes[mix].mrr, 'up', formatUsd)
      return {
        ...{ mix, label: SERVICE_MIX_LABEL[mix] },
        mrr: figure(formatUsd(mrr), mrr, toneOf(mrr), changed),
        accounts: plural(accounts, 'account'),
        average: `Avg ${formatUsd(avgRetainer)}`,
      }
    }),
    retainerSourceTip: `Retainer billed this month, against ${previousMonthName}.`,
    rows: current.input.clients.map((client) => {
      // A client missing from the overage list gets null, which shows as n/a. That differs from an
      // overage of 0, which shows as a dash.
      return clientRow(context, client, overages.get(client.clientId) ?? null, priorClients.get(client.clientId))
    }),
    footer: clientsFooter(context, book),
  }
}

function clientRow(
  { change }: BoardViewContext,
  client: AgencyClient,
  overage: Amount,
  prior: AgencyClient | undefined,
): BoardClientRow {
  // The mix decides which strategists are expected: a retention client needs no CRO strategist and
  // a cro client no retention strategist, while the other mixes need both. A co-strategist is
  // optional, so a blank one becomes null instead of Unassigned.
  const { clientId, name, mix, complexity, retainerPerMonth, includedHours, actualHours, zelnor } = client
  const retainerChange = change(retainerPerMonth, prior?.retainerPerMonth, 'up', formatPlain)
  return {
    clientId,
    name,
    mix: SERVICE_MIX_LABEL[mix],
    complexity: complexity === null ? NOT_AVAILABLE : String(complexity),
    retainer: figure(formatPlain(retainerPerMonth), retainerPerMonth, 'plain', retainerChange),
    accountManager: nameOr(client.accountManager, 'Unassigned'),
    croStrategist: strategist(client.croStrategist, mix !== 'retention'),
    coStrategist: client.coStrategist?.trim() || null,
    retentionStrategist: strategist(client.retentionStrategist, mix !== 'cro'),
    includedHours: figure(formatPlain(includedHours), includedHours),
    actualHours: figure(formatHours(actualHours), actualHours),
    overage: overageFigure(overage),
    ...(zelnor && { zelnor: zelnorClientCells(zelnor) }),
  }
}

function nameOr(name: string | null, missing: string): string {
  // The || matters here: a name of nothing but spaces trims to an empty string, which ?? would let
  // through as a blank cell.
  return name?.trim() || missing
}

/** A client that doesn't buy the service needs nobody for it. */
function strategist(name: string | null, isNeeded: boolean): string {
  // A name that is filled in is shown even when the service isn't bought; the flag only picks
  // between Unassigned and a dash for an empty one.
  return nameOr(name, isNeeded ? 'Unassigned' : DASH_TEXT)
}

function overageFigure(overage: Amount): BoardFigure {
  if (overage === null) return figure(NOT_AVAILABLE, null, 'muted')
  // An overage of 1050 reads +$1,050 in the positive tone. Zero or less reads as a muted dash,
  // though the figure still carries the number itself.
  return overage > 0 ? figure(`+${formatUsd(overage)}`, overage, 'positive') : figure(DASH_TEXT, overage, 'muted')
}

function zelnorClientCells(details: ZelnorClientDetails): ZelnorClientCells {
  const money = (amount: Amount) => figure(formatUsd(amount), amount, toneOf(amount))
  return {
    revenueType: details.revenueType,
    businessUnit: nameOr(details.businessUnit, NOT_AVAILABLE),
    serviceLine: nameOr(details.serviceLine, NOT_AVAILABLE),
    status: nameOr(details.status, NOT_AVAILABLE),
    pricingFloor: money(details.pricingFloor),
    targetBaseMrr: money(details.targetBaseMrr),
    uxAddOn: money(details.uxAddOn),
    targetMrrUx: money(details.targetMrrUx),
  }
}

function clientsFooter({ previous, change }: BoardViewContext, book: BookSummary): BoardClients['footer'] {
  // Builds one footer cell. The same amountOf reads both months' book, so a total can't be
  // compared with a different field of the month before.
  const total = (
    amountOf: (book: BookSummary) => Amount,
    format: AmountFormat,
    direction: Direction,
    tone?: BoardFigure['tone'],
  ) => {
    const amount = amountOf(book)
    // With no previous month, previous && passes its empty value on and amountOf is never run on a
    // missing book.
    const changed = change(amount, previous && amountOf(previous.result.book), direction, format)
    return figure(format(amount), amount, tone ?? toneOf(amount), changed)
  }
  // Built ahead of the record because its text is needed again below, where the word Annual is put
  // before it. The value, tone and change stay as total made them.
  const annual = total((of) => of.annualRetainer, formatUsd, 'up', 'muted')
  // Set by hand because toneOf knows nothing of overage: an unknown or zero total is muted, and
  // just a total above 0 is positive.
  const overageTone = (book.overageBilling ?? 0) > 0 ? 'positive' : 'muted'
  return {
    clients: { ...total((of) => of.accounts, formatCount, 'up'), text: plural(book.accounts, 'client') },
    retainer: total((of) => of.retainerPerMonth, usdPerMonth, 'up'),
    annual: { ...annual, text: `Annual ${annual.text}` },
    includedHours: total((of) => of.includedHours, formatPlain, 'neutral'),
    actualHours: total((of) => of.actualHours, formatHours, 'neutral'),
    overage: total((of) => of.overageBilling, overageText, 'up', overageTone),
  }
}
