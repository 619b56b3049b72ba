/*
 * Draws one measure of a weekly report as a trend, with last year's weeks beside it when they are
 * asked for. Two entry points check the metric's name, extract the report and settle its unit,
 * then hand over to `fromWeeklyReport`, which builds the points and the comparison. A metric must
 * be named: none is chosen in its place. When a comparison can't be made, the series is still
 * returned with a sentence that says why.
 */
import {
  KLAVIYO_WEEKLY_MEASURE_UNITS,
  TRIPLE_WHALE_SUMMARY_METRIC_UNITS,
} from '../../data/measures/weekly-measure-units'
import { hasBlankBetween } from '../series-total'
import { windowBetween, withPriorYear } from './prior-year'
import { TREND_COMPARISON_MODE_COPY } from './trend-copy'
import type { TrendPoint, TrendSeries, TrendSeriesOptions } from './trend-series'
import {
  extractKlaviyoWeekly,
  extractTripleWhaleSummary,
  isKlaviyoWeeklyMeasure,
  isTripleWhaleSummaryMetric,
  KLAVIYO_WEEKLY_MEASURE_LABELS,
  TRIPLE_WHALE_SUMMARY_METRIC_LABELS,
  type WeeklyReport,
} from './weekly-report'

type Shape = { readonly isMoney: boolean; readonly isPercent: boolean; readonly unit: string }

export function fromTripleWhaleSummary(
  data: unknown,
  metric?: string | null,
  options?: TrendSeriesOptions,
): TrendSeries | null {
  if (!metric || !isTripleWhaleSummaryMetric(metric)) return null
  const report = extractTripleWhaleSummary(data)
  // Covers an unreadable payload and a report that doesn't carry the metric.
  if (!report?.measures.includes(metric)) return null
  const isMoney = TRIPLE_WHALE_SUMMARY_METRIC_UNITS[metric] === 'money'
  const unit = TRIPLE_WHALE_SUMMARY_METRIC_LABELS[metric]
  return fromWeeklyReport(report, metric, { isMoney, isPercent: false, unit }, options)
}

export function fromKlaviyoWeekly(
  data: unknown,
  metric?: string | null,
  options?: TrendSeriesOptions,
): TrendSeries | null {
  if (!metric || !isKlaviyoWeeklyMeasure(metric)) return null
  const report = extractKlaviyoWeekly(data)
  const unit = KLAVIYO_WEEKLY_MEASURE_UNITS[metric]
  const shape = { isMoney: unit === 'money', isPercent: unit === 'rate', unit: KLAVIYO_WEEKLY_MEASURE_LABELS[metric] }
  const series = report && fromWeeklyReport(report, metric, shape, options)
  // The report's notes go after those that the series may already have, so neither list is lost.
  return series && report.notes ? { ...series, notes: [...(series.notes ?? []), ...report.notes] } : series
}

/** Each week stands beside the one that the server paired it with. */
function fromWeeklyReport(
  report: WeeklyReport,
  metric: string,
  { isMoney, isPercent, unit }: Shape,
  { compare: mode }: TrendSeriesOptions = {},
): TrendSeries | null {
  // Weeks without a figure are left out, not drawn as 0.
  const points = report.rows.flatMap(({ period, values }): TrendPoint[] => {
    const value = values[metric] ?? null
    return value === null ? [] : [{ label: period, value }]
  })
  if (points.length === 0) return null
  const { currency, compare } = report
  // An amount without a currency is drawn as a plain number. Blanks are looked for in the rows,
  // because the points no longer show them: 10, null, 30 has become 10, 30.
  const series: TrendSeries = {
    points,
    isMoney: isMoney && currency !== null,
    currency,
    unit,
    grain: 'week',
    ...(isPercent && { isPercent: true }),
    ...(hasBlankBetween(report.rows.map(({ values }) => values[metric])) && { hasBlanks: true }),
  }
  if (!mode) return series
  const copy = TREND_COMPARISON_MODE_COPY[mode]
  // Weekly payloads are compared with last year alone, so another mode counts as not read, just
  // like a missing `compare`.
  if (mode !== 'prior_year' || !compare) return { ...series, comparisonUnavailable: copy.notRead }
  if (!compare.ok) return { ...series, comparisonUnavailable: copy.unreadable }
  // Built from the points and not from the rows, so that both lists match by index even where a
  // blank week was dropped. A week that isn't in the map holds its place with null.
  const counterparts = points.map(({ label }) => {
    const found = compare.byPeriod.get(label)
    return found ? { label: found.priorPeriod, missing: found.missing, value: found.values[metric] ?? null } : null
  })
  return withPriorYear(series, counterparts, {
    current: windowBetween(report.since, report.until),
    prior: windowBetween(compare.since, compare.until),
  })
}
