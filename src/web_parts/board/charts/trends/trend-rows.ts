import type { TrendPoint, TrendSeries } from '../../series/trends/trend-series'
import { inProgressReadout, trendReadout } from '../../series/trends/trend-text'

/** The heights of the trend plots, in px. */
export const TREND_CHART_VIEWBOX_HEIGHT = 120
export const SPARKLINE_VIEWBOX_HEIGHT = 40

/** One period of a trend, beside its counterpart in an earlier period. */
export interface TrendRow {
  readonly index: number
  readonly label: string
  readonly value: number
  /** Nothing where the period has no counterpart. */
  readonly prior: number | null
  readonly inProgress: boolean
  readonly readout: string
}

export function trendRows(series: TrendSeries): readonly TrendRow[] {
  return series.points.map((point, index) => ({
    index,
    label: point.label,
    value: point.value,
    prior: series.comparison?.points[index]?.value ?? null,
    inProgress: point.inProgress === true,
    readout: pointReadout(series, point, index, point.label),
  }))
}

/** What the chip shows and a screen reader says for one period. */
export function pointReadout(series: TrendSeries, point: TrendPoint, index: number, label: string): string {
  return inProgressReadout(trendReadout(label, point.value, series.comparison?.points[index], series), point)
}

/** Always includes zero, so that bars and bands grow away from a fixed line. */
export function trendDomain(rows: readonly TrendRow[]): readonly [number, number] {
  const values = rows.flatMap(({ value, prior }) => (prior === null ? [value] : [value, prior]))
  return [Math.min(0, ...values), Math.max(0, ...values)]
}
