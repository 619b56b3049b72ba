import type { FigureFormat } from '../../charts/figure-format'
import type { SeriesRefusal } from '../categories/category-series'
import { tableColorScaleRankSteps } from '../tables/color-scale'

export type GeoMapCountry = {
  /** Two letters, or nothing for the visits whose country isn't known. */
  readonly code: string | null
  readonly name: string
  readonly value: number | null
  /** Its outline on the map. */
  readonly outlineId: string | null
}

export type GeoMapSeries = {
  readonly kind: 'series'
  readonly metric: string
  readonly format: FigureFormat
  readonly currency?: string
  /** The highest value first. */
  readonly countries: readonly GeoMapCountry[]
  readonly withoutOutline: number
  /** Countries with several values that can't be added up. */
  readonly conflicted: number
}

/** One measure by country. */
// Not built yet.
export function normalizeGeoMapSeries(
  _source: string,
  _data: unknown,
  _metric?: string,
): GeoMapSeries | SeriesRefusal | null {
  return null
}

/** The shade of each outline that has a value. */
export function geoMapShadeSteps({ countries }: GeoMapSeries): ReadonlyMap<string, number> {
  const painted = countries.flatMap(({ outlineId, value }) =>
    outlineId === null || value === null ? [] : [{ outlineId, value }],
  )
  const steps = tableColorScaleRankSteps(painted.map(({ value }) => value))
  return new Map(painted.map(({ outlineId, value }) => [outlineId, steps.get(value) ?? 0]))
}
