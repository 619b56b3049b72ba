/*
 * Words for category charts that depend on the unit, kept free of React.
 */
import type { CategorySeries } from '../../series/categories/category-series'

/** Stands in for a chart without anything to draw. */
export function categoryEmptyStateMessage({ unit, slices }: Pick<CategorySeries, 'unit' | 'slices'>): string {
  // A missing or blank unit reads as data, as in "No data to break down yet."
  const noun = unit?.trim() || 'data'
  return slices.length === 0 ? `No ${noun} to break down yet.` : `No ${noun} recorded for any category yet.`
}

export function totalLabel({ unit }: Pick<CategorySeries, 'unit'>): string {
  return unit ? `Total · ${unit}` : 'Total'
}
