/*
 * Picks one headline figure out of Shopify's analytics and writes the texts around it: a caption,
 * a note on a total and a line on last year. `shopifyAnalyticsMetricReading` shows the latest
 * period if a comparison was asked for or there is a single row, and otherwise totals the range.
 * `shopifyAnalyticsRangeNote` and `shopifyAnalyticsLastYearLine` test `compare` and the rows again
 * for themselves, so a change to that choice has to reach all three. They rely on rows in the
 * order of time, as the first and last row are taken for the ends of the range.
 */
import { type Figure, formatFigure } from '../../contract/figure-format'
import {
  isShopifyAnalyticsRate,
  RATE_COUNT,
  resolveShopifyAnalyticsMeasure,
  SHOPIFY_ANALYTICS_DEFAULT_MEASURE,
  SHOPIFY_ANALYTICS_MEASURE_LABELS,
  type ShopifyAnalyticsMeasure,
} from '../measures/shopify-analytics-measures'
import {
  type MeasureValues,
  priorRowFor,
  type ShopifyAnalyticsData,
  type ShopifyAnalyticsGrain,
  shopifyAnalyticsRateLineStands,
} from './shopify-analytics'
import { NO_ANALYTICS_FIGURE, priorFigure, priorGapClause, shopifyAnalyticsFigure } from './shopify-analytics-prior'

/** One figure of Shopify's analytics, with what it covers or why it is missing. */
export type ShopifyAnalyticsReading = {
  readonly figure: Figure
  readonly label: string
  /**
   * One period, or the first and last joined by a spaced dash. Null if the reading stopped before
   * it came to a period.
   */
  readonly period: string | null
  readonly reason: string | null
}

export const SHOPIFY_ANALYTICS_NO_PERIODS = 'Shopify reported no figures for these dates.'
export const SHOPIFY_ANALYTICS_UNKNOWN_RATE_NOTE =
  'The unit of Shopify’s rates couldn’t be confirmed, so the rates aren’t shown.'

/** The measure that a card names, else the first that its entry reads. */
export function shopifyAnalyticsRequestedMeasure(
  metric?: string | null,
  params?: Readonly<Record<string, unknown>> | null,
): string {
  // A blank name falls through to the entry's measures. Any other is passed on as it stands, with
  // its outer spaces.
  if (metric?.trim()) return metric
  const measures: readonly unknown[] = Array.isArray(params?.measures) ? params.measures : []
  const first = measures.find((measure) => typeof measure === 'string' && measure.trim() !== '')
  return typeof first === 'string' ? first : SHOPIFY_ANALYTICS_DEFAULT_MEASURE
}

/** Beside last year, and for a single period, the latest one. Otherwise the whole range. */
export function shopifyAnalyticsMetricReading(data: ShopifyAnalyticsData, requested: string): ShopifyAnalyticsReading {
  const without = (label: string, period: string | null, reason: string): ShopifyAnalyticsReading => {
    return { figure: { text: NO_ANALYTICS_FIGURE }, label, period, reason }
  }
  // The checks go from the broadest cause to the narrowest: an unknown name, a measure that this
  // block didn't read, no rows, no value, and last a rate without a known unit.
  const measure = resolveShopifyAnalyticsMeasure(requested)
  if (!measure) return without(requested, null, `Shopify’s analytics has no measure called “${requested}”.`)
  const label = SHOPIFY_ANALYTICS_MEASURE_LABELS[measure]
  const words = label.toLowerCase()
  if (!data.measures.includes(measure)) return without(label, null, `This block didn’t read ${words} from Shopify.`)
  const [first] = data.rows
  const last = data.rows.at(-1)
  if (!first || !last) return without(label, null, SHOPIFY_ANALYTICS_NO_PERIODS)

  // Even a failed comparison is defined, so it also selects the latest period and not the total.
  const isLatest = data.compare !== undefined || data.rows.length === 1
  const period = isLatest ? last.period : `${first.period} – ${last.period}`
  const value = isLatest ? last.values[measure] : shopifyAnalyticsRangeTotal(data, measure)
  if (value === null || value === undefined) {
    return without(label, period, `Shopify reported no ${words} for this period.`)
  }
  // With an unknown unit, 0.5 could mean 0.5% or 50%, so only a 0 gets through.
  if (isShopifyAnalyticsRate(measure) && !shopifyAnalyticsRateLineStands(data.rateUnit, [value])) {
    return without(label, period, SHOPIFY_ANALYTICS_UNKNOWN_RATE_NOTE)
  }
  return { figure: shopifyAnalyticsFigure(measure, value, data.rateUnit), label, period, reason: null }
}

