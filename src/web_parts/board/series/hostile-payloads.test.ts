/*
 * Feeds pseudo-random payloads to the chart readers of the board, for each registered source, and
 * fails when one of them throws. The payloads are built from key names that the readers look for
 * and from awkward values, so that they pass the first checks and reach deeper code. For most
 * readers the result is ignored; a trend series that comes back must also keep a few rules about
 * its points and its comparison.
 */
import { expect, test } from 'vitest'
import { FIRST_SEED } from '../../../../tests/first-seed'
import { SOURCE_REGISTRY } from '../data/registry/source-registry'
import { categoryAxisRefusalReason, normalizeCategorySeries } from './categories/category-outcome'
import { resolveA2uiPeriodComparison } from './comparison/period-comparison'
import { normalizeFunnelSeries } from './funnels/funnel-series'
import { lineChartNotes, normalizeLineMeasureSeries } from './lines/line-series'
import { normalizeGeoMapSeries } from './maps/geo-map-series'
import { normalizeGroupedBarSeries } from './measures/grouped-bar-series'
import { normalizeSplitSeries } from './splits/split-series'
import { normalizeTimelineSeries } from './timeline/timeline-series'
import { normalizeTrendSeries } from './trends/normalize-trend-series'
import { TREND_COMPARISON_MODES } from './trends/trend-series'

const PAYLOADS_PER_SOURCE = 40

/** The names that the readers look for, so that a payload of chance gets far into them. */
const KEYS = [
  ...[
    'source',
    'data',
    'rows',
    'series',
    'weeks',
    'buckets',
    'measures',
    'metric',
    'groupBy',
    'currency',
    'currencies',
  ],
  ...[
    'dimensionHeaders',
    'metricHeaders',
    'dimensionValues',
    'metricValues',
    'value',
    'name',
    'type',
    'label',
    'group',
  ],
  ...['period', 'grossRevenue', 'orderCount', 'grain', 'rate_unit', 'compare', 'ok', 'prior_period', 'values', 'sums'],
  ...['trendPriorPeriod', 'mode', 'currentWindow', 'priorWindow', 'startDate', 'endDate', 'rowLimit', 'report'],
  ...['wholeWeeks', 'notes', 'inProgressWeek', 'priorPeriodCategories', 'benchmark', 'periodNotice', 'kind', 'text'],
  ...['byStore', 'window', 'stores', 'total', 'days', 'traffic', 'daily', 'clients', 'campaign', 'flow', 'status'],
  ...['months', 'lines', 'figures', 'income', 'rowCount', 'until'],
  ...['comparisons', 'currentPeriod', 'priorPeriod', 'gross', 'comparable', 'measureUnit', 'dataset', 'columns', 'key'],
]
/**
 * Near misses as well as plain junk: a blank text, a number as text, a date that doesn't exist,
 * NaN, and a number so large that adding a few of them overflows to Infinity.
 */
const VALUES = [
  null,
  undefined,
  true,
  0,
  1,
  -3.5,
  Number.NaN,
  1e308,
  '',
  ' ',
  '12',
  '20260301',
  '2026-03-02',
  '2026-02-30',
]
const WORDS = [
  'day',
  'week',
  'date',
  'sessions',
  'revenue',
  'previous_period',
  'prior_year',
  'substituted',
  'money',
  'USD',
]

function createPayloads(seed: number, source: string) {
  let state = seed
  function pick<Item>(items: readonly Item[]): Item | undefined {
    // `Math.imul` keeps the product within 32 bits, and the mask clears the sign, so the index
    // below can't be negative.
    state = (Math.imul(state, 1_103_515_245) + 12_345) & 0x7fffffff
    // The lowest bits of such a generator repeat after a few draws, so the index comes from higher
    // ones.
    return items[(state >> 8) % items.length]
  }
  return function payload(depth = 0): unknown {
    // Below depth 4 only plain values are made, which ends the recursion. "record" stands twice to
    // be drawn half of the time.
    const shape = depth > 4 ? 'value' : pick(['value', 'list', 'record', 'record'])
    if (shape === 'value') return pick([...VALUES, ...WORDS, source])
    const parts = Array.from({ length: depth === 0 ? 10 : 3 }, () => [pick(KEYS), payload(depth + 1)] as const)
    // The outermost payload is a record even when a list was drawn. A later part with the key
    // `source` replaces the real source.
    return shape === 'list' && depth > 0
      ? parts.map(([, part]) => part)
      : Object.fromEntries([['source', source], ...parts])
  }
}

test('no payload makes a reader throw', () => {
  for (const source of Object.keys(SOURCE_REGISTRY)) {
    // Each source starts again from the same seed, so its payloads don't depend on which sources
    // ran before it.
    const nextPayload = createPayloads(FIRST_SEED, source)
    for (let count = 0; count < PAYLOADS_PER_SOURCE; count += 1) {
      const payload = nextPayload()
      // The cycles of 5, 4 and 3 share no factor, so 40 payloads meet every pairing of any two of
      // them.
      const data = [payload, payload, { data: payload }, [payload], String(payload)][count % 5]
      const metric = [undefined, 'sessions', 'total_sales', 'count'][count % 4]
      const compare = [undefined, ...TREND_COMPARISON_MODES][count % 3]
      normalizeCategorySeries(source, data, metric, 'group')
      categoryAxisRefusalReason(source, data, 'group', metric)
      resolveA2uiPeriodComparison(data, source, metric)
      normalizeLineMeasureSeries(source, data, [metric ?? 'revenue'])
      lineChartNotes(source, data, [metric ?? 'revenue'])
      normalizeGroupedBarSeries(source, data, ['sessions', 'revenue'], undefined, count % 2 ? 'last_week' : undefined)
      normalizeSplitSeries({ source, data, metric: 'sessions', bucket: 'day', seriesBy: 'name', mode: 'percent' })
      normalizeGeoMapSeries(source, data, metric)
      normalizeFunnelSeries(source, data)
      normalizeTimelineSeries(data, { label: 'name', start: 'date', end: 'date' })
      const series = normalizeTrendSeries(source, data, metric, { compare })
      if (!series) continue
      const seed = `seed ${FIRST_SEED}, ${source}`
      // A series without points should have been null. A comparison has as many points as its
      // series, and never stands beside a reason for its absence.
      expect(series.points.length, seed).toBeGreaterThan(0)
      expect(series.comparison?.points.length ?? series.points.length, seed).toBe(series.points.length)
      expect(series.comparison && series.comparisonUnavailable, seed).toBeUndefined()
    }
  }
})
