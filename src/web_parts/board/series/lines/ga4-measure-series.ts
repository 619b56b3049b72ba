/*
 * Reads several metrics of one Google Analytics report as lines that share a calendar axis. The
 * axis and each metric are first resolved to columns, and a name that can't be resolved ends in a
 * refusal. Rows then become labelled points, missing days are filled with zeros where that is true
 * of every line, and the shared aligner builds the final series. Null means that the data is no
 * such report, while a refusal tells the reader what to change.
 */
import {
  type Ga4Table,
  ga4MetricValueFormat,
  ga4NumericString,
  ga4Report,
  ga4ReportOf,
} from '../../data/ga4/ga4-report'
import { fieldLabel } from '../../data/labels/field-label'
import { isShortGa4Read } from '../../data/measures/column-facts'
import {
  alignMeasuresOnSharedAxis,
  MEASURE_KIND_NOUN,
  MULTI_MEASURE_REFUSAL,
  type ResolvedMeasure,
  type SharedAxisOptions,
} from '../categories/align-measures'
import type { CategoryFormat, MeasureAxisSeries, SeriesRefusal } from '../categories/category-series'
import { ga4MetricDecimals } from '../categories/ga4-metric'
import { ratioToPercent } from '../categories/ratio-to-percent'
import { ga4MissingDayIsZero } from '../trends/ga4-missing-days'
import { ga4DayLabel } from '../trends/ga4-periods'
import { type DayPoint, fillDayGrid } from '../trends/trend-prior-period'
import { epochDay } from '../weeks/calendar-days'
import { isoWeekMonday } from '../weeks/iso-weeks'

const CALENDAR_DIMENSIONS = ['date', 'yearMonth', 'isoYearIsoWeek', 'yearWeek']

type Ga4Measure = {
  readonly name: string
  readonly label: string
  readonly index: number
  readonly format: CategoryFormat
  readonly currency: string | null
}

/** Several metrics of a Google Analytics report as lines over one calendar. */
export function ga4ReportMeasureSeries(
  source: string,
  data: unknown,
  measures: readonly string[],
  groupBy: string | null | undefined,
  max: number,
  options?: SharedAxisOptions,
): MeasureAxisSeries | SeriesRefusal | null {
  const report = source === 'ga4.report' ? ga4Report(data) : null
  const table = ga4ReportOf(report)
  if (!report || !table) return null
  const names = measures.map((name) => name.trim()).filter(Boolean)
  if (names.length === 0) return MULTI_MEASURE_REFUSAL.noneNamed

  // A blank `groupBy` counts as none. The first column of the report then serves as the axis, or
  // "date" where the report names no columns.
  const dimension = groupBy?.trim() || table.dimensionHeaders[0] || 'date'
  if (!isCalendarDimension(dimension))
    return MULTI_MEASURE_REFUSAL.unknownAxis(groupBy ?? dimension, CALENDAR_DIMENSIONS)
  const axis = ga4HeaderIndex(table.dimensionHeaders, dimension, 0)
  if (axis === null) {
    // Offers only the calendar columns that this report really has.
    return MULTI_MEASURE_REFUSAL.unknownAxis(dimension, table.dimensionHeaders.filter(isCalendarDimension))
  }

  const found: Ga4Measure[] = []
  // `place` matters only for a report without headers: the second measure named is then read from
  // the second column.
  for (const [place, name] of names.entries()) {
    const index = ga4HeaderIndex(table.metricHeaders, name, place)
    if (index === null) return MULTI_MEASURE_REFUSAL.unknownMeasure(name)
    const { format, currency } = ga4MetricValueFormat(report, index, name)
    found.push({ name, label: fieldLabel(name), index, format: format === 'amount' ? 'number' : format, currency })
  }
  const refused = durationRefusal(found)
  if (refused) return refused

  // Labels come from every row with a readable period, even one whose figures can't be read. Such
  // a day stays on the axis without a point.
  const labels = table.rows.flatMap(({ dims }) => calendarLabel(dimension, dims[axis]) ?? [])
  const read = found.map((measure) => slicesOf(table, measure, dimension, axis))
  // The days that a short read didn't reach aren't 0.
  const fillsDays = dimension === 'date' && !isShortGa4Read(table) && found.every(countsMissingDays)
  const filled = fillsDays ? everyDay(labels, read) : null
  const lines = found.map(({ name, label, format, currency }, place): ResolvedMeasure => {
    const slices = (filled ?? read)[place] ?? []
    const series = { slices, format, currency, unit: null, decimals: ga4MetricDecimals(name) }
    return { name: label, field: `ga4.report.${name}`, series, ratioScaled: format === 'percent' }
  })
  // The filled grids cover the same days, so the labels of the first serve for all.
  const axisLabels = filled?.[0]?.map(({ label }) => label) ?? labels
  return alignMeasuresOnSharedAxis(lines, axisLabels, (label) => label, max, options)
}

