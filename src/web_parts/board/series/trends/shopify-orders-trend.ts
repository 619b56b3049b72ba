import { isRecord } from '../../contract/bound-answer'
import { namesRowNoun } from '../metric-words'
import { TREND_COMPARISON_COPY, TREND_COMPARISON_MODE_COPY } from './trend-copy'
import { type DayPoint, fillDayGrid, readTrendPriorPeriod } from './trend-prior-period'
import type { TrendComparisonMode, TrendSeries, TrendSeriesOptions } from './trend-series'

type Payload = Readonly<Record<string, unknown>>

export function fromShopifyOrders(
  data: Payload,
  metric?: string | null,
  { compare }: TrendSeriesOptions = {},
): TrendSeries | null {
  const points = shopifyOrdersPoints(data.series, metric)
  if (!points) return null
  const isCount = wantsOrders(metric)
  const series: TrendSeries = {
    points,
    isMoney: !isCount,
    currency: !isCount && typeof data.currency === 'string' ? data.currency : null,
    unit: isCount ? 'orders' : null,
  }
  if (compare) return withShopifyOrdersPriorPeriod(series, data, compare)
  return points.length > 0 ? series : null
}

export function shopifyOrdersPoints(rows: unknown, metric?: string | null): DayPoint[] | null {
  if (!Array.isArray(rows)) return null
  const field = wantsOrders(metric) ? 'orderCount' : 'grossRevenue'
  return rows.filter(isRecord).flatMap((row) => {
    const { period: label, [field]: value } = row
    return typeof label === 'string' && typeof value === 'number' && Number.isFinite(value) ? [{ label, value }] : []
  })
}

/** Lays the period before beside the series, day for day. A day without a row had no orders. */
export function withShopifyOrdersPriorPeriod(
  series: TrendSeries,
  data: Payload,
  mode: TrendComparisonMode,
): TrendSeries | null {
  const copy = TREND_COMPARISON_MODE_COPY[mode]
  const alone = (comparisonUnavailable: string) =>
    series.points.length > 0 ? { ...series, comparisonUnavailable } : null

  if (data.groupBy !== 'day') return alone(TREND_COMPARISON_COPY.dailyOnly)
  const prior = readTrendPriorPeriod(data)
  if (prior?.mode !== mode) return alone(copy.notRead)
  const report = isRecord(prior.report) ? prior.report : {}
  const priorPoints = shopifyOrdersPoints(report.series, series.isMoney ? 'revenue' : 'orders')
  const { currentWindow, priorWindow, rowLimit } = prior
  if (!priorPoints || !priorWindow || !currentWindow || rowLimit < 1) return alone(copy.unreadable)
  if (series.isMoney && !isOneCurrency(report.currencies, series.currency)) {
    return alone(TREND_COMPARISON_COPY.currencyMismatch)
  }

  const points = fillDayGrid(series.points, currentWindow, rowLimit)
  const beside = fillDayGrid(priorPoints, priorWindow, rowLimit)
  if (!points || points.length !== beside?.length) return alone(TREND_COMPARISON_COPY.incomplete)
  return { ...series, points, comparison: { mode, label: copy.label, window: priorWindow, points: beside } }
}

function isOneCurrency(listed: unknown, currency: string | null): boolean {
  const currencies = Array.isArray(listed) ? listed.filter((code) => typeof code === 'string') : []
  return currencies.length < 2 && (currency === null || currencies.every((code) => code === currency))
}

function wantsOrders(metric: string | null | undefined): boolean {
  return namesRowNoun(metric, ['order'])
}
