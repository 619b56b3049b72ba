/*
 * Draws Shopify orders as revenue, order count or average order value, optionally beside an
 * earlier period. The metric's wording is first checked for measures that these rows don't hold,
 * then mapped to one of the three. For a comparison both periods go through the same row reader
 * and are spread over day grids of equal length, so that points pair by position. If that fails,
 * the current line is returned with a note, or null when it has no points.
 */
import { isRecord } from '../../contract/bound-answer'
import { payloadCurrencies } from '../../data/measures/column-facts'
import type { ShopifyOrdersMeasureId } from '../../data/measures/shopify-orders-measures'
import { namesRowNoun, tokenize } from '../metric-words'
import { totalFacts } from '../series-total'
import { TREND_COMPARISON_COPY, TREND_COMPARISON_MODE_COPY } from './trend-copy'
import { type DayPoint, fillDayGrid, readTrendPriorPeriod } from './trend-prior-period'
import type { TrendComparisonMode, TrendSeries, TrendSeriesOptions } from './trend-series'

type Payload = Readonly<Record<string, unknown>>

export function fromShopifyOrders(
  data: Payload,
  metric?: string | null,
  { compare }: TrendSeriesOptions = {},
): TrendSeries | null {
  const points = namesOtherMeasure(metric) ? null : shopifyOrdersPoints(data.series, metric)
  if (!points) return null
  const measure = measureOf(metric)
  const isCount = measure === 'orders'
  // Any currency found by payloadCurrencies rules out a money line, while a count of orders needs
  // no currency.
  if (!isCount && payloadCurrencies(data).length > 0) return null
  const series: TrendSeries = {
    points,
    isMoney: !isCount,
    currency: !isCount && typeof data.currency === 'string' ? data.currency : null,
    unit: UNITS[measure],
    ...totalFacts({ source: 'shopify.orders', data }, COLUMNS[measure]),
    ...(data.groupBy === 'week' && { grain: 'week' }),
  }
  // The comparison comes before the empty check: a current period without any orders can still
  // become a line of zeros over its window.
  if (compare) return withShopifyOrdersPriorPeriod(series, data, compare)
  return points.length > 0 ? series : null
}

function shopifyOrdersPoints(rows: unknown, metric?: string | null): DayPoint[] | null {
  // Null means there were no rows to read, which differs from an empty list: an empty earlier
  // period is later filled with zeros, but null makes it unreadable.
  if (!Array.isArray(rows)) return null
  const measure = measureOf(metric)
  return rows.filter(isRecord).flatMap((row) => {
    const value = valueOf(row, measure)
    return typeof row.period === 'string' && value !== null ? [{ label: row.period, value }] : []
  })
}

function valueOf({ grossRevenue, orderCount }: Payload, measure: ShopifyOrdersMeasureId): number | null {
  const value = measure === 'orders' ? orderCount : grossRevenue
  if (typeof value !== 'number' || !Number.isFinite(value)) return null
  if (measure !== 'average_order_value') return value
  // Revenue of 300 from 4 orders gives 75. A day with 0 orders has no average, so it gives null
  // instead of a division by zero.
  return typeof orderCount === 'number' && orderCount > 0 ? value / orderCount : null
}