/** What a reader of a sum over several periods has to know of it. */
export function shopifyAnalyticsRangeNote(data: ShopifyAnalyticsData, requested: string): string | null {
  const { compare, grain, measures, rows } = data
  const measure = resolveShopifyAnalyticsMeasure(requested)
  // Only a total needs the note. With a comparison, or with fewer than two rows, the reading
  // covers a single period.
  if (!measure || compare || rows.length < 2 || !measures.includes(measure)) return null
  // Without a visit there is no rate to report, and nothing is missing.
  const hasNoRate = ({ sessions }: MeasureValues) => isShopifyAnalyticsRate(measure) && sessions === 0
  const missing = rows.flatMap(({ period, values }) =>
    (values[measure] ?? null) === null && !hasNoRate(values) ? period : [],
  )
  // For a count, a lack in every period makes the total null, and the reading then gives the
  // reason itself.
  if (missing.length === rows.length) return null
  // Up to three periods are named. Four out of twelve months read "4 of these 12 months".
  const which = missing.length > 3 ? `${missing.length} of these ${rows.length} ${grain}s` : missing.join(', ')
  const notes = [
    missing.length > 0 && `It lacks ${which}, for which Shopify reported nothing.`,
    measure === 'returning_customers' && `Somebody who returns in several ${grain}s is counted in each.`,
  ].filter((note) => note !== false)
  return notes.join(' ') || null
}

/** A rate of several periods is worked out anew from its counts, and without them weighted by sessions. */
function shopifyAnalyticsRangeTotal(
  { measures, rows, rateUnit }: ShopifyAnalyticsData,
  measure: ShopifyAnalyticsMeasure,
): number | null {
  if (!isShopifyAnalyticsRate(measure)) {
    // Missing periods drop out while zeros stay, so a range of nothing but missing values gives
    // null and not a sum of 0.
    const values = rows.flatMap((row) => row.values[measure] ?? [])
    return values.length > 0 ? values.reduce((all, value) => all + value, 0) : null
  }
  const count = RATE_COUNT[measure]
  // Both counts must have been read to work the rate out anew. If `sessions` wasn't read, the
  // fallback has no weights either: every period is skipped below and the result is null.
  const isCounted = measures.includes(count) && measures.includes('sessions')
  let reached = 0
  let sessions = 0
  // A period that lacks one of its two figures would shift the rate of the others.
  for (const { values } of rows) {
    const part = values[isCounted ? count : measure] ?? null
    const visits = values.sessions ?? 0
    if (part === null || visits <= 0) continue
    // Counts of 5 in 100 sessions and 30 in 300 give 35 / 400, or 8.75%. A plain average of 5% and
    // 10% would give 7.5%, as if both periods had the same traffic.
    reached += isCounted ? part : part * visits
    sessions += visits
  }
  if (sessions === 0) return null
  // Counts divide into a fraction, which is brought to `rateUnit` so that the caller can treat it
  // like a reported rate. Weighted rates are in that unit already. With an unknown unit the
  // fraction stays, and the caller refuses it unless it is 0.
  return (reached / sessions) * (isCounted && rateUnit === 'percent' ? 100 : 1)
}

/** "Sessions · week of 2026-03-02". */
export function shopifyAnalyticsReadingCaption(
  { label, period }: Pick<ShopifyAnalyticsReading, 'label' | 'period'>,
  grain: ShopifyAnalyticsGrain,
): string {
  if (period === null) return label
  // The spaced dash is how a range is told from a single period, so it has to match the one that
  // `shopifyAnalyticsMetricReading` puts in.
  return `${label} · ${period.includes(' – ') ? period : periodWords(period, grain)}`
}

/** "Last year: 1,204 (week of 2025-03-03)", or a dash with its reason. */
export function shopifyAnalyticsLastYearLine(data: ShopifyAnalyticsData, requested: string): string | null {
  const { compare, grain, rows } = data
  const measure = resolveShopifyAnalyticsMeasure(requested)
  const last = rows.at(-1)
  if (!compare || !measure || !data.measures.includes(measure) || !last) return null
  const without = (clause: string) => `Last year: ${NO_ANALYTICS_FIGURE} (${clause})`
  if (!compare.ok) return without(priorGapClause({ kind: 'failed', busy: compare.busy }, grain, 'this'))
  // Last year's rows are keyed by this year's period, so the latest period is looked up under its
  // own name.
  const prior = priorRowFor(compare, last.period)
  const { figure, gap } = priorFigure(compare, prior, measure)
  if (gap) return without(priorGapClause(gap, grain, 'this'))
  return `Last year: ${formatFigure(figure)} (${periodWords(prior.priorPeriod ?? '', grain)})`
}

function periodWords(period: string, grain: ShopifyAnalyticsGrain): string {
  return grain === 'day' ? period : `${grain} of ${period}`
}
