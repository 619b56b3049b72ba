/*
 * Draws the labels of category and value axes as SVG text. Both kinds of tick shorten their text
 * to an estimated width and hand it to `TickLabel` with the full text, which becomes a tip only if
 * the two differ. A value of the wrong type draws nothing.
 */
import { CHART_AXIS_FONT_SIZE, CHART_SECONDARY_TEXT } from './chart-constants'
import {
  chartAxisSlotWidth,
  ellipsizeChartText,
  truncateAxisLabel,
  valueAxisTextBudget,
  valueAxisWidth,
} from './chart-text'

interface TickPlace {
  readonly x: number
  readonly y: number
}

interface ChartAxisTickProps extends TickPlace {
  readonly value: unknown
  readonly axisWidth: number
  /** Labels share the width of their axis. With 0 they are never shortened. */
  readonly visibleTicks: number
}

/** The label of a category, centred under its place. */
export function ChartAxisTick({ x, y, value, axisWidth, visibleTicks }: ChartAxisTickProps) {
  if (typeof value !== 'string') return null
  // An axis of 560 px with 7 labels gives slots of 80 px, which hold 11 characters. A longer label
  // keeps at most 10 and an ellipsis.
  const label = truncateAxisLabel(value, chartAxisSlotWidth(axisWidth, visibleTicks))
  return <TickLabel x={x} y={y + CHART_AXIS_FONT_SIZE} anchor="middle" label={label} full={value} />
}

interface ChartValueTickProps extends TickPlace {
  readonly value: unknown
  readonly labels: ReadonlyMap<number, string>
  readonly axisWidth?: number
  readonly side?: 'left' | 'right'
}

/** The label of a value axis, beside its grid line. */
export function ChartValueTick({ x, y, value, labels, axisWidth, side = 'left' }: ChartValueTickProps) {
  if (typeof value !== 'number') return null
  const full = labels.get(value) ?? String(value)
  // Without a given width, it follows from all labels together, so every tick of the axis gets the
  // same budget.
  const label = ellipsizeChartText(full, valueAxisTextBudget(axisWidth ?? valueAxisWidth([...labels.values()])))
  const anchor = side === 'right' ? 'start' : 'end'
  // `y` sets the baseline, so a third of the font size roughly centres the digits on the grid
  // line.
  return <TickLabel x={x} y={y + CHART_AXIS_FONT_SIZE / 3} anchor={anchor} label={label} full={full} />
}

interface TickLabelProps extends TickPlace {
  readonly anchor: 'start' | 'middle' | 'end'
  readonly label: string
  readonly full: string
}

function TickLabel({ x, y, anchor, label, full }: TickLabelProps) {
  return (
    <text
      x={x}
      y={y}
      textAnchor={anchor}
      fontSize={CHART_AXIS_FONT_SIZE}
      fill={CHART_SECONDARY_TEXT}
      className="tabular-nums"
      data-tip={label === full ? undefined : full}
    >
      {label}
    </text>
  )
}
