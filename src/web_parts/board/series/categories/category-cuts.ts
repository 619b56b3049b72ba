import { type SeriesTotal, seriesTotal } from '../series-total'
import type { CategorySeries, CategorySlice } from './category-series'
import { rankCategories, withoutZeroSlices } from './slices'

/** What a bar, pie or donut chart does with a series before it draws: it cuts, folds, splits off or refuses. */

/** A year of months fits. */
export const BAR_MAX_CATEGORIES = 12
/** The folded slice counts. */
const PIE_MAX_SLICES = 6
export const OTHER_SLICE_LABEL = 'Other'

/** One category is drawn apart when the rest would otherwise be too short to compare. */
const OUTLIER_SPLIT_MIN_CATEGORIES = 4
const OUTLIER_SPLIT_MIN_RATIO = 20
const OUTLIER_SPLIT_MIN_SHARE = 0.8

export const ZERO_TOTAL_SHARES_SENTENCE = 'These values add up to zero, so there are no shares to show.'

/** The largest categories. The source's own order holds as long as every category fits. */
export function topCategories(
  slices: readonly CategorySlice[],
  max = BAR_MAX_CATEGORIES,
  categoryOrder?: readonly string[],
): { readonly shown: CategorySlice[]; readonly omitted: number; readonly zerosOmitted: number } {
  const { kept, zerosOmitted } = withoutZeroSlices(slices)
  if (categoryOrder && kept.length <= max) {
    return { shown: inCategoryOrder(kept, categoryOrder), omitted: 0, zerosOmitted }
  }
  const shown = rankCategories(kept).slice(0, max)
  return { shown, omitted: kept.length - shown.length, zerosOmitted }
}

/** The smallest categories become one slice. */
export function withOtherSlice(
  slices: readonly CategorySlice[],
  max = PIE_MAX_SLICES,
): { readonly shown: CategorySlice[]; readonly aggregated: number; readonly zerosOmitted: number } {
  const { kept, zerosOmitted } = withoutZeroSlices(slices)
  const ranked = rankCategories(kept)
  if (ranked.length <= max) return { shown: ranked, aggregated: 0, zerosOmitted }
  const folded = ranked.slice(max - 1)
  const other = { label: OTHER_SLICE_LABEL, value: sumOf(folded) }
  return { shown: [...ranked.slice(0, max - 1), other], aggregated: folded.length, zerosOmitted }
}

export type DominantOutlier = {
  readonly outlier: CategorySlice
  /** The others, largest first. */
  readonly remainder: readonly CategorySlice[]
  /** The outlier's part of the total, from 0 to 1. Nothing without a total. */
  readonly share: number | null
  readonly zerosOmitted: number
}

/** The one category that dwarfs all others. */
export function dominantOutlier(series: CategorySeries): DominantOutlier | null {
  const { kept, zerosOmitted } = withoutZeroSlices(series.slices)
  const [outlier, ...remainder] = rankCategories(kept)
  const isCandidate = series.adds !== 'rate' && kept.length >= OUTLIER_SPLIT_MIN_CATEGORIES
  if (!isCandidate || !outlier || kept.some(({ value }) => value < 0)) return null
  const share = outlier.value / sumOf(kept)
  const isDominant = outlier.value / medianOf(remainder) >= OUTLIER_SPLIT_MIN_RATIO && share >= OUTLIER_SPLIT_MIN_SHARE
  if (!isDominant) return null
  const { value: total, hasShares } = categoryTotal(series)
  return { outlier, remainder, share: total !== null && hasShares ? share : null, zerosOmitted }
}

export function categoryTotal(series: CategorySeries): SeriesTotal {
  return seriesTotal(
    series,
    series.slices.map(({ value }) => value),
  )
}

/** Why a series has no shares to draw. */
export function pieRefusalReason(series: CategorySeries): string | null {
  const { slices, adds } = series
  if (adds === 'rate') {
    return 'This measure is a rate, so it has no total to divide into shares. A bar chart compares these directly.'
  }
  if (slices.some(({ value }) => value < 0)) {
    return 'Some values here are negative, which a share-of-total chart cannot show. A bar chart shows them accurately.'
  }
  return sumOf(slices) > 0 ? null : ZERO_TOTAL_SHARES_SENTENCE
}

/** A category with an order of its own keeps its colour when others leave. `place` is where it is drawn. */
export function categoryColorSlot(label: string, place: number, categoryOrder?: readonly string[]): number {
  const own = categoryOrder?.indexOf(label) ?? -1
  return own < 0 ? place : own
}

export function rankedCategoryCutNote(shown: number, total: number, noun = 'categories'): string {
  return `Showing the largest ${shown} of ${total} ${noun}`
}

export function zeroOmissionNote(count: number): string {
  return `${count} ${count === 1 ? 'category' : 'categories'} at zero left out`
}

export function dominantOutlierNote({ outlier, share }: DominantOutlier): string {
  const size = share === null ? 'far above the others' : `${Math.min(99, Math.round(share * 100))}% of the total`
  return `${outlier.label} is ${size}, so the others are drawn to a scale of their own`
}

/** A category that the order doesn't name stands behind the others. */
function inCategoryOrder(slices: readonly CategorySlice[], order: readonly string[]): CategorySlice[] {
  const placeOf = ({ label }: CategorySlice) => categoryColorSlot(label, order.length, order)
  return slices.toSorted((a, b) => placeOf(a) - placeOf(b))
}

function sumOf(slices: readonly CategorySlice[]): number {
  return slices.reduce((sum, { value }) => sum + value, 0)
}

function medianOf(ranked: readonly CategorySlice[]): number {
  const valueAt = (place: number) => ranked[place]?.value ?? 0
  const middle = (ranked.length - 1) / 2
  return (valueAt(Math.floor(middle)) + valueAt(Math.ceil(middle))) / 2
}
