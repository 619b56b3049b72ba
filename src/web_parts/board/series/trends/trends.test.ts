/*
 * Runs small payloads of several sources through `normalizeTrendSeries` and checks the points, the
 * comparison and the sentence that explains a comparison left out. The builders at the top make a
 * current report, and `beside` attaches an earlier one to it under the key that the reader looks
 * for. Some results go on to the text functions or to `seriesTotal`, which ties the flags on a
 * series to what is finally shown. The expected values are small enough to work out by hand.
 */
import { expect, test } from 'vitest'
import { formatFigure } from '../../contract/figure-format'
import { formatCategoryMeasureValue } from '../categories/category-value-text'
import { fromGa4Report } from '../categories/ga4-categories'
import { ga4CellFigure } from '../categories/ga4-metric'
import { PERIOD_NOTICE_KEY } from '../comparison/period-pair'
import { seriesTotal } from '../series-total'
import { FIXED_WEEKS_NOTE, WHOLE_WEEKS_KEY } from '../weeks/whole-weeks'
import { normalizeTrendSeries } from './normalize-trend-series'
import {
  GA4_SUBSTITUTED_TREND_TAIL,
  PRIOR_YEAR_BUSY_COPY,
  PRIOR_YEAR_GAP_COPY,
  TREND_COMPARISON_COPY,
  TREND_COMPARISON_MODE_COPY,
} from './trend-copy'
import { TREND_PRIOR_PERIOD_KEY } from './trend-prior-period'
import { summarizeTrend, trendEmptyStateMessage, trendReadout } from './trend-text'

const BEFORE = { compare: 'previous_period' } as const
const LAST_YEAR = { compare: 'prior_year' } as const
/**
 * Both windows hold three days, so the first day of one faces the first day of the other: 1 March
 * and 26 February.
 */
const CURRENT = { startDate: '2026-03-01', endDate: '2026-03-03' }
const PRIOR = { startDate: '2026-02-26', endDate: '2026-02-28' }

/**
 * Builds a report with one dimension and one metric. Figures are given as text, so the reader has
 * to turn them into numbers. `more` is spread last and can add keys beside the rows or replace
 * them.
 */
function ga4(dimension: string, metric: string, values: Readonly<Record<string, string>>, more: object = {}) {
  return {
    dimensionHeaders: [{ name: dimension }],
    metricHeaders: [{ name: metric }],
    rows: Object.entries(values).map(([code, value]) => ({
      dimensionValues: [{ value: code }],
      metricValues: [{ value }],
    })),
    ...more,
  }
}

/**
 * A day that isn't listed gets no row at all, which lets a test tell a missing day from one with a
 * figure of 0. Each listed day has one order, so its average equals its revenue.
 */
function orders(days: Readonly<Record<string, number>>, more: object = {}) {
  const series = Object.entries(days).map(([period, grossRevenue]) => ({ period, grossRevenue, orderCount: 1 }))
  return { series, currency: 'USD', groupBy: 'day', ...more }
}

/**
 * The result is spread into a current payload. `more` comes last, so a test can change one
 * setting, such as `rowLimit`, and keep the windows.
 */
const beside = (report: unknown, more: object = {}) => ({
  [TREND_PRIOR_PERIOD_KEY]: {
    mode: 'previous_period',
    currentWindow: CURRENT,
    priorWindow: PRIOR,
    rowLimit: 7,
    report,
    ...more,
  },
})

const values = (points: readonly { value: number | null }[] = []) => points.map(({ value }) => value)

test('orders stand beside the period before, day for day, and a day without orders is 0', () => {
  // Only the middle day of the earlier window has a row. The days around it are filled in from the
  // window, which gives 0, 5, 0.
  const prior = orders({ '2026-02-27': 5 }, { currencies: ['USD'] })
  const data = orders({ '2026-03-01': 10, '2026-03-03': 30 }, beside(prior))
  const series = normalizeTrendSeries('shopify.orders', data, 'revenue', BEFORE)
  expect(values(series?.points)).toEqual([10, 0, 30])
  expect(series?.comparison).toMatchObject({ label: 'Period before', window: PRIOR })
  expect(values(series?.comparison?.points)).toEqual([0, 5, 0])
  // A `rowLimit` of 2 keeps the end of the window: 10, 0, 30 becomes 0, 30.
  const lastTwo = orders({ '2026-03-01': 10, '2026-03-03': 30 }, beside(prior, { rowLimit: 2 }))
  expect(values(normalizeTrendSeries('shopify.orders', lastTwo, null, BEFORE)?.points)).toEqual([0, 30])
  // With a comparison asked for, an empty report still draws three zeros, one for each day of the
  // window. The same payload read without that option gives no series.
  const nothingSold = orders({}, beside(prior))
  expect(values(normalizeTrendSeries('shopify.orders', nothingSold, null, BEFORE)?.points)).toEqual([0, 0, 0])
  expect(normalizeTrendSeries('shopify.orders', nothingSold, null)).toBeNull()
})

