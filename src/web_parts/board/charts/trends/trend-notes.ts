import { monthShortLabel } from '../../contract/board-days'
import type { TrendCompareRequest } from '../../series/trends/trend-compare-request'
import { TREND_COMPARISON_COPY, TREND_COMPARISON_MODE_COPY } from '../../series/trends/trend-copy'
import type { TrendSeries } from '../../series/trends/trend-series'
import { trendTotalNote } from '../../series/trends/trend-text'
import { datedSpanLabel, isCalendarDate } from '../../series/weeks/calendar-days'
import { weekEndOf } from '../../series/weeks/iso-weeks'
import type { TrendPlot } from './use-trend-plot'

/** Stands in place of a comparison that was asked for and isn't drawn. */
export function trendComparisonNote(
  compare: TrendCompareRequest | null | undefined,
  series: TrendSeries,
): string | null {
  if (!compare?.mode || series.comparison) return null
  if (compare.off) return TREND_COMPARISON_COPY.compareOff
  return series.comparisonUnavailable ?? TREND_COMPARISON_MODE_COPY[compare.mode].notRead
}

/** The footnotes of a trend card: which days it draws, which ones it compares them with, and what its source says. */
export function trendFootnotes(series: TrendSeries, plot: TrendPlot): readonly string[] {
  const { comparison, capped } = plot
  const compared =
    comparison && !capped && `${comparison.label}: ${spanLabel(comparison.window.startDate, comparison.window.endDate)}`
  const lines = [trendPeriodLine(series, plot), compared, trendTotalNote(series), ...(series.notes ?? [])]
  return lines.filter((line) => typeof line === 'string')
}

/** "Mar 2–31, 2026", and "Mar 2–31, 2026 (last 30)" when older points are left out. */
export function trendPeriodLine(series: TrendSeries, { shown, capped }: TrendPlot): string | null {
  const first = shown[0]?.label
  const last = shown.at(-1)?.label
  if (first === undefined || last === undefined) return null
  const isWeekly = series.grain === 'week' && isCalendarDate(last)
  const span = spanLabel(first, isWeekly ? weekEndOf(last) : last)
  return capped ? `${span} (last ${shown.length})` : span
}

function spanLabel(first: string, last: string): string {
  if (isCalendarDate(first) && isCalendarDate(last)) return datedSpanLabel(first, last)
  return first === last ? monthShortLabel(first) : `${monthShortLabel(first)}–${monthShortLabel(last)}`
}
