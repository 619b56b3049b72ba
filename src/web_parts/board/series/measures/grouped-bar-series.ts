/*
 * Chooses between three readings for a grouped bar chart: two periods compared, dated groups in
 * time order, or ranked categories. A comparison goes first, and datesInOrder then has no effect.
 * The dated reading gives way to the ranked one when there are no groups or a label isn't a date.
 */
import { cmpYmd } from '../../../../renderer/shared/dates/day-text'
import { isDateCell } from '../../data/datasets/dataset-cells'
import { BAR_MAX_CATEGORIES } from '../categories/category-cuts'
import type { MeasureAxisSeries, SeriesRefusal } from '../categories/category-series'
import { type ShopifyPeriodOptions, shopifyAnalyticsPeriodComparison } from '../shopify/shopify-period-comparison'
import type { ShopifyPeriodComparison } from '../shopify/shopify-periods'
import { normalizeMultiMeasureCategorySeries } from './multi-measure-series'
import { pickPlaces } from './pick-places'

export type GroupedBarOptions = ShopifyPeriodOptions & {
  /** Groups that are dates stay in order, and the newest are kept. */
  readonly datesInOrder?: boolean
}

/** Several measures for each category, or two periods for each measure. */
export function normalizeGroupedBarSeries(
  source: string,
  data: unknown,
  measures: readonly string[],
  groupBy?: string,
  compare?: ShopifyPeriodComparison,
  { datesInOrder = false, ...periods }: GroupedBarOptions = {},
): MeasureAxisSeries | SeriesRefusal | null {
  if (compare) return shopifyAnalyticsPeriodComparison(source, data, measures, groupBy, compare, periods)
  if (datesInOrder) {
    // The limit is lifted because the newest groups can be picked only after all of them are read.
    // A cut at this step could already have dropped them.
    const all = normalizeMultiMeasureCategorySeries(source, data, measures, groupBy, Number.MAX_SAFE_INTEGER, {
      preserveSourceOrder: true,
    })
    const dated = chronologicalGroups(all, BAR_MAX_CATEGORIES)
    if (dated) return dated
  }
  return normalizeMultiMeasureCategorySeries(source, data, measures, groupBy)
}

/** The newest groups, oldest first. Nothing when the groups aren't dates. */
export function chronologicalGroups(
  result: MeasureAxisSeries | SeriesRefusal | null,
  max: number,
): MeasureAxisSeries | null {
  if (result?.kind !== 'series' || result.labels.length === 0 || !result.labels.every(isDateCell)) return null
  const { labels } = result
  const places = [...labels.keys()].sort((a, b) => cmpYmd(labels[a] ?? '', labels[b] ?? ''))
  // With 15 places and a max of 12, the slice starts at 3 and keeps the last 12, and 3 are added
  // to the omitted count. A negative max counts as 0.
  const kept = places.slice(Math.max(0, places.length - Math.max(0, max)))
  return { ...pickPlaces(result, kept), axisCut: 'recent', omitted: result.omitted + places.length - kept.length }
}