test('the average of an order is neither the sales nor their sum, and a day without orders has none', () => {
  const day = (period: string, grossRevenue: number, orderCount: number) => ({ period, grossRevenue, orderCount })
  // The averages are 90 / 3 = 30 and 100 / 2 = 50. The middle day would divide by 0 orders, so it
  // drops out and is not drawn as 0. That leaves two points against three earlier days, and the
  // comparison is refused as incomplete.
  const series = [day('2026-03-01', 90, 3), day('2026-03-02', 0, 0), day('2026-03-03', 100, 2)]
  const prior = { series: [day('2026-02-26', 10, 1), day('2026-02-27', 10, 1), day('2026-02-28', 10, 1)] }
  const data = { series, currency: 'USD', groupBy: 'day', ...beside(prior) }
  for (const metric of ['average_order_value', 'AOV', 'Revenue per order']) {
    const average = normalizeTrendSeries('shopify.orders', data, metric, BEFORE)
    expect(values(average?.points)).toEqual([30, 50])
    expect(average?.comparisonUnavailable).toBe(TREND_COMPARISON_COPY.incomplete)
    // The headline is the latest average, $50.00. Adding averages up would give $80.00, which
    // describes no order.
    expect(average && summarizeTrend(average, average.points).headline).toBe('$50.00')
  }
  // "Average orders" asks for a number of orders, so it must not be taken for the average value of
  // one: the counts 3, 0, 2 come back.
  expect(values(normalizeTrendSeries('shopify.orders', data, 'Average orders')?.points)).toEqual([3, 0, 2])
})

const DAYS = { '20260303': '3', '20260301': '1', '20260302': '2' }
const copy = TREND_COMPARISON_MODE_COPY

// Each row holds a source, a name for the case, a payload and the sentence expected in place of
// the comparison. An earlier rate with days missing is refused, because a rate that wasn't
// reported can't be taken as 0 the way a count can.
test.each([
  ['shopify.orders', 'by week', orders({ '2026-03-02': 1 }, { groupBy: 'week' }), TREND_COMPARISON_COPY.dailyOnly],
  ['shopify.orders', 'without a second read', orders({ '2026-03-02': 1 }), copy.previous_period.notRead],
  [
    'shopify.orders',
    'in another currency',
    orders({ '2026-03-02': 1 }, beside(orders({}, { currencies: ['EUR'] }))),
    TREND_COMPARISON_COPY.currencyMismatch,
  ],
  ['shopify.orders', 'beside no report', orders({ '2026-03-02': 1 }, beside(null)), copy.previous_period.unreadable],
  ['ga4.report', 'by month', ga4('yearMonth', 'sessions', { '202603': '1' }), TREND_COMPARISON_COPY.dailyOnly],
  ['ga4.report', 'without a second read', ga4('date', 'sessions', DAYS), TREND_COMPARISON_COPY.notRead],
  [
    'ga4.report',
    'of a rate with a day too few',
    ga4('date', 'bounceRate', DAYS, beside(ga4('date', 'bounceRate', { '20260226': '1' }))),
    TREND_COMPARISON_COPY.incomplete,
  ],
  [
    'ga4.report',
    'of other days than asked',
    ga4('date', 'sessions', DAYS, {
      ...beside(ga4('date', 'sessions', { '20260226': '1' })),
      [PERIOD_NOTICE_KEY]: { kind: 'substituted', text: 'It covers March.' },
    }),
    `It covers March. ${GA4_SUBSTITUTED_TREND_TAIL}`,
  ],
])('%s %s stands alone with its sentence', (source, _name, data, comparisonUnavailable) => {
  const series = normalizeTrendSeries(source, data, null, BEFORE)
  // A refused comparison must not cost the reader the current line, so the points are checked as
  // well as the sentence.
  expect(series?.points.length).toBeGreaterThan(0)
  expect(series).toMatchObject({ comparisonUnavailable })
  expect(series).not.toHaveProperty('comparison')
  // The sentence answers a request. Read without the option, the same payload must not explain a
  // comparison that nobody asked for.
  expect(normalizeTrendSeries(source, data, null)).not.toHaveProperty('comparisonUnavailable')
})

