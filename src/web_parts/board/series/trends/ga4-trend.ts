/*
 * Reads a Google Analytics report as a trend, one point for each period, and can lay an earlier
 * period beside it. The rows are added up by period code, sorted and labelled, and the result gets
 * the format and total facts of its metric. When a comparison is asked for, the prior report goes
 * through the same reader, and both are lined up day for day. If that fails, the series keeps its
 * own points and carries a reason instead of the comparison.
 */
import type { Ga4MetricKind } from '../../data/ga4/ga4-metric-presentations'
import { ga4MetricUnit } from '../../data/ga4/ga4-metric-unit'
import { extractGa4Report, ga4NumericString, ga4Report } from '../../data/ga4/ga4-report'
import { columnAdds, isShortGa4Split } from '../../data/measures/column-facts'
import { ga4MetricColumn } from '../categories/ga4-categories'
import { ga4MetricPresentation, ga4ValueFormat } from '../categories/ga4-metric'
import { ratioToPercent } from '../categories/ratio-to-percent'
import { readA2uiPeriodNotice } from '../comparison/period-pair'
import { totalFacts } from '../series-total'
import { ga4MissingDayIsZero } from './ga4-missing-days'
import { compareGa4PeriodCodes, formatGa4PeriodLabel } from './ga4-periods'
import { GA4_SUBSTITUTED_TREND_TAIL, TREND_COMPARISON_COPY, TREND_COMPARISON_MODE_COPY } from './trend-copy'
import { type DayPoint, fillDayGrid, readTrendPriorPeriod } from './trend-prior-period'
import type { TrendComparisonMode, TrendSeries, TrendSeriesOptions } from './trend-series'

/** What was read of a report. `metricName` is the column that the values stand in. */
export type Ga4Points = {
  readonly points: readonly DayPoint[]
  readonly dimension: string | null
  readonly metricName: string | null
}

/** Countries and pages have no latest value. */
const PERIOD_DIMENSION = /date|year|month|week|day|hour|minute/i

export function fromGa4Report(
  data: unknown,
  metric?: string | null,
  { compare }: TrendSeriesOptions = {},
): TrendSeries | null {
  // A blank metric counts as none asked for.
  const asked = metric?.trim() || null
  const read = ga4ReportPoints(data, asked)
  if (!read) return null
  const column = read.metricName ?? ''
  const { format, currency, decimals } = ga4ValueFormat(data, column)
  const series: TrendSeries = {
    points: read.points,
    isMoney: format === 'currency',
    currency,
    unit: asked && ga4MetricUnit(read.metricName ?? asked),
    ...(format === 'percent' && { isPercent: true }),
    ...(format === 'duration' && { isDuration: true }),
    ...totalFacts({ source: 'ga4.report', data }, column),
    decimals,
  }
  // The notice has to come second: it removes the comparison, or adds to the reason, that the step
  // before has set.
  return compare ? withGa4PeriodNotice(withGa4PriorPeriod(series, read, data, compare, asked), data) : series
}

function ga4ReportPoints(data: unknown, metric: string | null): Ga4Points | null {
  const report = extractGa4Report(data)
  if (!report) return null
  const { index, name } = ga4MetricColumn(report.metricHeaders, metric)
  // An empty header counts as no dimension too, and a report without one is still read as a trend.
  const dimension = report.dimensionHeaders[0] || null
  const isOverTime = dimension === null || PERIOD_DIMENSION.test(dimension)
  if (!isOverTime || isShortGa4Split(report)) return null
  const values = new Map<string, number>()
  for (const { dims, metrics } of report.rows) {
    const code = dims[0]
    const value = ga4NumericString(metrics[index] ?? '')
    // A row without a code or a readable number is skipped, not counted as 0.
    if (!code || value === null) continue
    // A report that is split a second way has each period several times. Only some metrics are the sum of such parts.
    if (values.has(code) && columnAdds('ga4.report', name ?? '') !== 'yes') return null
    // A repeated code gets this far only for a metric that adds up: two rows of 3 and 4 for one
    // day give 7.
    values.set(code, (values.get(code) ?? 0) + value)
  }
  // The sort below uses the codes, not the labels, because as text "2026 wk 10" would stand before
  // "2026 wk 9".
  if (values.size === 0) return null
  const points = Array.from(values)
    .toSorted(([a], [b]) => compareGa4PeriodCodes(a, b))
    .map(([code, value]) => ({
      label: formatGa4PeriodLabel(code, dimension),
      value: kindOf(name) === 'percent' ? ratioToPercent(value) : value,
    }))
  return { points, dimension, metricName: name }
}

