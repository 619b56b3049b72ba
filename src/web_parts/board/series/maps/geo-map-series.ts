/*
 * Turns a Google Analytics report into one value for each country, ready to be painted on a map.
 * The columns are located first, then a report that came in short is refused, and only then are
 * the rows folded by country code, ranked and counted. The shades are worked out separately from
 * the finished series. Null has a meaning of its own in each place: an unknown country as a code,
 * no shape to paint as an outline, and no usable figure as a value.
 */
import { type FigureFormat, formatMetricValue } from '../../contract/figure-format'
import {
  type Ga4Table,
  type Ga4TableRow,
  ga4MetricValueFormat,
  ga4NumericString,
  ga4Report,
  ga4ReportOf,
} from '../../data/ga4/ga4-report'
import { columnAdds, isShortGa4Read } from '../../data/measures/column-facts'
import type { SeriesRefusal } from '../categories/category-series'
import { ga4MetricColumn } from '../categories/ga4-categories'
import { ga4HeaderIndex } from '../lines/ga4-measure-series'
import { tableColorScaleRankSteps } from '../tables/color-scale'
import { ISO_ALPHA2_TO_NUMERIC } from './iso-countries'

export type GeoMapCountry = {
  /** Two letters, or nothing for the visits whose country isn't known. */
  readonly code: string | null
  readonly name: string
  /**
   * Null when the cell held no number, or when several rows of the country couldn't be added up.
   */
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
  /**
   * Includes the entry for unknown visits, which has no outline either.
   */
  readonly withoutOutline: number
  /** Countries with several values that can't be added up. */
  readonly conflicted: number
}

/** The dimensions of a map's report: the country's code, and its name. */
export const GEO_MAP_DIMENSIONS = ['countryId', 'country'] as const
const GEO_MAP_DEFAULT_METRIC = 'sessions'
const UNKNOWN_COUNTRY = 'Unknown location'

const countryNames = new Intl.DisplayNames('en', { type: 'region' })

/** One measure by country. Nothing for a report that isn't by country. */
export function normalizeGeoMapSeries(
  source: string,
  data: unknown,
  metric?: string,
): GeoMapSeries | SeriesRefusal | null {
  const report = source === 'ga4.report' ? ga4Report(data) : null
  const table = ga4ReportOf(report)
  // A blank metric falls back to the default just as a missing one does.
  const positions = table && cellPositions(table, metric?.trim() || GEO_MAP_DEFAULT_METRIC)
  if (!report || !table || !positions) return null
  const { rows, rowCount } = table
  // Checked before the folding, because sums over part of the rows would look complete.
  if (isShortGa4Read(table)) {
    return { kind: 'refusal', code: 'partial-read', reason: geoMapPartialReadReason(rows.length, rowCount ?? 0) }
  }
  const { metricName } = positions
  // Any answer other than a plain yes means that rows of one country are not summed.
  const adds = columnAdds('ga4.report', metricName) === 'yes'
  const entries = foldByCountry(rows, positions, adds)
  // The row count serves only the folding and the conflict count below, so it is taken off before
  // the entries leave as countries.
  const countries = entries.map(({ rowCount: _, ...country }) => country).sort(byRank)
  const { format, currency } = ga4MetricValueFormat(report, positions.metric, metricName)
  return {
    kind: 'series',
    metric: metricName,
    format,
    ...(currency && { currency }),
    countries,
    withoutOutline: countries.filter(({ outlineId }) => outlineId === null).length,
    conflicted: adds ? 0 : entries.filter((entry) => entry.rowCount > 1).length,
  }
}

/** The shade of each outline that has a value. */
export function geoMapShadeSteps({ countries }: GeoMapSeries): ReadonlyMap<string, number> {
  // A country without a value is left unpainted, while a value of 0 still gets a shade.
  const painted = countries.flatMap(({ outlineId, value }) =>
    outlineId === null || value === null ? [] : [{ outlineId, value }],
  )
  const steps = tableColorScaleRankSteps(painted.map(({ value }) => value))
  // Steps are looked up by value, so countries with equal values share a shade.
  return new Map(painted.map(({ outlineId, value }) => [outlineId, steps.get(value) ?? 0]))
}

