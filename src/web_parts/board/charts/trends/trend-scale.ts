import type { TrendSeries } from '../../series/trends/trend-series'
import { type ChartValueScale, chartValueScale, chartValueTickLabel } from '../plot/value-scale'

export interface TrendScale extends ChartValueScale {
  /** One for each tick. */
  readonly tickLabels: readonly string[]
}

/** A scale over this period and the earlier one, in the series' own unit. */
export function trendScale(series: TrendSeries, values: readonly (number | null)[]): TrendScale {
  const scale = trendValueScale(values.filter((value) => value !== null))
  return { ...scale, tickLabels: scale.ticks.map((tick) => trendValueTickLabel(tick, scale, series)) }
}

function trendValueScale(values: readonly number[]): ChartValueScale {
  const scale = chartValueScale(values)
  if (scale.step >= 1 || !values.every(Number.isInteger)) return scale
  // There is no half an order.
  return { ...scale, ticks: scale.ticks.filter(Number.isInteger), step: 1 }
}

function trendValueTickLabel(tick: number, scale: ChartValueScale, series: TrendSeries): string {
  const { isMoney, isPercent, isDuration, currency } = series
  const kind = isMoney ? 'money' : isPercent ? 'percent' : isDuration ? 'duration' : 'count'
  return chartValueTickLabel(tick, scale, { kind, currency })
}
