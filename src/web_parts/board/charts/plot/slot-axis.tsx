import { isDateCell } from '../../data/datasets/dataset-cells'
import { CHART_AXIS_FONT_SIZE, CHART_AXIS_GLYPH_ASPECT, CHART_SECONDARY_TEXT } from './chart-constants'
import { chartAxisSlotWidth, ellipsizeChartText, estimateChartTextWidth, wrapChartText } from './chart-text'
import { CategoryAxis, type PlotArea, slotPlaceIn } from './plot'

const GLYPH = CHART_AXIS_FONT_SIZE * CHART_AXIS_GLYPH_ASPECT
/** A category is still known by its first letters. Part of a date could be another date. */
const LEAST_CHARACTERS = 5

/** Every how many categories one has a label, so that each label has room. */
export function chartAxisTickInterval(labels: readonly string[], axisWidth: number): number {
  const longest = Math.max(1, ...labels.map((label) => label.length))
  const isWhole = needNumbers(labels) || labels.every(isDateCell)
  const characters = isWhole ? longest : Math.min(longest, LEAST_CHARACTERS)
  const slot = chartAxisSlotWidth(axisWidth, labels.length)
  return slot > 0 ? Math.min(labels.length, Math.ceil(((characters + 2) * GLYPH) / slot)) : 1
}

/** Weeks differ only in their numbers, and "2026 wk 36" begins like "2026 wk 37". */
function needNumbers(labels: readonly string[]): boolean {
  const texts = new Set(labels.map((label) => label.replace(/\d+/g, '')))
  const starts = new Set(labels.map((label) => label.slice(0, LEAST_CHARACTERS)))
  return texts.size === 1 && starts.size < labels.length
}

interface SlotAxisProps {
  readonly area: PlotArea
  readonly labels: readonly string[]
}

/** The labels under a plot whose categories all have the same room. Each stands under the middle of its run. */
export function SlotAxis({ area, labels }: SlotAxisProps) {
  const width = area.right - area.left
  const interval = chartAxisTickInterval(labels, width)
  const room = Math.max(1, interval * chartAxisSlotWidth(width, labels.length) - GLYPH) // Labels don't touch.
  const first = Math.floor((interval - 1) / 2)
  const shown = [...labels.keys()].filter(
    (index) => index % interval === first && (index + interval / 2 <= labels.length || index === first),
  )
  return (
    <CategoryAxis
      area={area}
      labels={labels}
      x={slotPlaceIn(area, labels.length)}
      shown={new Set(shown)}
      slotCount={width / room}
    />
  )
}

const WRAPPED_LINES_MAX = 3
const WRAPPED_LINE_HEIGHT = 13
const WRAPPED_LABEL_GAP = 4
/** In px, along the label. */
const SLANTED_LABEL_MAX = 130

/** How an axis shows all of its labels. `growth` is what that adds to its height. */
export type WholeAxisLayout =
  | { readonly kind: 'wrapped'; readonly growth: number; readonly labels: readonly (readonly string[])[] }
  | { readonly kind: 'slanted'; readonly growth: number; readonly labels: readonly string[] }

/** Each label on lines of its slot. Where a word is longer than that, little of any name would be left, so they slant. */
export function wholeAxisLayout(labels: readonly string[], axisWidth: number): WholeAxisLayout {
  const room = Math.max(1, chartAxisSlotWidth(axisWidth, labels.length) - WRAPPED_LABEL_GAP)
  const hasLongWord = labels.some((label) => label.split(/\s+/).some((word) => estimateChartTextWidth(word) > room))
  if (hasLongWord) {
    const longest = Math.min(SLANTED_LABEL_MAX, Math.max(...labels.map((label) => estimateChartTextWidth(label))))
    return { kind: 'slanted', growth: longest * Math.SQRT1_2, labels }
  }
  const wrapped = labels.map((label) => wrapChartText(label, room, WRAPPED_LINES_MAX))
  const growth = Math.max(0, ...wrapped.map((lines) => lines.length - 1)) * WRAPPED_LINE_HEIGHT
  return { kind: 'wrapped', growth, labels: wrapped }
}

interface WholeSlotAxisProps {
  readonly area: PlotArea
  readonly layout: WholeAxisLayout
}

/** An axis that leaves no label out. */
export function WholeSlotAxis({ area, layout }: WholeSlotAxisProps) {
  const x = slotPlaceIn(area, layout.labels.length)
  const look = { fontSize: CHART_AXIS_FONT_SIZE, fill: CHART_SECONDARY_TEXT, className: 'tabular-nums' }
  if (layout.kind === 'slanted') {
    return layout.labels.map((label, index) => {
      const end = { x: x(index) + CHART_AXIS_FONT_SIZE / 2, y: area.bottom + CHART_AXIS_FONT_SIZE }
      const room = Math.min(SLANTED_LABEL_MAX, end.x * Math.SQRT2) // The first ones reach the edge of the chart.
      return (
        // biome-ignore lint/suspicious/noArrayIndexKey: two categories can have one name.
        <text key={index} {...end} {...look} textAnchor="end" transform={`rotate(-45 ${end.x} ${end.y})`}>
          {ellipsizeChartText(label, room)}
        </text>
      )
    })
  }
  return layout.labels.map((lines, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: two categories can have one name.
    <text key={index} {...look} y={area.bottom + CHART_AXIS_FONT_SIZE * 1.5} textAnchor="middle">
      {lines.map((line, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a line is known by its place.
        <tspan key={place} x={x(index)} dy={place === 0 ? 0 : WRAPPED_LINE_HEIGHT}>
          {line}
        </tspan>
      ))}
    </text>
  ))
}