test('a Google report is read in order, and an empty earlier one is a line of zeros', () => {
  // `rows` is removed altogether, not left as an empty list. The headers still name the metric,
  // and the absent days of a count are read as 0.
  const { rows: _, ...empty } = ga4('date', 'sessions', {})
  // The current report lies two `data` levels deep while the earlier one stays at the top, so both
  // places have to be found.
  const data = { data: { data: ga4('date', 'sessions', DAYS) }, ...beside(empty) }
  const series = normalizeTrendSeries('ga4.report', data, 'sessions', BEFORE)
  expect(series).toMatchObject({
    unit: 'sessions',
    points: [{ label: '2026-03-01', value: 1 }, { value: 2 }, { value: 3 }],
  })
  expect(values(series?.comparison?.points)).toEqual([0, 0, 0])
})

test.each([
  ['bounceRate', '0.41934', '41.9%'],
  ['dauPerMau', '0.35', '35.0%'],
  ['averageSessionDuration', '83.456', '1m 23s'],
  ['sessionsPerUser', '1.2345', '1.23'],
])('Google’s %s reads alike on every card', (metric, value, text) => {
  // Both days carry the same value, so the latest point of the trend and the first bar must show
  // the same text as the single figure.
  const report = ga4('date', metric, { '20260301': value, '20260302': value })
  const trend = normalizeTrendSeries('ga4.report', report, metric)
  const bars = fromGa4Report(report, metric)
  // The three texts are compared together, so a change of rounding in one of the formatters fails
  // here. A reader that returns null fails too. 83.456 seconds is 60 + 23 and a rest that is
  // dropped: "1m 23s".
  expect([
    formatFigure(ga4CellFigure(metric, value)),
    trend && summarizeTrend(trend, trend.points).headline,
    bars && formatCategoryMeasureValue(bars, bars.slices[0]?.value ?? 0),
  ]).toEqual([text, text, text])
})

test('a report that is split a second way gives the sum of its parts, or nothing where they have none', () => {
  const split = (metric: string) => {
    const report = ga4('date', metric, { '20260301': '2' })
    // The same date comes twice, as it does when a second dimension splits the report. Sessions
    // add up to 2 + 2 = 4.
    return { ...report, rows: [...report.rows, ...report.rows] }
  }
  expect(normalizeTrendSeries('ga4.report', split('sessions'))).toMatchObject({ points: [{ value: 4 }] })
  // One person can be counted in both parts, so users can't be added up and no series is given.
  expect(normalizeTrendSeries('ga4.report', split('totalUsers'))).toBeNull()
})

/**
 * The later week comes first, so the tests that expect 2 March at the start depend on the rows
 * being sorted. 9 March is also named as the week in progress.
 */
function tripleWhale(counterparts: readonly object[], more: object = {}) {
  return {
    measures: ['total_sales', 'mer'],
    rows: [
      { period: '2026-03-09', total_sales: 20, mer: 2 },
      { period: '2026-03-02', total_sales: 10, mer: null },
    ],
    currency: 'USD',
    compare: { ok: true, rows: counterparts },
    [WHOLE_WEEKS_KEY]: { notes: [FIXED_WEEKS_NOTE], inProgressWeek: '2026-03-09' },
    ...more,
  }
}
/**
 * A reason in `missing` takes the place of the paired week. The values stay at 5 either way, so a
 * test shows that the reason counts and not the absence of a figure.
 */
const counterpart = (period: string, missing: string | null) => ({
  ...{ period, missing, prior_period: missing ? null : '2025-03-03', values: { total_sales: 5 } },
})

