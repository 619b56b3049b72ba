/*
 * Adds tick labels and their width to a value scale, so that an axis can be laid out before it is
 * drawn. The measure's format picks the unit in which each tick is written.
 */
import type { ValueFormat } from '../../series/categories/category-series'
import { valueAxisWidth } from './chart-text'
import { type ChartValueScale, type ChartValueUnit, chartValueScale, chartValueTickLabel } from './value-scale'

/** A value scale with its labels, and the room that they take. */
export interface MeasureScale extends ChartValueScale {
  readonly tickLabels: readonly string[]
  readonly width: number
}

/**
 * The values serve only the default scale. A caller that passes its own scale gets labels for that
 * one.
 */
export function measureScale(
  measure: ValueFormat | undefined,
  values: readonly number[],
  scale: ChartValueScale = chartValueScale(values),
  tickLabel: typeof chartValueTickLabel = chartValueTickLabel,
): MeasureScale {
  const unit = scaleUnit(measure)
  const tickLabels = scale.ticks.map((tick) => tickLabel(tick, scale, unit))
  return { ...scale, tickLabels, width: valueAxisWidth(tickLabels) }
}

function scaleUnit(measure: ValueFormat | undefined): ChartValueUnit {
  if (measure?.format === 'currency') return { kind: 'money', currency: measure.currency }
  // A missing measure counts, too.
  return { kind: measure?.format === 'percent' || measure?.format === 'duration' ? measure.format : 'count' }
}
