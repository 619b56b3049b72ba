/*
 * Checks how report categories and table rows are compared with an earlier period, and how Google
 * Analytics metrics are named, scaled and formatted. `report` builds small payloads from plain
 * text rows, which then go through the real parsing instead of a mock. The earlier report travels
 * inside the same payload under `CATEGORY_PRIOR_PERIOD_KEY`, so a single argument carries both
 * sides of a comparison.
 */
import { expect, test } from 'vitest'
import {
  CATEGORY_PRIOR_PERIOD_KEY,
  categoryChangePercent,
  categoryChangeText,
  categoryChangeWords,
  ga4RowChanges,
  ga4RowKey,
} from './category-changes'
import { fromGa4Report } from './ga4-categories'
import { ga4CellFigure, ga4MetricPresentation, kindByName } from './ga4-metric'

type Rows = readonly (readonly string[])[]

/** The dimensions stand first in each row. */
function report(dimensions: readonly string[], metrics: readonly string[], rows: Rows) {
  // Each row is cut at the number of dimensions, so the metric texts must follow in the order of
  // `metrics`.
  const cells = (texts: readonly string[]) => texts.map((value) => ({ value }))
  return {
    dimensionHeaders: dimensions.map((name) => ({ name })),
    metricHeaders: metrics.map((name) => ({ name })),
    rows: rows.map((row) => ({
      dimensionValues: cells(row.slice(0, dimensions.length)),
      metricValues: cells(row.slice(dimensions.length)),
    })),
  }
}

// The difference is divided by the size of the earlier value without its sign, so a climb from
// -100 to 110 is 210 / 100, a rise of 210%, and not a fall.
test.each([
  [110, 100, 10, '▲ +10.0%', 'up 10.0% vs last year'],
  [110, -100, 210, '▲ +210.0%', 'up 210.0% vs last year'],
  [97, 100, -3, '▼ 3.0%', 'down 3.0% vs last year'],
  [0, 8, -100, '▼ 100.0%', 'down 100.0% vs last year'],
  [8, 8, 0, '0.0%', 'no change vs last year'],
])('%d against %d', (current, prior, change, text, words) => {
  expect(categoryChangePercent(current, prior)).toBe(change)
  expect([categoryChangeText(change), categoryChangeWords(change, 'last_year')]).toEqual([text, words])
})

test('categories change against the sum of their earlier rows, and a repeated one has no change', () => {
  // `sessions` stands second here and first in the current report, so the earlier figures have to
  // be found by metric name and not by position.
  const prior = report(
    ['channel'],
    ['users', 'sessions'],
    [
      ['Direct', '1', '40'],
      ['Direct', '1', '60'],
      ['Email', '1', '50'],
    ],
  )
  // Here both the report and its earlier period sit one level down, in `data`.
  const data = {
    data: {
      ...report(
        ['channel', 'device'],
        ['sessions'],
        [
          ['Direct', 'mobile', '150'],
          ['Email', 'mobile', '20'],
          ['Email', 'desktop', '30'],
        ],
      ),
      [CATEGORY_PRIOR_PERIOD_KEY]: { report: prior, benchmark: 'last_year' },
    },
  }
  // Direct had 40 + 60 = 100 and now has 150, hence 50. Email's earlier 50 can't be split between
  // its two current slices, so neither carries a `change`.
  expect(fromGa4Report(data, 'sessions')).toEqual({
    slices: [
      { label: 'Direct', value: 150, change: 50 },
      { label: 'Email', value: 20 },
      { label: 'Email', value: 30 },
    ],
    format: 'number',
    currency: null,
    unit: 'sessions',
    changeBenchmark: 'last_year',
    changePolarity: 'higher-is-better',
  })
})

