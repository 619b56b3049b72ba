import type { TrendSeries } from '../../series/trends/trend-series'
import { shortUtcMonthDay } from '../../series/weeks/calendar-days'
import { CHART_AXIS_FONT_SIZE, CHART_AXIS_GLYPH_ASPECT, VALUE_AXIS_PAD } from '../plot/chart-constants'
import { chartAxisSlotWidth, estimateChartTextWidth, truncateAxisLabel } from '../plot/chart-text'
import type { ChartHover } from '../plot/chip-position'
import { isLone } from './lone-points'
import { pointReadout } from './trend-rows'
import { type TrendScale, trendScale } from './trend-scale'
import { TREND_YEAR_PLOT_RIGHT_MARGIN, trendYearAxisTickIndices } from './trend-year-lines'

/** A line over days: its rows, the labels under it, and which day the pointer is on. Sizes are in px. */

const TREND_LINE_AXIS_LABELS_MAX = 7
const TREND_LINE_DAY_TICK_SIZE = 6
const TREND_LINE_DAY_TICK_MARGIN = 2
const TREND_LINE_DAY_DESCENDER = Math.ceil(CHART_AXIS_FONT_SIZE * 0.3)
/** The least space between two labels: one character. */
const TREND_LINE_DAY_LABEL_GAP = Math.ceil(CHART_AXIS_FONT_SIZE * CHART_AXIS_GLYPH_ASPECT)
/** From the plot to its labels. */
export const TREND_LINE_DAY_OFFSET = TREND_LINE_DAY_TICK_SIZE + TREND_LINE_DAY_TICK_MARGIN
export const TREND_LINE_AXIS_HEIGHT =
  TREND_LINE_DAY_OFFSET + CHART_AXIS_FONT_SIZE + TREND_LINE_DAY_DESCENDER + VALUE_AXIS_PAD

export interface TrendLineRow {
  readonly label: string
  readonly axisLabel: string
  readonly value: number
  readonly prior: number | null
  readonly readout: string
}

export interface TrendLineView extends TrendScale {
  readonly rows: readonly TrendLineRow[]
  readonly hasPrior: boolean
  readonly axisTickIndices: readonly number[]
  /** The rows that no line touches. */
  readonly isolated: { readonly value: ReadonlySet<number>; readonly prior: ReadonlySet<number> }
}

export function trendLineView(series: TrendSeries): TrendLineView {
  const rows = series.points.map((point, index) => {
    const axisLabel = shortUtcMonthDay(point.label)
    return {
      label: point.label,
      axisLabel,
      value: point.value,
      prior: series.comparison?.points[index]?.value ?? null,
      readout: pointReadout(series, point, index, axisLabel),
    }
  })
  const values = rows.map(({ value }) => value)
  const priors = rows.map(({ prior }) => prior)
  return {
    rows,
    hasPrior: series.comparison !== undefined,
    ...trendScale(series, [...values, ...priors]),
    axisTickIndices: trendYearAxisTickIndices(rows.length, TREND_LINE_AXIS_LABELS_MAX),
    isolated: { value: trendLineIsolatedIndices(values), prior: trendLineIsolatedIndices(priors) },
  }
}

export function trendLineIsolatedIndices(values: readonly (number | null)[]): ReadonlySet<number> {
  return new Set(values.flatMap((_, index) => (isLone(values, index) ? [index] : [])))
}

/** How far a label reaches past the point that it is centred on. */
export function trendLineLabelReach(label: string): number {
  return Math.ceil(estimateChartTextWidth(label) / 2) + VALUE_AXIS_PAD
}

/** The margins that keep the first and the last label inside the card. */
export function trendLineEdges(
  view: Pick<TrendLineView, 'axisTickIndices'> & { readonly rows: readonly Pick<TrendLineRow, 'axisLabel'>[] },
  axisWidth: number,
): { readonly left: number; readonly right: number } {
  const reachAt = (index: number) => trendLineLabelReach(view.rows[index]?.axisLabel ?? '')
  return {
    left: Math.max(0, reachAt(view.axisTickIndices[0] ?? 0) - axisWidth),
    right: Math.max(TREND_YEAR_PLOT_RIGHT_MARGIN, reachAt(view.axisTickIndices.at(-1) ?? 0)),
  }
}

/** How many labels would fit at the narrowest step between two of them. */
function trendLineDaySlotCount(shown: readonly number[], count: number): number {
  if (count <= 1 || shown.length <= 1) return 1
  const steps = shown.slice(1).map((index, before) => index - (shown[before] ?? 0))
  return (count - 1) / Math.max(1, Math.min(...steps))
}

export interface DayLabels {
  /** The rows whose labels are drawn. */
  readonly shown: ReadonlySet<number>
  /** With 0, labels are never shortened. */
  readonly slotCount: number
}

/** The most labels that fit whole, up to seven. Where not even two do, the first and the last one stand. */
export function trendLineDayLabels(labels: readonly string[], plotWidth: number | null): DayLabels {
  const count = labels.length
  const choose = (max: number) => {
    const indices = trendYearAxisTickIndices(count, max)
    return { indices, shown: new Set(indices), slotCount: trendLineDaySlotCount(indices, count) }
  }
  const fits = ({ indices, slotCount }: ReturnType<typeof choose>, width: number) => {
    const slot = chartAxisSlotWidth(width, slotCount)
    return indices.every((index) => {
      const label = labels[index] ?? ''
      return (
        estimateChartTextWidth(label) + TREND_LINE_DAY_LABEL_GAP <= slot && truncateAxisLabel(label, slot) === label
      )
    })
  }
  if (!plotWidth || plotWidth <= 0) return choose(TREND_LINE_AXIS_LABELS_MAX)
  for (let max = Math.min(TREND_LINE_AXIS_LABELS_MAX, count); max >= 2; max -= 1) {
    const choice = choose(max)
    if (fits(choice, plotWidth)) return choice
  }
  return { shown: choose(Math.min(2, count)).shown, slotCount: 0 }
}

/** The point nearest to the pointer. */
export function trendLineNearestIndex(
  x: number,
  width: number,
  leftInset: number,
  rightInset: number,
  count: number,
): number {
  const plotWidth = width - leftInset - rightInset
  if (count <= 1 || plotWidth <= 0) return 0
  return Math.max(0, Math.min(Math.round(((x - leftInset) / plotWidth) * (count - 1)), count - 1))
}

/** `index` is a half where the chip stands between two points. */
export function trendLineHoverAnchor(
  row: Pick<TrendLineRow, 'readout'>,
  index: number,
  count: number,
  leftInset: number,
  rightInset: number,
): ChartHover {
  return {
    readout: row.readout,
    x: 0,
    xFraction: count === 1 ? 0.5 : index / (count - 1),
    xInset: leftInset,
    xEndInset: rightInset,
    y: 0,
  }
}
