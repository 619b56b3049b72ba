/*
 * Draws one measure of a Shopify analytics report and, when asked, lays last year beside it. The
 * current series is built first, and its labels then serve as keys into the earlier periods, so a
 * label has to stay the period exactly as the report gives it. A failed comparison leaves the
 * current line standing with a note, while an unusable current measure gives null.
 */
import { isRecord } from '../../contract/bound-answer'
import {
  isShopifyAnalyticsRate,
  resolveShopifyAnalyticsMeasure,
  SHOPIFY_ANALYTICS_DEFAULT_MEASURE,
  SHOPIFY_ANALYTICS_MEASURE_LABELS,
  type ShopifyAnalyticsMeasure,
} from '../../data/measures/shopify-analytics-measures'
import {
  extractShopifyAnalytics,
  SHOPIFY_ANALYTICS_RATE_DIGITS,
  type ShopifyAnalyticsData,
  shopifyAnalyticsRateLineStands,
  shopifyAnalyticsRatePercent,
} from '../../data/shopify/shopify-analytics'
import { windowBetween, withPriorYear } from './prior-year'
import { PRIOR_YEAR_BUSY_COPY, TREND_COMPARISON_MODE_COPY } from './trend-copy'
import type { TrendComparisonMode, TrendPoint, TrendSeries, TrendSeriesOptions } from './trend-series'

type Payload = Readonly<Record<string, unknown>>

/** Sessions, customers or a rate of Shopify's own analytics, by day, week or month. */
export function fromShopifyAnalytics(
  data: Payload,
  metric?: string | null,
  { compare }: TrendSeriesOptions = {},
): TrendSeries | null {
  const analytics = extractShopifyAnalytics(data)
  // An empty metric takes the default too, but a name that resolves to no measure, or to one this
  // report lacks, draws nothing.
  const measure = resolveShopifyAnalyticsMeasure(metric || SHOPIFY_ANALYTICS_DEFAULT_MEASURE)
  if (!analytics || !measure || !analytics.measures.includes(measure)) return null
  const { rows, rateUnit, grain } = analytics
  const isRate = isShopifyAnalyticsRate(measure)
  const values = rows.map((row) => row.values[measure])
  // A rate is judged over all its values at once, so the whole line is refused rather than single
  // points.
  if (isRate && !shopifyAnalyticsRateLineStands(rateUnit, values)) return null

  const points = rows.flatMap(({ period }, index): TrendPoint[] => {
    const value = isRate ? shopifyAnalyticsRatePercent(values[index], rateUnit) : values[index]
    // Blank periods are dropped while a real 0 stays. The index still fits, since values has one
    // entry for each row.
    return value === null || value === undefined ? [] : [{ label: period, value }]
  })
  if (points.length === 0) return null
  const series: TrendSeries = {
    points,
    isMoney: false,
    currency: null,
    unit: SHOPIFY_ANALYTICS_MEASURE_LABELS[measure].toLowerCase(),
    ...(isRate && { isPercent: true, decimals: SHOPIFY_ANALYTICS_RATE_DIGITS }),
    grain,
  }
  // Last year is added only after the empty check, so it never stands beside a line without
  // points.
  return compare ? withShopifyAnalyticsPriorYear(series, data, analytics, measure, compare) : series
}

/** Each period stands beside the one that the server paired it with. */
function withShopifyAnalyticsPriorYear(
  series: TrendSeries,
  data: Payload,
  { compare }: ShopifyAnalyticsData,
  measure: ShopifyAnalyticsMeasure,
  mode: TrendComparisonMode,
): TrendSeries {
  const copy = TREND_COMPARISON_MODE_COPY[mode]
  // Only prior_year can be paired here; previous_period gets its own "not read" note.
  if (mode !== 'prior_year' || !compare) return { ...series, comparisonUnavailable: copy.notRead }
  if (!compare.ok) {
    return { ...series, comparisonUnavailable: compare.busy ? PRIOR_YEAR_BUSY_COPY : copy.unreadable }
  }
  const { byPeriod, rateUnit } = compare
  const isRate = isShopifyAnalyticsRate(measure)
  // Last year's rate is tested on all its periods, also those that match no point, and with its
  // own unit, which can differ from this year's.
  const priorValues = Array.from(byPeriod.values(), ({ values }) => values[measure] ?? null)
  const stands = !isRate || shopifyAnalyticsRateLineStands(rateUnit, priorValues)
  // Gives one entry for each point, in order, as withPriorYear expects. A period that wasn't found
  // becomes null, whereas a found one without a value keeps its missing reason; withPriorYear uses
  // both to choose the note when last year has nothing at all.
  const counterparts = series.points.map(({ label }) => {
    const found = byPeriod.get(label)
    const raw = stands ? (found?.values[measure] ?? null) : null
    const value = isRate ? shopifyAnalyticsRatePercent(raw, rateUnit) : raw
    return found ? { label: found.priorPeriod, missing: found.missing, value } : null
  })
  const window = isRecord(data.compare) ? windowBetween(data.compare.since, data.compare.until) : null
  return withPriorYear(series, counterparts, {
    current: windowBetween(data.since, data.until),
    prior: window,
  })
}
