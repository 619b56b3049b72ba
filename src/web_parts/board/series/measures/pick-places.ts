import type { MeasureAxisSeries } from '../categories/category-series'

/** The same series with these places of its axis, in this order. */
export function pickPlaces(result: MeasureAxisSeries, places: readonly number[]): MeasureAxisSeries {
  return {
    ...result,
    labels: places.flatMap((place) => result.labels[place] ?? []),
    ...(result.spans && { spans: places.flatMap((place) => result.spans?.[place] ?? []) }),
    series: result.series.map((series) => ({
      ...series,
      slices: places.flatMap((place) => series.slices[place] ?? []),
    })),
  }
}
