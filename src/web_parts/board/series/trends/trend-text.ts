/*
 * Puts a trend into words: the headline beside a chart, the sentence shown when there is nothing
 * to draw, and the readout of a single point. Figures pass through `formatTrendValue`, so a
 * headline and a readout of the same series are written alike. Whether a sum can be shown is
 * settled in `trendTotal`, which the headline and the note both ask.
 */
import { formatDurationSeconds, formatMetricValue } from '../../contract/figure-format'
import { capitalise } from '../../data/labels/field-label'
import { type SeriesTotal, seriesTotal } from '../series-total'
import { epochDay } from '../weeks/calendar-days'
import { WEEK_IN_PROGRESS } from '../weeks/whole-weeks'
import { TREND_COMPARISON_MODE_COPY } from './trend-copy'
import type { TrendComparisonPoint, TrendGrain, TrendPoint, TrendSeries } from './trend-series'

/**
 * The order of the tests decides: a series marked as money is written as money whatever its other
 * flags say. `decimals` reaches percentages and plain numbers, not money or durations.
 */
export function formatTrendValue(
  value: number,
  series: Pick<TrendSeries, 'isMoney' | 'isPercent' | 'isDuration' | 'currency' | 'decimals'>,
): string {
  if (series.isMoney) return formatMetricValue(value, 'currency', series.currency)
  if (series.isDuration) return formatDurationSeconds(value)
  return formatMetricValue(value, series.isPercent ? 'percent' : 'number', null, series.decimals)
}

/** The total of money, and the latest value of anything else. `points` are the ones that are drawn. */
export function summarizeTrend(
  series: TrendSeries,
  points: readonly TrendPoint[],
): { readonly headline: string; readonly label: string } {
  // Null for a series that isn't money, or when `seriesTotal` gives no value. The headline then
  // falls back to the last drawn point, and to 0 without points. A total of 0 is kept, since `??`
  // passes over null alone.
  const total = trendTotal(series, points)?.value ?? null
  const isCut = points.length < series.points.length
  const totalLabel = isCut ? `Total of the last ${periodsText(points, series.grain)}` : 'Total over range'
  const label = total === null ? 'Latest' : totalLabel
  return {
    headline: formatTrendValue(total ?? points.at(-1)?.value ?? 0, series),
    label: series.unit ? `${label} · ${series.unit}` : label,
  }
}

/** Why money has no total. */
export function trendTotalNote(series: TrendSeries): string | null {
  return trendTotal(series, series.points)?.note ?? null
}

function trendTotal(series: TrendSeries, points: readonly TrendPoint[]): SeriesTotal | null {
  if (!series.isMoney) return null
  // A `reportedTotal` goes with the full series, so it is held back when fewer points are drawn.
  const { reportedTotal: _, ...ofPoints } = series
  return seriesTotal(
    points.length < series.points.length ? ofPoints : series,
    points.map(({ value }) => value),
  )
}

/** "90 days". Days that a file leaves out make it "90 dates". */
function periodsText(points: readonly TrendPoint[], grain: TrendGrain | undefined): string {
  const first = epochDay(points[0]?.label ?? '')
  const last = epochDay(points.at(-1)?.label ?? '')
  // 90 unbroken days span 89, which is 90 - 1. With one inner day left out, 89 points still span
  // 89, not 88, so the text becomes "89 dates".
  const isDaily = first !== null && last !== null && last - first === points.length - 1
  return `${points.length} ${isDaily ? 'days' : grain && grain !== 'day' ? `${grain}s` : 'dates'}`
}

/** Stands in place of a chart whose values are all 0. */
export function trendEmptyStateMessage(series: TrendSeries): string {
  const noun = series.unit?.trim() || 'activity'
  const wasZero = `was ${formatTrendValue(0, series)} throughout this range.`
  // A net of 0 can come from amounts that cancel out, so it is stated as a value and not as
  // nothing recorded.
  if (noun === 'net') return `Net ${wasZero}`
  if (series.isPercent) return `${capitalise(noun)} ${wasZero}`
  return `No ${noun} recorded in this range.`
}

/** "Mar 2: $120.00 · period before Feb 23: $100.00". */
export function trendReadout(
  label: string,
  value: number,
  prior: TrendComparisonPoint | undefined,
  series: TrendSeries,
): string {
  const own = `${label}: ${formatTrendValue(value, series)}`
  if (!prior) return own
  const copy = TREND_COMPARISON_MODE_COPY[series.comparison?.mode ?? 'previous_period']
  if (prior.value === null) return `${own} · ${copy.noMatch}`
  // A counterpart with a value but no label leaves just the name of the mode, because `filter`
  // drops the null.
  const priorName = [copy.label.toLowerCase(), prior.label].filter(Boolean).join(' ')
  return `${own} · ${priorName}: ${formatTrendValue(prior.value, series)}`
}

export function inProgressReadout(readout: string, point: Pick<TrendPoint, 'inProgress'>): string {
  return point.inProgress ? `${readout} · ${WEEK_IN_PROGRESS}` : readout
}

export function withoutComparison({ comparison: _, ...series }: TrendSeries): TrendSeries {
  return series
}