/** A report with headers and no rows: the period was read, and nothing happened in it. */
function ga4EmptyReport(data: unknown, fallback: Omit<Ga4Points, 'points'>): Ga4Points | null {
  const report = ga4Report(data)
  // Missing rows count as none. Rows that are there but aren't a list count as some, so such a
  // report isn't taken for an empty one.
  const hasRows = Array.isArray(report?.rows) ? report.rows.length > 0 : report?.rows !== undefined
  if (!report || hasRows) return null
  const table = extractGa4Report({ ...report, rows: [] })
  return {
    points: [],
    dimension: table?.dimensionHeaders[0] || fallback.dimension,
    metricName: table?.metricHeaders[0] || fallback.metricName,
  }
}

/** Lays the period before beside a daily series, day for day. */
function withGa4PriorPeriod(
  series: TrendSeries,
  current: Ga4Points,
  data: unknown,
  mode: TrendComparisonMode,
  metric: string | null,
): TrendSeries {
  const alone = (comparisonUnavailable: string) => ({ ...series, comparisonUnavailable })
  // Points are paired by position, which fits days only when both sides are daily.
  if (current.dimension !== 'date') return alone(TREND_COMPARISON_COPY.dailyOnly)
  const record = readTrendPriorPeriod(data)
  // A prior period that was read for another mode than the one asked for is no use here, the same
  // as none.
  if (record?.mode !== mode) return alone(TREND_COMPARISON_COPY.notRead)
  // The empty reading is the second choice. It gives a prior period without points, which the day
  // grid below can still fill with zeros.
  const prior = ga4ReportPoints(record.report, metric) ?? ga4EmptyReport(record.report, current)
  const { currentWindow, priorWindow, rowLimit } = record
  if (!prior || !priorWindow) return alone(TREND_COMPARISON_COPY.unreadable)

  let [points, beside] = [current.points, prior.points]
  const name = current.metricName ?? metric
  const fillsDays = prior.dimension === 'date' && (name === null || ga4MissingDayIsZero(name))
  if (fillsDays && currentWindow && rowLimit > 0) {
    const currentDays = fillDayGrid(points, currentWindow, rowLimit)
    const priorDays = fillDayGrid(beside, priorWindow, rowLimit)
    // Both lists are replaced or neither is. One filled list beside one with gaps would pair the
    // wrong days.
    if (currentDays && priorDays) [points, beside] = [currentDays, priorDays]
  }
  // 28 points beside 31 have no partner for each day, so nothing is compared. Two empty lists are
  // refused too.
  if (points.length !== beside.length || points.length === 0) return alone(TREND_COMPARISON_COPY.incomplete)
  const { label } = TREND_COMPARISON_MODE_COPY[mode]
  return { ...series, points, comparison: { mode, label, window: priorWindow, points: beside } }
}

/** The server says when it read other days than those that were asked for. Nothing earlier belongs beside them. */
function withGa4PeriodNotice(series: TrendSeries, data: unknown): TrendSeries {
  const notice = readA2uiPeriodNotice(data)
  if (notice?.kind === 'substituted') {
    // Takes the key out altogether, so that the result can't hold both a comparison and a reason
    // for having none.
    const { comparison: _, ...alone } = series
    return { ...alone, comparisonUnavailable: `${notice.text} ${GA4_SUBSTITUTED_TREND_TAIL}` }
  }
  // Any other notice only extends a reason that is already there. A series with a comparison comes
  // back unchanged.
  if (!notice || !series.comparisonUnavailable) return series
  return { ...series, comparisonUnavailable: `${series.comparisonUnavailable} ${notice.text}` }
}

function kindOf(metric: string | null): Ga4MetricKind | null {
  return metric === null ? null : ga4MetricPresentation(metric).kind
}
