/*
 * Reads the rows of Shopify's analytics into one series for each named measure, with the periods
 * as the axis. The source, the names and the word for the axis are checked in that order before
 * any measure is resolved. Resolving turns each name into an id and its slices, and stops with a
 * refusal at the first one that can't be drawn. The slices already hold percentages or plain
 * counts when they reach alignMeasuresOnSharedAxis.
 */
import {
  isShopifyAnalyticsRate,
  resolveShopifyAnalyticsMeasure,
  SHOPIFY_ANALYTICS_MEASURE_LABELS,
  type ShopifyAnalyticsMeasure,
} from '../../data/measures/shopify-analytics-measures'
import {
  extractShopifyAnalytics,
  SHOPIFY_ANALYTICS_RATE_DIGITS,
  type ShopifyAnalyticsData,
  type ShopifyAnalyticsGrain,
  shopifyAnalyticsRateLineStands,
  shopifyAnalyticsRatePercent,
} from '../../data/shopify/shopify-analytics'
import {
  alignMeasuresOnSharedAxis,
  MULTI_MEASURE_REFUSAL,
  type ResolvedMeasure,
  type SharedAxisOptions,
} from '../categories/align-measures'
import type { MeasureAxisSeries, SeriesRefusal } from '../categories/category-series'

/** What a chart can call the axis of periods. */
export const AXIS_WORDS: Readonly<Record<ShopifyAnalyticsGrain, readonly string[]>> = {
  day: ['day', 'days', 'daily', 'date', 'period'],
  week: ['week', 'weeks', 'weekly', 'period'],
  month: ['month', 'months', 'monthly', 'period'],
}

/**
 * The id is the key into a row's values, which periodValue needs. The field holds it only as part
 * of a longer string.
 */
export type ResolvedShopifyMeasure = ResolvedMeasure & { readonly id: ShopifyAnalyticsMeasure }

/** Several measures of Shopify's own analytics over its periods. A period without a figure is a gap. */
export function shopifyAnalyticsMeasureSeries(
  source: string,
  data: unknown,
  measures: readonly string[],
  groupBy: string | null | undefined,
  max: number,
  options?: SharedAxisOptions,
): MeasureAxisSeries | SeriesRefusal | null {
  const analytics = source === 'shopify.analytics' ? extractShopifyAnalytics(data) : null
  if (!analytics) return null
  const names = measures.map((name) => name.trim()).filter(Boolean)
  if (names.length === 0) return MULTI_MEASURE_REFUSAL.noneNamed
  const { grain, rows } = analytics
  const axis = groupBy?.trim().toLowerCase()
  // The word has to fit the grain of the rows: "Weekly" passes for weeks once it is in lower case,
  // and "month" is refused because the rows aren't regrouped here. A missing or blank groupBy
  // skips the check.
  if (axis && !AXIS_WORDS[grain].includes(axis)) return MULTI_MEASURE_REFUSAL.unknownAxis(groupBy ?? '', [grain])
  const resolved = resolveShopifyMeasures(analytics, names)
  // Success is an array and a refusal is a plain object, so this is what tells them apart.
  if (!Array.isArray(resolved)) return resolved
  const periods = rows.map(({ period }) => period)
  return alignMeasuresOnSharedAxis(resolved, periods, (period) => period, max, options)
}

/** The measures that a chart names, or why one of them can't be drawn. */
export function resolveShopifyMeasures(
  analytics: ShopifyAnalyticsData,
  names: readonly string[],
): ResolvedShopifyMeasure[] | SeriesRefusal {
  const { measures, rows, rateUnit } = analytics
  const resolved: ResolvedShopifyMeasure[] = []
  for (const name of names) {
    const id = resolveShopifyAnalyticsMeasure(name)
    // A measure that is known in general is still refused when this payload doesn't list it.
    if (!id || !measures.includes(id)) return MULTI_MEASURE_REFUSAL.unknownMeasure(name)
    const label = SHOPIFY_ANALYTICS_MEASURE_LABELS[id]
    const isRate = isShopifyAnalyticsRate(id)
    const values = rows.map((row) => row.values[id])
    // The rate's values are judged together before any of them is converted, because the unit
    // decides the scale of the whole line.
    if (isRate && !shopifyAnalyticsRateLineStands(rateUnit, values)) return shopifyAnalyticsUnknownRateRefusal(label)
    // A period without a figure adds no slice, so there can be fewer slices than rows. The label
    // ties a slice to its period, not its place in the list. A value of 0 is kept.
    const slices = rows.flatMap((row) => {
      const value = periodValue(analytics, row, id)
      return value === null ? [] : [{ label: row.period, value }]
    })
    const shown = isRate
      ? ({ format: 'percent', decimals: SHOPIFY_ANALYTICS_RATE_DIGITS, adds: 'rate' } as const)
      : ({ format: 'number' } as const)
    const series = { slices, ...shown, currency: null, unit: null }
    resolved.push({ id, name: label, field: `shopify.analytics.${id}`, series, ratioScaled: false })
  }
  return resolved
}

/** A rate as a percentage, and a count as it is. */
export function periodValue(
  { rateUnit }: ShopifyAnalyticsData,
  { values }: ShopifyAnalyticsData['rows'][number],
  measure: ShopifyAnalyticsMeasure,
): number | null {
  // A measure that the row lacks becomes null, while 0 remains a figure.
  const value = values[measure] ?? null
  return isShopifyAnalyticsRate(measure) ? shopifyAnalyticsRatePercent(value, rateUnit) : value
}

function shopifyAnalyticsUnknownRateRefusal(name: string): SeriesRefusal {
  const reason = `Shopify’s rate unit couldn’t be confirmed from this data, so "${name}" can’t be drawn — a guessed scale could be a hundred times off.`
  return { kind: 'refusal', code: 'rate-scale-mismatch', reason }
}
