/*
 * Cuts a series to its newest points and its comparison along with it, so that a card draws only
 * what fits. The hook picks the cap from the card's width and memoises the result; the cut itself
 * is a pure function that can run without React.
 */
import { useMemo } from 'react'
import { useChatCardWide } from '../../contract/card-surroundings'
import { TREND_CHART_MAX_POINTS, TREND_CHART_MAX_POINTS_WIDE } from '../../contract/trend-point-caps'
import type { TrendComparison, TrendComparisonPoint, TrendPoint, TrendSeries } from '../../series/trends/trend-series'

/** What fits into a card of a trend: its newest points. */
export interface TrendPlot {
  readonly shown: readonly TrendPoint[]
  readonly priorShown: readonly TrendComparisonPoint[] | null
  readonly comparison: TrendComparison | null
  /** The series, cut to these points. */
  readonly plotted: TrendSeries
  readonly capped: boolean
  readonly allZero: boolean
}

export function useTrendPlot(series: TrendSeries): TrendPlot {
  const cap = useChatCardWide() ? TREND_CHART_MAX_POINTS_WIDE : TREND_CHART_MAX_POINTS
  return useMemo(() => trendPlot(series, cap), [series, cap])
}

export function trendPlot(series: TrendSeries, cap: number): TrendPlot {
  // Takes the uncut comparison out of the rest, so it can't slip into the plotted series by the
  // spread below.
  const { comparison: whole, ...rest } = series
  // The cap has to be above zero: slicing from -0 would return all points.
  const shown = series.points.slice(-cap)
  const capped = shown.length < series.points.length
  // Both lists are cut from their ends, so counterparts keep the same index only if the lists are
  // equally long.
  const priorShown = whole?.points.slice(-cap) ?? null
  const comparison = whole && priorShown ? cutComparison(whole, priorShown, capped) : null
  // A null prior counts as zero for allZero, and so does an empty list of points.
  return {
    shown,
    priorShown,
    comparison,
    plotted: { ...rest, points: shown, ...(comparison && { comparison }) },
    capped,
    allZero: shown.every(({ value }) => value === 0) && (priorShown ?? []).every(({ value }) => !value),
  }
}

function cutComparison(
  { currentWindow, ...comparison }: TrendComparison,
  points: readonly TrendComparisonPoint[],
  capped: boolean,
): TrendComparison {
  // It names the days of all points.
  return { ...comparison, points, ...(currentWindow && !capped && { currentWindow }) }
}
