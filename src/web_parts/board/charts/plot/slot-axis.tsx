import { isDateCell } from '../../data/datasets/dataset-cells'
import { CHART_AXIS_FONT_SIZE, CHART_AXIS_GLYPH_ASPECT } from './chart-constants'
import { chartAxisSlotWidth } from './chart-text'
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
