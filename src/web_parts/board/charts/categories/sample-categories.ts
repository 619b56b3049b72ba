/*
 * Builds complete series from short literals, in euros unless told otherwise, so that the gallery
 * and tests name only what matters to them.
 */
import type { CategorySeries, MeasureAxisSeries, MeasureSeries } from '../../series/categories/category-series'

/** A series for the gallery and for tests. */
export function sampleCategories(
  values: Readonly<Record<string, number>>,
  rest: Partial<CategorySeries> = {},
): CategorySeries {
  const slices = Object.entries(values).map(([label, value]) => ({ label, value }))
  // Percentages can't be added up, so they are marked as rates. The rest is spread last and can
  // override this and the other defaults.
  const isRate = rest.format === 'percent'
  return { slices, format: 'currency', currency: 'EUR', unit: null, ...(isRate && { adds: 'rate' }), ...rest }
}

/** Several measures over one axis. */
export function sampleMeasures(
  labels: readonly string[],
  measures: Readonly<Record<string, readonly (number | null)[]>>,
  { format = 'currency', ...rest }: Partial<MeasureAxisSeries & Pick<MeasureSeries, 'format'>> = {},
): MeasureAxisSeries {
  // Values are matched to labels by place, and a list that is too short is filled with null.
  const series = Object.entries(measures).map(([measure, values]) => ({
    measure,
    slices: labels.map((label, place) => ({ label, value: values[place] ?? null })),
    format,
    currency: format === 'currency' ? 'EUR' : null,
    unit: null,
  }))
  return { kind: 'series', labels, series, axisCut: 'ranked', omitted: 0, zerosOmitted: 0, ...rest }
}
