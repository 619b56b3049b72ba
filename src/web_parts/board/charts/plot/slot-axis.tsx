import { isDateCell } from '../../data/datasets/dataset-cells'
import { CHART_AXIS_FONT_SIZE, CHART_AXIS_GLYPH_ASPECT, CHART_SECONDARY_TEXT } from './chart-constants'
import { chartAxisSlotWidth, wrapChartText } from './chart-text'
import { CategoryAxis, type PlotArea, slotPlaceIn } from './plot'

const GLYPH = CHART_AXIS_FONT_SIZE * CHART_AXIS_GLYPH_ASPECT
/** A category is still known by its first letters. Part of a date could be another date. */
const LEAST_CHARACTERS = 5

/** Every how many categories one has a label, so that each label has room. */
export function chartAxisTickInterval(labels: readonly string[], axisWidth: number): number {
  const longest = Math.max(1, ...labels.map((label) => label.length))
  const characters = labels.every(isDateCell) ? longest : Math.min(longest, LEAST_CHARACTERS)
  const slot = chartAxisSlotWidth(axisWidth, labels.length)
  return slot > 0 ? Math.min(labels.length, Math.ceil(((characters + 2) * GLYPH) / slot)) : 1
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

/** Every label of an axis on as many lines as its slot makes it take. */
export function wrappedAxisLabels(labels: readonly string[], axisWidth: number): readonly (readonly string[])[] {
  const room = Math.max(1, chartAxisSlotWidth(axisWidth, labels.length) - WRAPPED_LABEL_GAP)
  return labels.map((label) => wrapChartText(label, room, WRAPPED_LINES_MAX))
}

/** What the further lines of wrapped labels add to the height of an axis. */
export function wrappedAxisGrowth(wrapped: readonly (readonly string[])[]): number {
  return Math.max(0, ...wrapped.map((lines) => lines.length - 1)) * WRAPPED_LINE_HEIGHT
}

/** An axis that leaves no label out. */
export function WrappedSlotAxis({ area, labels }: SlotAxisProps) {
  const x = slotPlaceIn(area, labels.length)
  return wrappedAxisLabels(labels, area.right - area.left).map((lines, index) => (
    <text
      // biome-ignore lint/suspicious/noArrayIndexKey: two categories can have one name.
      key={index}
      y={area.bottom + CHART_AXIS_FONT_SIZE * 1.5}
      textAnchor="middle"
      fontSize={CHART_AXIS_FONT_SIZE}
      fill={CHART_SECONDARY_TEXT}
      className="tabular-nums"
    >
      {lines.map((line, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a line is known by its place.
        <tspan key={place} x={x(index)} dy={place === 0 ? 0 : WRAPPED_LINE_HEIGHT}>
          {line}
        </tspan>
      ))}
    </text>
  ))
}