test('a week stands beside the one that the server paired it with', () => {
  // 9 March gets no counterpart. It keeps its place in the comparison with a null label and value,
  // so the two lists stay equally long. The payload has no dates for its comparison, and the
  // expected window runs from the one paired week to itself.
  const data = tripleWhale([counterpart('2026-03-02', null)])
  expect(normalizeTrendSeries('triple_whale.summary', data, 'total_sales', LAST_YEAR)).toMatchObject({
    isMoney: true,
    points: [
      { label: '2026-03-02', value: 10 },
      { label: '2026-03-09', inProgress: true },
    ],
    comparison: {
      window: { startDate: '2025-03-03', endDate: '2025-03-03' },
      points: [
        { label: '2025-03-03', value: 5 },
        { label: null, value: null },
      ],
    },
    notes: [FIXED_WEEKS_NOTE],
  })
  // `ad_spend` is a known metric but isn't among the payload's `measures`, so nothing is drawn.
  // Without a currency the sales are still drawn, though not as money.
  expect(normalizeTrendSeries('triple_whale.summary', data, 'ad_spend')).toBeNull()
  expect(normalizeTrendSeries('triple_whale.summary', { ...data, currency: null }, 'total_sales')?.isMoney).toBe(false)
})

// When the reasons differ, `outside_range` wins over `no_such_week`. With a reason for just one of
// the two weeks, the general sentence is used, since the other week has no explanation.
test.each([
  [['no_such_week', 'no_such_week'], PRIOR_YEAR_GAP_COPY.noSuchWeek],
  [['no_such_week', 'outside_range'], PRIOR_YEAR_GAP_COPY.outsideRange],
  [['no_such_week'], copy.prior_year.empty],
])('last year without %j', (reasons, comparisonUnavailable) => {
  const weeks = ['2026-03-02', '2026-03-09']
  const data = tripleWhale(reasons.map((missing, index) => counterpart(weeks[index] ?? '', missing)))
  expect(normalizeTrendSeries('triple_whale.summary', data, 'total_sales', LAST_YEAR)).toMatchObject({
    comparisonUnavailable,
  })
})

test("Klaviyo's rates are worked out of the week's sums", () => {
  // 50 opened of 200 delivered is 25 percent. `clicked` is absent, so the click rate has no value
  // in any week and gives no series, not a line at 0.
  const weeks = [{ period: '2026-03-02', sums: { revenue: 9, delivered: 200, opened: 50 } }]
  const data = { weeks, currency: 'USD', notes: ['One.', 'Two.'] }
  expect(normalizeTrendSeries('klaviyo.revenue', data, 'open_rate')).toMatchObject({
    ...{ points: [{ value: 25 }], isPercent: true, notes: ['One.', 'Two.'] },
  })
  expect(normalizeTrendSeries('klaviyo.revenue', data, 'click_rate')).toBeNull()
})

test('what a trend says about itself', () => {
  // The same three points serve as money and as a rate: the first is summed to $60.00, the second
  // shows its last value, 30%.
  const points = [10, 20, 30].map((value) => ({ label: 'Mar 2', value }))
  const money = { points, isMoney: true, currency: 'USD', unit: null }
  const rate = { points, isMoney: false, currency: null, unit: 'open rate', isPercent: true as const }
  expect(summarizeTrend(money, points)).toEqual({ headline: '$60.00', label: 'Total over range' })
  expect(summarizeTrend(rate, points)).toEqual({ headline: '30%', label: 'Latest · open rate' })
  expect(trendEmptyStateMessage({ ...money, unit: 'net' })).toBe('Net was $0.00 throughout this range.')
  expect(trendEmptyStateMessage(rate)).toBe('Open rate was 0% throughout this range.')
  // A unit of blanks is trimmed to nothing and replaced by "activity", so the sentence has no gap.
  expect(trendEmptyStateMessage({ ...money, unit: ' ' })).toBe('No activity recorded in this range.')
  expect(trendReadout('Mar 2', 10, { label: 'Feb 23', value: 5 }, money)).toBe(
    'Mar 2: $10.00 · period before Feb 23: $5.00',
  )
  // A counterpart without a value is still an object, so the readout says that there is no match.
  // With no counterpart at all it would end after the point's own figure.
  expect(trendReadout('Mar 2', 10, { label: null, value: null }, money)).toMatch(copy.previous_period.noMatch)
})

