/*
 * Works out the scale, the tick labels and the value texts of the weekly charts. One scale comes
 * from the values of all series together, so their bars and points can be compared, and it goes
 * back in for each tick label. The `format` of the data decides the unit and the decimals along
 * the way. A missing week stays `null` until a text is made of it, so it never reads as a zero.
 */
import {
  type ChartValueScale,
  type ChartValueUnit,
  chartValueScale,
  chartValueTickLabel,
} from '../../charts/plot/value-scale'
import { formatMetricValue } from '../../contract/figure-format'
import { categoryChangePercent } from '../../series/categories/category-changes'
import { MEASURE_GAP_SPOKEN } from '../../series/chart-texts'
import { wowTag } from './wow-tag'

/** What the weekly charts of the creative board draw, and the texts of their values. */
export type BoardChartData = {
  /** One for each week, the oldest first. */
  readonly labels: readonly string[]
  readonly series: readonly BoardChartSeries[]
  readonly format: BoardChartFormat
}

export type BoardChartSeries = {
  readonly name: string
  readonly values: readonly (number | null)[]
  /** Of the week before the first one. */
  readonly before: number | null
}

export type BoardChartFormat = 'count' | 'usd' | 'roas'

const UNITS: Readonly<Record<BoardChartFormat, ChartValueUnit>> = {
  count: { kind: 'count' },
  usd: { kind: 'money', currency: 'USD' },
  roas: { kind: 'count' },
}

export function boardChartScale({ series, format }: BoardChartData): ChartValueScale {
  // `value ?? []` leaves out the gaps but keeps a real zero.
  const scale = chartValueScale(series.flatMap(({ values }) => values.flatMap((value) => value ?? [])))
  // A count has no halves: of the ticks 0, 0.5 and 1 only 0 and 1 stay.
  return format === 'count' ? { ...scale, ticks: scale.ticks.filter(Number.isInteger) } : scale
}

export function boardTickLabel(tick: number, scale: ChartValueScale, format: BoardChartFormat): string {
  return chartValueTickLabel(tick, scale, UNITS[format])
}

export function chartValueText(value: number | null, format: BoardChartFormat): string {
  if (value === null) return MEASURE_GAP_SPOKEN
  if (format === 'usd') return formatMetricValue(value, 'currency', 'USD', 0)
  return formatMetricValue(value, 'number', undefined, format === 'roas' ? 2 : 0)
}

/** One bar or point: its week, its value, and the change against the week before. */
export function chartPointTitle({ labels, series, format }: BoardChartData, place: number, index: number): string {
  const { name = '', values = [], before = null } = series[place] ?? {}
  const value = values[index] ?? null
  // The first week has no neighbour in `values`, so `before` steps in. With `before` 80 and the
  // values 100 and 90, index 0 compares 100 with 80, and index 1 compares 90 with 100.
  const previous = index === 0 ? before : (values[index - 1] ?? null)
  const change = value === null ? null : wowTag(categoryChangePercent(value, previous ?? undefined))
  const parts = [labels[index] ?? '', `${name} ${chartValueText(value, format)}`]
  return [...parts, ...(change ? [change.text] : [])].join(' · ')
}
