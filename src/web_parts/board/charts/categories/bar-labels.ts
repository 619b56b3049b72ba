import type { A2uiBenchmarkKind } from '../../contract/control-values'
import { categoryChangeText, categoryChangeWords } from '../../series/categories/category-changes'
import type { Polarity } from '../../series/categories/category-series'
import { CHART_PRIMARY_TEXT, CHART_SERIES_INK } from '../plot/chart-constants'
import { estimateChartTextWidth } from '../plot/chart-text'
import type { PlotArea } from '../plot/plot'

/** Where the labels of sideways bars stand, and what they say. Sizes are in px. */

const BAR_LABEL_WIDTH_NARROW = 112
const BAR_LABEL_WIDTH_WIDE = 176
const BAR_VALUE_LABEL_GAP = 6
const BAR_VALUE_LABEL_SLACK = 8
const BAR_VALUE_GUTTER_MIN = 76
const BAR_VALUE_GUTTER_MAX = 200
export const BAR_CHANGE_GAP = 8

/** The room for values beside the bars. */
export function barValueGutter(displays: readonly string[]): number {
  const widest = Math.max(0, ...displays.map((display) => estimateChartTextWidth(display)))
  const needed = Math.ceil(BAR_VALUE_LABEL_GAP + widest + BAR_VALUE_LABEL_SLACK)
  return Math.max(BAR_VALUE_GUTTER_MIN, Math.min(needed, BAR_VALUE_GUTTER_MAX))
}

/** How wide a value can be in its gutter. */
export function barValueBudget(gutter: number): number {
  return gutter - BAR_VALUE_LABEL_GAP - BAR_VALUE_LABEL_SLACK
}

/** The bars stand between their categories' labels and their values. In a narrow card the labels give way. */
export function sidewaysBarArea(width: number, height: number, gutter: number, isWide: boolean): PlotArea {
  const labels = Math.min(isWide ? BAR_LABEL_WIDTH_WIDE : BAR_LABEL_WIDTH_NARROW, Math.max(0, (width - gutter) / 2))
  return { left: labels, right: Math.max(labels + 1, width - gutter), top: 0, bottom: height }
}

export interface BarChange {
  readonly text: string
  readonly direction: 'up' | 'down' | 'flat'
  readonly tone: 'good' | 'bad' | 'neutral'
  /** For screen readers. */
  readonly words: string
}

export function barChangeOf(
  change: number | undefined,
  polarity: Polarity | undefined,
  benchmark: A2uiBenchmarkKind | undefined,
): BarChange | null {
  if (change === undefined) return null
  const direction = change === 0 ? 'flat' : change > 0 ? 'up' : 'down'
  const isJudged = polarity !== undefined && direction !== 'flat'
  return {
    text: categoryChangeText(change),
    direction,
    tone: isJudged ? (direction === 'up' ? 'good' : 'bad') : 'neutral',
    words: categoryChangeWords(change, benchmark),
  }
}

/** The room that a change takes after its value. */
export function changeWidth(change: BarChange | null): number {
  return change ? BAR_CHANGE_GAP + Math.ceil(estimateChartTextWidth(change.text)) : 0
}

interface LabelledBar {
  /** Where the bar begins. One with a negative width runs to the left of it. */
  readonly x: number
  readonly width: number
  readonly value: number
  readonly textWidth: number
  readonly plotLeft: number
}

export interface ValueLabelPlacement {
  readonly x: number
  readonly anchor: 'start' | 'end'
  /** Beside the bar, and not on it. */
  readonly outward: boolean
}

export function barValueLabelPlacement({ x, width, value, textWidth, plotLeft }: LabelledBar): ValueLabelPlacement {
  if (width >= 0 && value >= 0) return { x: x + width + BAR_VALUE_LABEL_GAP, anchor: 'start', outward: true }
  const end = x + Math.min(0, width)
  const outside = end - BAR_VALUE_LABEL_GAP
  if (outside - textWidth >= plotLeft) return { x: outside, anchor: 'end', outward: true }
  const fitsOnBar = Math.abs(width) >= textWidth + 2 * BAR_VALUE_LABEL_GAP
  // A short bar has room on its other side alone.
  return { x: (fitsOnBar ? end : x) + BAR_VALUE_LABEL_GAP, anchor: 'start', outward: !fitsOnBar }
}

/** A pale bar needs the ink of the page. */
export function valueLabelInk(outward: boolean, barOpacity: number): string {
  return outward || barOpacity < 1 ? CHART_PRIMARY_TEXT : CHART_SERIES_INK
}
