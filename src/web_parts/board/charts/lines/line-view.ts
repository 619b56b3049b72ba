import type { MeasureAxisSeries, MeasureSeries } from '../../series/categories/category-series'
import { CHART_READOUT_SEPARATOR, MEASURE_GAP, MEASURE_GAP_SPOKEN } from '../../series/chart-texts'
import { isLineTotalSeries, measuresNeedOwnScales } from '../../series/lines/line-series'
import { WEEK_IN_PROGRESS } from '../../series/weeks/whole-weeks'
import { estimateChartTextWidth } from '../plot/chart-text'
import type { ChartHover } from '../plot/chip-position'
import { type MeasureScale, measureScale } from '../plot/measure-scale'
import { chartValueScalesSharingRungs, chartValueTickLabelCompact } from '../plot/value-scale'
import { trendLineHoverAnchor, trendLineLabelReach } from '../trends/trend-line-format'
import { lineDateLabels, storeSplitAxisLabels } from './line-date-labels'
import { readoutFor, stackedReadoutFor } from './line-readouts'

/**
 * What a line chart draws, in one of three ways:
 * - plain: up to three measures of one kind. Each date has a slot, with its points in the middle.
 * - two-scales: two lines that share no axis, one read on the left and one on the right.
 * - stores: a line for each store or client, often with a dashed total.
 * The last two run from edge to edge, and follow the pointer.
 */
export type LineMode = 'plain' | 'two-scales' | 'stores'

/** More lines than this are drawn as those of stores. */
const MAX_PLAIN_LINE_MEASURES = 3
/** Keeps half of the last date's label inside the card, in px. */
const STORE_PLOT_RIGHT_INSET = 20

export interface LineRow {
  /** The date as the data names it. */
  readonly label: string
  readonly axisLabel: string
  /** What the chip says. */
  readonly readout: string
  readonly inProgress: boolean
}

export interface LineView {
  readonly mode: LineMode
  readonly rows: readonly LineRow[]
  /** What a screen reader says of each date. */
  readonly readings: readonly string[]
  readonly series: readonly MeasureSeries[]
  /** One for the left, and one for the right where a second one is needed. */
  readonly scales: readonly [left: MeasureScale, right?: MeasureScale]
  /** From the edges of the chart to the plot, in px. */
  readonly plotLeft: number
  readonly plotRight: number
  /** Dates at which no line has a value. */
  readonly blankDates: number
}

interface LineViewOptions {
  readonly inProgressWeek: string | null
  /** The payload has a line for each store or client. */
  readonly isSplit: boolean
}

export function lineView(
  { labels, spans, series }: MeasureAxisSeries,
  { inProgressWeek, isSplit }: LineViewOptions,
): LineView {
  const mode = lineMode(series, isSplit)
  const dates = lineDateLabels(labels)
  const ownAxisLabels = mode === 'two-scales' ? dates.axis : labels
  const axisLabels = isSplit || mode === 'stores' ? storeSplitAxisLabels(labels) : ownAxisLabels
  const names = spans ?? (mode === 'two-scales' ? dates.readings : labels)
  const suffixAt = (index: number) => (labels[index] === inProgressWeek ? ` · ${WEEK_IN_PROGRESS}` : '')
  return {
    mode,
    rows: labels.map((label, index) => {
      const name = names[index] ?? label
      const suffix = suffixAt(index)
      return {
        label,
        axisLabel: axisLabels[index] ?? label,
        readout:
          mode === 'stores'
            ? stackedReadoutFor(name + suffix, series, index, MEASURE_GAP)
            : readoutFor(name, series, index, MEASURE_GAP) + suffix,
        inProgress: suffix !== '',
      }
    }),
    readings: names.map((name, index) => readoutFor(name, series, index, MEASURE_GAP_SPOKEN) + suffixAt(index)),
    series,
    ...placedScales(mode, series, axisLabels),
    blankDates: labels.filter((_, index) => series.every(({ slices }) => (slices[index]?.value ?? null) === null))
      .length,
  }
}

function lineMode(series: readonly MeasureSeries[], isSplit: boolean): LineMode {
  // Also two stores: on one scale, the dollars would lie flat under the yen.
  if (series.length === 2 && measuresNeedOwnScales(series)) return 'two-scales'
  if (isSplit || series.length > MAX_PLAIN_LINE_MEASURES || series.some(isLineTotalSeries)) return 'stores'
  return 'plain'
}

type PlacedScales = Pick<LineView, 'scales' | 'plotLeft' | 'plotRight'>

function placedScales(mode: LineMode, series: readonly MeasureSeries[], axisLabels: readonly string[]): PlacedScales {
  const [first, second] = series
  const last = axisLabels.at(-1) ?? ''
  if (mode === 'two-scales' && first && second) {
    const [leftScale, rightScale] = chartValueScalesSharingRungs(valuesOf([first]), valuesOf([second]))
    const left = measureScale(first, [], leftScale)
    const right = measureScale(second, [], rightScale)
    // The first and the last date can reach further than the axes.
    return {
      scales: [left, right],
      plotLeft: Math.max(left.width, trendLineLabelReach(axisLabels[0] ?? '')),
      plotRight: Math.max(right.width, trendLineLabelReach(last)),
    }
  }
  const values = valuesOf(series)
  if (mode !== 'stores') {
    const scale = measureScale(first, values)
    return { scales: [scale], plotLeft: scale.width, plotRight: 0 }
  }
  const scale = measureScale(first, values, undefined, chartValueTickLabelCompact)
  const plotRight = Math.max(STORE_PLOT_RIGHT_INSET, Math.ceil(estimateChartTextWidth(last) / 2) + 1)
  return { scales: [scale], plotLeft: scale.width, plotRight }
}

function valuesOf(series: readonly MeasureSeries[]): number[] {
  return series.flatMap(({ slices }) => slices.flatMap(({ value }) => value ?? []))
}

/** The dates that the pointer or the focus is on. */
export interface LineHoverPosition {
  readonly start: number
  readonly labels: readonly string[]
  /** Of all dates, when the position was taken. */
  readonly count: number
}

export function sameLineHoverAt(one: LineHoverPosition | null, other: LineHoverPosition): boolean {
  return (
    one?.start === other.start &&
    one.count === other.count &&
    one.labels.length === other.labels.length &&
    one.labels.every((label, index) => label === other.labels[index])
  )
}

/** Nothing when the dates have changed since the position was taken. */
export function lineHoverAnchor(view: LineView, position: LineHoverPosition): ChartHover | null {
  const { mode, rows, plotLeft, plotRight } = view
  const { start, labels, count } = position
  const covered = rows.slice(start, start + labels.length)
  const isStale = rows.length !== count || covered.length !== labels.length
  if (labels.length === 0 || isStale || covered.some(({ label }, index) => label !== labels[index])) return null
  const separator = mode === 'stores' ? CHART_READOUT_SEPARATOR.repeat(2) : CHART_READOUT_SEPARATOR
  const readout = covered.map((row) => row.readout).join(separator)
  if (mode === 'plain') {
    return {
      readout,
      x: 0,
      y: 0,
      xFraction: (start + labels.length / 2) / count,
      xInset: plotLeft,
      xEndInset: plotRight,
    }
  }
  const anchor = trendLineHoverAnchor({ readout }, start + (labels.length - 1) / 2, count, plotLeft, plotRight)
  return mode === 'stores' ? { ...anchor, placement: 'beside' } : anchor
}
