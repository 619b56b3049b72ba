/*
 * Words the text around a world map and its country list, without changing the series it is given.
 * Countries are used in the order they arrive: the list takes the first ones and the summary calls
 * the first one the highest, so the series has to come sorted with its largest value in front. The
 * captions about the list, missing outlines and conflicts return null when there is nothing to
 * tell.
 */
import { shownAsTableNote } from '../../contract/chart-fallback'
import { formatDurationSeconds, formatMetricValue } from '../../contract/figure-format'
import { ga4MetricUnit } from '../../data/ga4/ga4-metric-unit'
import { capitalise } from '../../data/labels/field-label'
import { ga4MetricDecimals } from '../categories/ga4-metric'
import { ratioToPercent } from '../categories/ratio-to-percent'
import { MEASURE_GAP_SPOKEN } from '../chart-texts'
import type { GeoMapCountry, GeoMapSeries } from './geo-map-series'

/** What the world map says, around the map and in the list beside it. */

const GEO_MAP_TOP_COUNTRIES = 10

export const GEO_MAP_SHADING_CAPTION =
  'The stronger the color, the higher the figure. The smallest countries aren’t on the map, but the list names them.'

/**
 * One known figure is enough, and 0 counts as one. An empty list gives false, as does a list with
 * nothing but null values.
 */
export function geoMapSeriesIsDrawable({ countries }: GeoMapSeries): boolean {
  return countries.some(({ value }) => value !== null)
}

export function geoMapEmptyStateMessage(metric: string): string {
  return `No ${ga4MetricUnit(metric)} by country in this range yet.`
}

export function geoMapFallbackNoteText(): string {
  return shownAsTableNote("it doesn't hold a figure for each country.")
}

export function geoMapTopCountries({ countries }: GeoMapSeries): readonly GeoMapCountry[] {
  return countries.slice(0, GEO_MAP_TOP_COUNTRIES)
}

export function geoMapListHeading(series: GeoMapSeries): string {
  return `${capitalise(ga4MetricUnit(series.metric))} by country`
}

/** Google sends a rate as a fraction. */
export function geoMapValueText({ metric, format, currency }: GeoMapSeries, { value }: GeoMapCountry): string {
  if (value === null) return MEASURE_GAP_SPOKEN
  if (format === 'duration') return formatDurationSeconds(value)
  // A duration has already returned above, so this step only separates rates from the rest.
  // Without it a rate would read a hundred times too small.
  const shown = format === 'percent' ? ratioToPercent(value) : value
  return formatMetricValue(shown, format, currency, ga4MetricDecimals(metric))
}

export function geoMapListCaption({ countries }: GeoMapSeries): string | null {
  // Exactly 10 countries fit the list and need no caption. With 11 it reads "Listing the first 10
  // of 11 countries".
  if (countries.length <= GEO_MAP_TOP_COUNTRIES) return null
  return `Listing the first ${GEO_MAP_TOP_COUNTRIES} of ${countries.length} countries`
}

export function geoMapOutlineCaption({ withoutOutline }: GeoMapSeries): string | null {
  if (withoutOutline === 0) return null
  return withoutOutline === 1
    ? '1 location has no place on the map'
    : `${withoutOutline} locations have no place on the map`
}

export function geoMapConflictCaption({ conflicted }: GeoMapSeries): string | null {
  if (conflicted === 0) return null
  const counted = conflicted === 1 ? '1 country has' : `${conflicted} countries have`
  return `${counted} several figures that can’t be added up, and so no value`
}

/** The map in one line, for screen readers. */
export function geoMapSummary(series: GeoMapSeries): string {
  const { countries, metric } = series
  const [first] = countries
  // The lead is left out when there is no country at all, or when the first one has no figure.
  const lead = first && first.value !== null ? `, highest in ${first.name} (${geoMapValueText(series, first)})` : ''
  const noun = countries.length === 1 ? 'location' : 'locations'
  return `Map of ${ga4MetricUnit(metric)} by country: ${countries.length} ${noun} reported${lead}.`
}
