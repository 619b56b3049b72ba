import { isRecord } from '../../contract/bound-answer'
import { metricScalarReader, numberOrNull, recordsOf, totalsRecordReader } from '../../contract/payload-readers'

type TotalReader = (payload: unknown, column: string) => number | undefined

/** The totals that sources report over everything they matched. They win over a sum of the rows on screen. */
const SOURCE_TOTAL_READERS: ReadonlyMap<string, TotalReader> = new Map<string, TotalReader>([
  ['shopify.orders', totalsRecordReader],
  ['hubspot.pipeline', (payload, column) => (column === 'total_value' ? finiteIn(payload, 'total_value') : undefined)],
  ['agency.client_rollup', metricScalarReader({ mrr: 'mrrCents', ar: 'arCents', count: 'clientCount' })],
  [
    'harvest.capacity',
    metricScalarReader({ hours_logged: 'hoursLogged', billable_pct: 'billablePct', utilization: 'utilization' }),
  ],
  // It counts every task, while the rows are cut to the card's limit.
  [
    'asana.workload',
    metricScalarReader({ open_tasks: 'openTasks', completed_tasks: 'completedTasks', total_tasks: 'totalTasks' }),
  ],
  // It counts everybody once, while somebody in two teams has two rows. A load over both teams would say nothing.
  [
    'workload.distribution',
    (payload, column) => (column === 'loadRatio' ? undefined : totalsRecordReader(payload, column)),
  ],
  ['klaviyo.performance', klaviyoTotal],
  ['triple_whale.attribution', totalsRecordReader],
])

/** The most profiles that one read of Klaviyo lists: the latest ones. */
const KLAVIYO_PROFILES_PAGE = 100

/** The payloads that say when they hold only a part of the rows. Their own totals are then partial, too. */
export const PAYLOAD_SAYS_PARTIAL: ReadonlyMap<string, (payload: Readonly<Record<string, unknown>>) => boolean> =
  new Map([
    ['klaviyo.performance', (payload) => payload.complete === false],
    ['klaviyo.marketing', ({ profiles }) => recordsOf(profiles).length >= KLAVIYO_PROFILES_PAGE],
    ['jira.issues', ({ total, issues }) => (numberOrNull(total) ?? 0) > recordsOf(issues).length],
    ['hubspot.crm', ({ total, results }) => (numberOrNull(total) ?? 0) > recordsOf(results).length],
    ['shopify.customers', ({ total, customers }) => (numberOrNull(total) ?? 0) > recordsOf(customers).length],
    // What the products beyond the listed ones sold.
    ['shopify.product_sales', ({ otherSales }) => isRecord(otherSales) && Boolean(numberOrNull(otherSales.netSales))],
  ])

/** A total over a part of the rows is none. */
export function reportedTotal(source: string, payload: unknown, column: string): number | undefined {
  if (!isRecord(payload) || PAYLOAD_SAYS_PARTIAL.get(source)?.(payload)) return undefined
  return SOURCE_TOTAL_READERS.get(source)?.(payload, column)
}

export const NO_SUM_OF_A_PART =
  'These rows are only part of the set, so adding them up would report less than the real figure.'
export const NO_SUM_OVER_BLANKS =
  'Some rows have no value in this column, so a total of the rest would leave them out without saying so.'
export const NO_SUM_OF_PEOPLE =
  'Somebody can be counted in several of these rows, so adding them up would count them more than once.'

type ColumnPresentation = { readonly format: 'currency' | 'number'; readonly fractionDigits: number }

/** The columns whose totals don't read as their names suggest. */
export const SOURCE_COLUMN_PRESENTATION: ReadonlyMap<
  string,
  (column: string, currency: string | null) => ColumnPresentation | null
> = new Map([
  [
    'klaviyo.performance',
    (column, currency) =>
      column === 'conversion_value' ? { format: currency ? 'currency' : 'number', fractionDigits: 2 } : null,
  ],
])

/** The sources whose tables show a payload's cents as whole money. */
export const SHOWS_CENTS_AS_MONEY: ReadonlySet<string> = new Set(['agency.clients', 'agency.client_rollup'])

export type TotalDecline = { readonly ok: false; readonly code: string; readonly reason: string }

export function decline(code: string, reason: string): TotalDecline {
  return { ok: false, code, reason }
}

export function noSuchColumnDecline(): TotalDecline {
  return decline('no-such-column', 'This table has no column by that name, so there is nothing to total.')
}

/** A text message can't be opened, and its 0 is no figure. */
function klaviyoTotal(payload: unknown, column: string): number | undefined {
  const hasNone = isRecord(payload) && payload.channel === 'sms' && column === 'opens_unique'
  return hasNone ? undefined : totalsRecordReader(payload, column)
}

function finiteIn(payload: unknown, field: string): number | undefined {
  return isRecord(payload) ? (numberOrNull(payload[field]) ?? undefined) : undefined
}
