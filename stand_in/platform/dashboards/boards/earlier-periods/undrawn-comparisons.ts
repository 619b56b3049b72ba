/*
 * Lists charts whose comparison with an earlier period can't be drawn, each with the reason in its
 * title. Some definitions bring the trouble about by what they ask for; the others have a `change`
 * that rewrites the answer. `withoutComparison` is the way in: it receives a source's key and
 * data, finds the definition with that key and applies its change.
 */
import type { A2uiSourceLeaf } from '../../../../../src/web_parts/board/contract/surface-spec'
import { TREND_PRIOR_PERIOD_KEY } from '../../../../../src/web_parts/board/series/trends/trend-prior-period'

type Payload = Readonly<Record<string, unknown>>

type UndrawnComparison = {
  readonly key: string
  readonly title: string
  readonly entry: A2uiSourceLeaf
  readonly metric: string
  readonly groupBy: 'day' | 'week'
  readonly compare: 'previous_period' | 'prior_year'
  /** Makes the payload one whose earlier period can't be drawn. */
  readonly change?: (payload: Payload) => Payload
}

const orders = {
  entry: { source: 'shopify.orders' },
  metric: 'revenue',
  groupBy: 'day',
  compare: 'previous_period',
} as const

/**
 * The metric is used twice, in the question and in the chart, so the two can't drift apart.
 * `params` is spread last and could override the dimension or the metric. The chart groups by day
 * whatever the dimension, and that is how 'yearMonth' gives a chart without matching days.
 */
function visits(dimension: string, metric: string, params: Payload = {}) {
  return {
    entry: { source: 'ga4.report', params: { dimensions: [dimension], metrics: [metric], ...params } },
    ...({ metric, groupBy: 'day', compare: 'previous_period' } as const),
  }
}

const analytics = {
  entry: { source: 'shopify.analytics', params: { last_weeks: 8, grain: 'week', compare: 'prior_year' } },
  metric: 'sessions',
  groupBy: 'week',
  compare: 'prior_year',
} as const

const earlier = (change: Payload) => (payload: Payload) => {
  // The change is laid over the earlier period that the payload holds, so its other fields stay.
  // `Object` turns a missing period into an empty object.
  return { ...payload, [TREND_PRIOR_PERIOD_KEY]: { ...Object(payload[TREND_PRIOR_PERIOD_KEY]), ...change } }
}
/**
 * Replaces `compare` as a whole, unlike `earlier`, which merges.
 */
const lastYear = (compare: unknown) => (payload: Payload) => ({ ...payload, compare })
const missing = (reason: string) => (payload: Payload) => {
  const rows = Array.isArray(payload.rows) ? payload.rows : []
  // Last year gets a row for each row of this year, with the same period but no values. With
  // 'no_such_week', a row of period P becomes `{ period: P, missing: 'no_such_week', values: {}
  // }`. The comparison itself still says `ok: true`, so the gap lies in the rows.
  return lastYear({ ok: true, rows: rows.map(({ period }) => ({ period, missing: reason, values: {} })) })(payload)
}

/**
 * Keys must be unique, because they name the sources and `withoutComparison` stops at the first
 * match. 'monthly' and 'substituted' have no `change`: their parameters alone make the case.
 */
export const UNDRAWN_COMPARISONS: readonly UndrawnComparison[] = [
  { key: 'monthly', title: 'Read by month', ...visits('yearMonth', 'sessions') },
  {
    ...{ key: 'uneven', title: 'A day too few', ...visits('date', 'bounceRate') },
    // Drops the first row, so 56 rows become 55 and the current period is a row shorter than it
    // was read. An answer without a list gets an empty one.
    change: (payload) => ({ ...payload, rows: Array.isArray(payload.rows) ? payload.rows.slice(1) : [] }),
  },
  {
    ...{ key: 'substituted', title: 'Other days than chosen' },
    ...visits('date', 'sessions', { date_range: { start_date: '2015-01-01', end_date: '2015-01-31' } }),
  },
  { key: 'unread', title: 'Not read', ...orders, change: earlier({ mode: null }) },
  { key: 'unreadable', title: 'Unreadable', ...orders, change: earlier({ report: null }) },
  {
    ...{ key: 'currency', title: 'Another currency', ...orders },
    change: earlier({ report: { currencies: ['GBP'], series: [] } }),
  },
  { key: 'busy', title: 'Shopify was busy', ...analytics, change: lastYear({ ok: false, reason: 'throttled' }) },
  { key: 'failed', title: 'Last year failed', ...analytics, change: lastYear({ ok: false }) },
  { key: 'empty', title: 'Nothing last year', ...analytics, change: missing('not_returned') },
  { key: 'week53', title: 'A week 53', ...analytics, change: missing('no_such_week') },
  { key: 'range', title: 'Too long ago', ...analytics, change: missing('outside_range') },
]

export function withoutComparison(key: string, data: unknown): unknown {
  const change = UNDRAWN_COMPARISONS.find((undrawn) => undrawn.key === key)?.change
  // A definition without a change leaves the data as it came, and so does an unknown key. `Object`
  // turns null or undefined into an empty object, so a change can always spread its payload.
  return change ? change(Object(data)) : data
}
