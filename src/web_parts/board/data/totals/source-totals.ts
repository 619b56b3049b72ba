import { isRecord } from '../../contract/bound-answer'
import { metricScalarReader, numberOrNull, totalsRecordReader } from '../../contract/payload-readers'

type TotalReader = (payload: unknown, column: string) => number | undefined

/** The totals that sources report over everything they matched. They win over a sum of the rows on screen. */
export const SOURCE_TOTAL_READERS: ReadonlyMap<string, TotalReader> = new Map<string, TotalReader>([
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
  // It counts everybody once, while somebody in two teams has two rows.
  ['workload.distribution', totalsRecordReader],
  ['klaviyo.performance', totalsRecordReader],
  ['triple_whale.attribution', totalsRecordReader],
])

/** The payloads that say when they hold only a part of the rows. Their own totals are then partial, too. */
export const PAYLOAD_SAYS_PARTIAL: ReadonlyMap<string, (payload: Readonly<Record<string, unknown>>) => boolean> =
  new Map([['klaviyo.performance', (payload) => payload.complete === false]])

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

function finiteIn(payload: unknown, field: string): number | undefined {
  return isRecord(payload) ? (numberOrNull(payload[field]) ?? undefined) : undefined
}