/** Lays the period before beside the series, day for day. A day without a row had no orders. */
function withShopifyOrdersPriorPeriod(
  series: TrendSeries,
  data: Payload,
  mode: TrendComparisonMode,
): TrendSeries | null {
  // Each check below that fails ends in alone, which keeps the current line and says why nothing
  // stands beside it.
  const copy = TREND_COMPARISON_MODE_COPY[mode]
  const alone = (comparisonUnavailable: string) =>
    series.points.length > 0 ? { ...series, comparisonUnavailable } : null

  if (data.groupBy !== 'day') return alone(TREND_COMPARISON_COPY.dailyOnly)
  const prior = readTrendPriorPeriod(data)
  // A payload without an earlier period fails here too, as does one that was read for the other
  // mode.
  if (prior?.mode !== mode) return alone(copy.notRead)
  const report = isRecord(prior.report) ? prior.report : {}
  // The measure is worked back from the series, and its id is then read as a metric by measureOf,
  // so the earlier rows give the same measure.
  const measure = series.adds === 'rate' ? 'average_order_value' : series.isMoney ? 'revenue' : 'orders'
  const priorPoints = shopifyOrdersPoints(report.series, measure)
  const { currentWindow, priorWindow, rowLimit } = prior
  if (!priorPoints || !priorWindow || !currentWindow || rowLimit < 1) return alone(copy.unreadable)
  if (series.isMoney && !isOneCurrency(report.currencies, series.currency)) {
    return alone(TREND_COMPARISON_COPY.currencyMismatch)
  }

  // Both grids keep the last days of their window, up to rowLimit. Windows of 31 and 28 days don't
  // pair under a limit of 100, but under a limit of 28 both grids have 28 days.
  const points = fillDayGrid(series.points, currentWindow, rowLimit)
  const beside = fillDayGrid(priorPoints, priorWindow, rowLimit)
  if (!points || points.length !== beside?.length) return alone(TREND_COMPARISON_COPY.incomplete)
  const hasEveryDay = standsOnEveryDay(points, series.points) && standsOnEveryDay(beside, priorPoints)
  // A day without an average is no 0.
  if (series.adds === 'rate' && !hasEveryDay) return alone(TREND_COMPARISON_COPY.incomplete)
  return { ...series, points, comparison: { mode, label: copy.label, window: priorWindow, points: beside } }
}

/**
 * Two listed codes fail even when they are equal. An empty or absent list passes, and so does a
 * single code when the series names no currency.
 */
function isOneCurrency(listed: unknown, currency: string | null): boolean {
  const currencies = Array.isArray(listed) ? listed.filter((code) => typeof code === 'string') : []
  return currencies.length < 2 && (currency === null || currencies.every((code) => code === currency))
}

/**
 * Finds days that fillDayGrid had to fill with 0, by comparing the grid with the points from
 * before the filling.
 */
function standsOnEveryDay(days: readonly DayPoint[], points: readonly DayPoint[]): boolean {
  const known = new Set(points.map(({ label }) => label))
  return days.every(({ label }) => known.has(label))
}

const COLUMNS: Readonly<Record<ShopifyOrdersMeasureId, string>> = {
  revenue: 'grossRevenue',
  orders: 'orderCount',
  average_order_value: 'average_order_value',
}
const UNITS: Readonly<Record<ShopifyOrdersMeasureId, string | null>> = {
  revenue: null,
  orders: 'orders',
  average_order_value: 'average order value',
}
/** Orders by day hold none of these, and their revenue must not stand in for them. */
const OTHER_MEASURE = /conversion|customer|discount|margin|profit|refund|session|shipping|tax|visit/i
/** "Revenue after discounts" and "Sales incl. tax" are revenue, but "Orders without discounts" aren't all orders. */
const WHAT_REVENUE_HOLDS =
  /(?<=\b(?:revenue|sales)\b.*)\b(?:after|before|exc?l?|excluding|incl?|including|less|minus|net of|without)\b.*/i
/**
 * The qualifier is cut off before the test: "Revenue after discounts" shrinks to "Revenue " and
 * passes, while "Orders without discounts" keeps its last word and is refused.
 */
const namesOtherMeasure = (metric: string | null | undefined) =>
  OTHER_MEASURE.test((metric ?? '').replace(WHAT_REVENUE_HOLDS, ''))
/**
 * Needs the singular "order" as a whole word, so "average orders" doesn't match.
 */
const AVERAGE_OF_AN_ORDER = /\baov\b|\b(?:average|avg|mean)\b.*\border\b|\bper order\b/

/** "average_order_value", "AOV" and "revenue per order" name the average. "Average orders" counts them. */
function measureOf(metric: string | null | undefined): ShopifyOrdersMeasureId {
  // The average is tested first, because its names can also hold the word "order", which would
  // make it a count.
  if (AVERAGE_OF_AN_ORDER.test(tokenize(metric ?? '').join(' '))) return 'average_order_value'
  return namesRowNoun(metric, ['order']) ? 'orders' : 'revenue'
}