test('a bar shows the metric that the block names, and rates are percentages', () => {
  const data = report(
    ['channel'],
    ['sessions', 'bounceRate'],
    [
      ['Direct', '150', '0.285'],
      ['Email', '20', ' '],
    ],
  )
  // The blank cell is no figure, so Email gets no slice at all instead of a zero. The fraction
  // 0.285 becomes 28.5.
  expect(fromGa4Report(data, 'bounceRate')).toMatchObject({
    slices: [{ label: 'Direct', value: 28.5 }],
    format: 'percent',
    unit: 'bounce rate',
  })
  // A metric that the report doesn't hold falls back to the first one, and `unit` then names what
  // is really drawn.
  expect(fromGa4Report(data, 'totalUsers')).toMatchObject({ slices: [{ value: 150 }, { value: 20 }], unit: 'sessions' })
})

test('rows of a table are found again by all their dimensions', () => {
  const rows = [
    ['Spain', 'mobile', '30'],
    ['Spain', 'desktop', '10'],
    ['Peru', 'mobile', '5'],
  ]
  const prior = report(
    ['country', 'device'],
    ['users', 'sessions'],
    [
      ['Spain', 'mobile', '9', '20'],
      ['Peru', 'mobile', '9', '0'],
    ],
  )
  const data = { ...report(['country', 'device'], ['sessions'], rows), [CATEGORY_PRIOR_PERIOD_KEY]: { report: prior } }
  // Only Spain on mobile has a usable pair: 30 against 20 is 50%. Spain on desktop has no earlier
  // row and Peru's earlier value is 0, so both are missing from the map.
  expect(ga4RowChanges(data)).toEqual({ metric: 'sessions', byRow: new Map([[ga4RowKey(['Spain', 'mobile']), 50]]) })
})

test.each([
  ['cartToViewRate', 'percent'],
  ['averageSessionDuration', 'duration'],
  ['sessionsPerUser', 'ratio'],
  ['revenuePerItem', 'currency'],
  ['grossItemRevenue', 'currency'],
  ['bouncerate', 'count'],
])('%s is a %s by its name', (name, kind) => {
  expect(kindByName(name)).toBe(kind)
})

// Values keep their full precision and `fractionDigits` only limits what is displayed. 3725
// seconds are 1h 2m 5s, of which the seconds are dropped, and a text that is no number passes
// through as it is.
test.each([
  ['bounceRate', '0.4567', { value: 45.67, format: 'percent', fractionDigits: 1 }],
  ['sessions', '12.5', { value: 12.5, format: 'number', fractionDigits: 1 }],
  ['keyEvents', '12.333333333333334', { value: 12.333333333333334, format: 'number', fractionDigits: 2 }],
  ['averageSessionDuration', '3725', { text: '1h 2m' }],
  ['totalRevenue', '12', { value: 12, format: 'number', fractionDigits: 2 }],
  ['sessions', '(other)', { text: '(other)' }],
])('a cell of %s: %s', (metric, raw, figure) => {
  expect(ga4CellFigure(metric, raw)).toEqual(figure)
})

test('a metric of one event names it', () => {
  expect(ga4MetricPresentation('keyEvents:purchase')).toEqual({ label: 'Key events (purchase)', kind: 'count' })
  // Every plain object inherits a `constructor`, so a careless lookup by metric name would find
  // that function instead of nothing.
  expect(ga4MetricPresentation('constructor').kind).toBe('count')
})

test('a report by day and country is drawn by the one that a chart names', () => {
  const row = (date: string, country: string, sessions: number) => ({
    dimensionValues: [{ value: date }, { value: country }],
    metricValues: [{ value: String(sessions) }],
  })
  const report = {
    dimensionHeaders: [{ name: 'date' }, { name: 'country' }],
    metricHeaders: [{ name: 'sessions' }],
    rows: [row('20260301', 'Norway', 10), row('20260301', 'Spain', 5), row('20260302', 'Norway', 7)],
  }
  // Norway's two days add up to 10 + 7 = 17, although `country` is only the second dimension.
  expect(fromGa4Report(report, 'sessions', undefined, 'country')?.slices).toEqual([
    { label: 'Norway', value: 17 },
    { label: 'Spain', value: 5 },
  ])
  // With 9 rows announced and 3 present, the sums would be too low, so there is no series.
  expect(fromGa4Report({ ...report, rowCount: 9 }, 'sessions', undefined, 'country')).toBeNull()
})