test("Shopify's rates are percentages, beside those of the same periods last year", () => {
  const row = (period: string, conversion_rate: number | null) => ({ period, conversion_rate })
  const prior = (period: string, prior_period: string | null, conversion_rate: number) => ({
    ...{ period, prior_period, values: { conversion_rate } },
  })
  // The two halves state their own units: the current 0.03 is a fraction and becomes 3, while the
  // earlier 1 is a percentage already and stays 1. The oldest week has no rate and drops out. The
  // counterpart of 9 March has a figure but no week to belong to, so its value is expected as
  // null.
  const data = {
    source: 'shopify.analytics',
    grain: 'week',
    measures: ['conversion_rate'],
    rate_unit: 'fraction',
    rows: [row('2026-03-09', 0.03), row('2026-03-02', 0.02), row('2026-02-23', null)],
    compare: {
      ok: true,
      rate_unit: 'percent',
      rows: [prior('2026-03-02', '2025-03-03', 1), prior('2026-03-09', null, 2)],
    },
  }
  const read = (more: object = {}) =>
    normalizeTrendSeries('shopify.analytics', { ...data, ...more }, 'conversion rate', LAST_YEAR)
  expect(read()).toMatchObject({
    ...{ unit: 'conversion rate', isPercent: true, grain: 'week' },
    points: [{ label: '2026-03-02', value: 2 }, { value: 3 }],
    comparison: { points: [{ label: '2025-03-03', value: 1 }, { value: null }] },
  })
  // An unknown unit gives no series, since a guess could be wrong by a factor of 100.
  expect(read({ rate_unit: 'per mille' })).toBeNull()
  // A read that was throttled gets its own sentence, apart from that of a comparison that can't be
  // read.
  expect(read({ compare: { ok: false, reason: 'throttled' } })).toMatchObject({
    comparisonUnavailable: PRIOR_YEAR_BUSY_COPY,
  })
  expect(read({ compare: null })).toMatchObject({ comparisonUnavailable: copy.prior_year.unreadable })
})

// A blank between two weeks takes the total away: 10 + 30 would pass for the whole range. A blank
// at the end leaves 10 + 20 = 30.
test.each([
  [[10, null, 30], null],
  [[10, 20, null], 30],
])('the total of weeks with %j is %s', (revenue, total) => {
  // The weeks start on 16, 23 and 30 March. Blank weeks don't become points, so `seriesTotal` has
  // to learn of the gap from the series and not from the values passed to it.
  const weeks = revenue.map((each, place) => ({ period: `2026-03-${16 + 7 * place}`, sums: { revenue: each } }))
  const series = normalizeTrendSeries('klaviyo.revenue', { currency: 'EUR', weeks }, 'email_revenue')
  const values = series?.points.map(({ value }) => value) ?? []
  expect(series && seriesTotal(series, values).value).toBe(total)
})

const ONE_DAY_OF_ADS = { since: '2026-03-01', until: '2026-03-01', data: [{ date_start: '2026-03-01', spend: 9 }] }
test.each([
  ['meta.ads_insights', 'clicks', ONE_DAY_OF_ADS],
  ['meta.ads_insights', 'return on ad spend', ONE_DAY_OF_ADS],
  ['shopify.orders', 'refunds', { series: [{ period: '2026-03-01', grossRevenue: 9, orderCount: 1 }] }],
])('%s: no other figure stands in for "%s"', (source, metric, data) => {
  // Without a metric the payload does draw a point. This shows that the null below comes from the
  // name asked for and not from unreadable data.
  expect(normalizeTrendSeries(source, { source, ...data })?.points).toHaveLength(1)
  expect(normalizeTrendSeries(source, { source, ...data }, metric)).toBeNull()
})

// 9 is the revenue and 1 the number of orders, so the value shows which measure a name was matched
// to. Undefined means no series: the name asks for a subset that these rows can't single out.
test.each([
  ['revenue after discounts', 9],
  ['Sales incl. tax', 9],
  ['Revenue (ex. tax)', 9],
  ['Revenue from orders', 9],
  ['Open orders', 1],
  ['Orders without discounts', undefined],
  ['Revenue from new customers', undefined],
])('orders by day: "%s" draws %s', (metric, value) => {
  const data = { source: 'shopify.orders', series: [{ period: '2026-03-01', grossRevenue: 9, orderCount: 1 }] }
  expect(normalizeTrendSeries('shopify.orders', data, metric)?.points[0]?.value).toBe(value)
})