/** A length of time has no axis among several lines. */
function durationRefusal(measures: readonly Pick<Ga4Measure, 'label' | 'format'>[]): SeriesRefusal | null {
  const duration = measures.find(({ format }) => format === 'duration')
  if (!duration) return null
  const refusal = (reason: string): SeriesRefusal => ({ kind: 'refusal', code: 'shared-axis', reason })
  // Names the first measure of another kind in the reason. When the loop finds none, all measures
  // are lengths of time and the reason below applies.
  for (const { label, format } of measures) {
    if (format === 'duration') continue
    return refusal(
      `"${label}" is ${MEASURE_KIND_NOUN[format]} and "${duration.label}" is a length of time, so they cannot share one axis. A separate chart for each shows both accurately.`,
    )
  }
  return refusal(
    `"${duration.label}" is a length of time, which a chart of several lines cannot show on its axis yet. A trend chart of it shows it accurately.`,
  )
}

/** The period as a date: a week is the day of its Monday. */
function calendarLabel(dimension: string, code: unknown): string | null {
  if (typeof code !== 'string') return null
  if (dimension === 'date') return ga4DayLabel(code)
  // Splits "202603" into year and part. A code of another shape leaves both undefined and gives
  // null.
  const [, year, part] = /^(\d{4})(\d\d)$/.exec(code) ?? []
  if (!year || !part) return null
  if (dimension !== 'yearMonth') return isoWeekMonday(Number(year), Number(part))
  // The month is checked by hand, as the pattern would let "202613" through.
  return Number(part) >= 1 && Number(part) <= 12 ? `${year}-${part}` : null
}

/** The column that bears the name. A report without headers is read by position. */
export function ga4HeaderIndex(headers: readonly string[], name: string, position: number): number | null {
  if (headers.length === 0) return position
  const index = headers.indexOf(name)
  return index < 0 ? null : index
}

function isCalendarDimension(dimension: string): boolean {
  return CALENDAR_DIMENSIONS.includes(dimension)
}

function countsMissingDays({ name, format }: Ga4Measure): boolean {
  return format !== 'percent' && ga4MissingDayIsZero(name)
}

function slicesOf(table: Ga4Table, { index, format }: Ga4Measure, dimension: string, axis: number): DayPoint[] {
  return table.rows.flatMap(({ dims, metrics }) => {
    const label = calendarLabel(dimension, dims[axis])
    const value = ga4NumericString(metrics[index] ?? '')
    // A row without a readable period or figure gives no point, rather than a 0.
    if (label === null || value === null) return []
    return [{ label, value: format === 'percent' ? ratioToPercent(value) : value }]
  })
}

/** Fills in the days that the report leaves out. One that stands there twice belongs to a report of several parts. */
function everyDay(labels: readonly string[], read: readonly DayPoint[][]): DayPoint[][] | null {
  // Dates written as year, month and day sort as text in the order of time.
  const days = [...new Set(labels)].sort()
  const [startDate, endDate] = [days[0], days.at(-1)]
  // Without days there is no span, and with a repeated day the grid would hide the duplicate. The
  // caller then goes on with the unfilled points, where the aligner can refuse it.
  if (!startDate || !endDate || days.length < labels.length) return null
  // Counts both ends: from 2026-03-01 to 2026-03-03 is a difference of 2 and a span of 3 days.
  const daySpan = (epochDay(endDate) ?? 0) - (epochDay(startDate) ?? 0) + 1
  const grids = read.flatMap((points) => [fillDayGrid(points, { startDate, endDate }, daySpan) ?? []])
  // A grid that couldn't be filled stands here as an empty list. One is enough to give up, so
  // filled and unfilled lines never mix.
  return grids.every((grid) => grid.length > 0) ? grids : null
}