type CellPositions = {
  readonly code: number
  readonly name: number | null
  readonly metric: number
  /** The column that is drawn, which can be another than the metric that was asked for. */
  readonly metricName: string
}

function cellPositions({ dimensionHeaders, metricHeaders, rows }: Ga4Table, metric: string): CellPositions | null {
  // Without headers, a row has to look like those that a map asks for.
  const isGeo = dimensionHeaders.length > 0 || rows.every(({ dims, metrics }) => dims.length > 0 && metrics.length > 0)
  const [codeDimension, nameDimension] = GEO_MAP_DIMENSIONS
  const code = ga4HeaderIndex(dimensionHeaders, codeDimension, 0)
  // The code column is required, but the name column isn't: names can be made from the codes.
  if (!isGeo || code === null) return null
  const { index, name } = ga4MetricColumn(metricHeaders, metric)
  return { code, name: ga4HeaderIndex(dimensionHeaders, nameDimension, 1), metric: index, metricName: name ?? metric }
}

type Entry = GeoMapCountry & { readonly rowCount: number }

/** Visits whose country isn't known are one entry. */
function foldByCountry(rows: readonly Ga4TableRow[], positions: CellPositions, adds: boolean): Entry[] {
  // Null is a valid key of a Map, which is how all rows without a usable code meet in one entry.
  const entries = new Map<string | null, Entry>()
  for (const { dims, metrics } of rows) {
    const code = canonicalAlpha2(dims[positions.code] ?? '')
    const value = ga4NumericString(metrics[positions.metric] ?? '')
    const known = entries.get(code)
    if (known) {
      // Once a sum is null it stays null: 10, an unreadable cell and then 5 give null and not 15,
      // since a partial sum would pass for the real figure.
      const sum = adds && known.value !== null && value !== null ? known.value + value : null
      // The name and outline stay those of the country's first row.
      entries.set(code, { ...known, value: sum, rowCount: known.rowCount + 1 })
      continue
    }
    const name = labelOf(code, positions.name === null ? '' : (dims[positions.name] ?? ''))
    // A code that the table doesn't hold keeps its value and its place in the ranking, but can't
    // be painted.
    const outlineId = code === null ? null : (ISO_ALPHA2_TO_NUMERIC.get(code) ?? null)
    entries.set(code, { code, name, value, outlineId, rowCount: 1 })
  }
  return [...entries.values()]
}

/**
 * " no " becomes "NO", and "(not set)" becomes null. Only the shape is checked, so two letters
 * that belong to no country pass as well.
 */
function canonicalAlpha2(text: string): string | null {
  const code = text.trim().toUpperCase()
  return /^[A-Z]{2}$/.test(code) ? code : null
}

function labelOf(code: string | null, name: string): string {
  if (code === null) return UNKNOWN_COUNTRY
  // The report's own name wins, then the built-in English one, then the bare code. Intl throws on
  // a malformed region code, so this relies on the code having passed canonicalAlpha2.
  return name.trim() || (countryNames.of(code) ?? code)
}

function byRank(a: GeoMapCountry, b: GeoMapCountry): number {
  // Minus infinity puts countries without a value after all the others. The two are compared and
  // not subtracted, because the difference of two such infinities is NaN; equal values fall
  // through to the name, which keeps the order stable.
  const [first, second] = [a.value ?? Number.NEGATIVE_INFINITY, b.value ?? Number.NEGATIVE_INFINITY]
  if (first !== second) return first > second ? -1 : 1
  return a.name.localeCompare(b.name, 'en')
}

function geoMapPartialReadReason(received: number, total: number): string {
  const [sent, held] = [received, total].map((count) => formatMetricValue(count, 'number'))
  return `Google Analytics sent ${sent} of the ${held} rows this map needs, so countries would be too low or missing. A shorter date range fits in one read.`
}
