/*
 * Holds the pieces of a bar chart: the scale of sideways bars, the bar's rectangle, the category
 * name and the value label. barAlong gives a signed width, and a BarBox carries that sign on to
 * BarShape and BarValueLabel, which each need it to tell which way the bar runs. Bar and label
 * also work out the same opacity from slot and inProgress, so both must be given the same look.
 */
import { cx } from '../../../../renderer/shared/cx'
import { VALENCE_TEXT_CLASS } from '../changes/valence-class'
import { chartSeriesFill } from '../chart-series-fill'
import {
  CHART_AREA_STROKE_WIDTH,
  CHART_AXIS_FONT_SIZE,
  CHART_PRIOR_PERIOD_OPACITY,
  CHART_SECONDARY_TEXT,
  CHART_ZERO_BASELINE_DASH,
} from '../plot/chart-constants'
import { ellipsizeChartText, estimateChartTextWidth } from '../plot/chart-text'
import type { PlotArea } from '../plot/plot'
import { BAR_CHANGE_GAP, type BarChange, barValueLabelPlacement, changeWidth, valueLabelInk } from './bar-labels'

const BAR_LABEL_GAP = 8

/** A bar as a rectangle. One that runs left or down has a negative width or height. */
export interface BarBox {
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
}

/** A bar's place along its scale, from zero. */
export function barAlong(value: number, [low, high]: readonly [number, number], { left, right }: PlotArea) {
  // For a domain of -50 to 150 and a plot from 100 to 300, a unit is 1 pixel and zero lies at 100
  // + 50 = 150. A value of -20 then gives x 150 and width -20. A domain without any extent would
  // divide by zero, so it counts as 1 wide.
  const perUnit = (right - left) / (high - low || 1)
  return { x: left - low * perUnit, width: value * perUnit }
}

interface BarLook {
  /** The place of its colour. */
  readonly slot: number
  /** A period that isn't over is an outline. */
  readonly inProgress?: boolean | undefined
}

function barOpacity({ slot, inProgress = false }: BarLook): number {
  return chartSeriesFill(slot).fillOpacity * (inProgress ? CHART_PRIOR_PERIOD_OPACITY : 1)
}

interface BarShapeProps extends BarLook {
  readonly box: BarBox
  readonly radius?: number
}

/** The smallest value still has a bar. */
export function BarShape({ box: { x, y, width, height }, slot, radius = 1, inProgress = false }: BarShapeProps) {
  const { fill } = chartSeriesFill(slot)
  const outline = inProgress && {
    stroke: fill,
    strokeWidth: CHART_AREA_STROKE_WIDTH,
    strokeDasharray: CHART_ZERO_BASELINE_DASH,
  }
  // An SVG rectangle can't have a negative size, so the sign is taken off here and the corner is
  // moved below: x 150 with width -20 becomes x 130 with width 20. The minimum of 1 pixel also
  // applies to a zero, so callers that want no bar for zero must leave it out themselves.
  const [wide, tall] = [Math.max(1, Math.abs(width)), Math.max(1, Math.abs(height))]
  return (
    <rect
      x={width < 0 ? x - wide : x}
      y={height < 0 ? y - tall : y}
      width={wide}
      height={tall}
      rx={radius}
      fill={fill}
      fillOpacity={barOpacity({ slot, inProgress })}
      {...outline}
    />
  )
}

interface BarCategoryTickProps {
  readonly label: string
  /** The middle of its row. */
  readonly y: number
  readonly axisWidth: number
}

/**
 * The name starts at the left edge and is cut to the axis width less the gap and 2 more pixels:
 * 100 leaves 90. A very narrow axis leaves 0, not a negative width.
 */
export function BarCategoryTick({ label, y, axisWidth }: BarCategoryTickProps) {
  return (
    <text x={0} y={y} dominantBaseline="central" fontSize={CHART_AXIS_FONT_SIZE} fill={CHART_SECONDARY_TEXT}>
      {ellipsizeChartText(label, Math.max(0, axisWidth - BAR_LABEL_GAP - 2))}
    </text>
  )
}

interface BarValueLabelProps extends BarLook {
  readonly bar: {
    readonly value: number
    readonly display: string
    readonly change?: BarChange | null
  }
  readonly box: BarBox
  readonly plotLeft: number
}

/** The value beside its bar, or on it, with its change. */
export function BarValueLabel({ bar, box, plotLeft, ...look }: BarValueLabelProps) {
  const { value, display, change = null } = bar
  // The change is a tspan in the same text element, so the placement needs the width of both
  // together.
  const textWidth = estimateChartTextWidth(display) + changeWidth(change)
  // The box keeps its signed width here. The result also settles the colours: a label that is
  // outward gives its change the tone of its valence, and one on the bar keeps the ink of the
  // label.
  const { x, anchor, outward } = barValueLabelPlacement({ ...box, value, textWidth, plotLeft })
  return (
    <text
      x={x}
      y={box.y + box.height / 2}
      textAnchor={anchor}
      dominantBaseline="central"
      fontSize={CHART_AXIS_FONT_SIZE}
      fill={valueLabelInk(outward, barOpacity(look))}
      className="tabular-nums"
    >
      {display}
      {change && (
        <tspan
          dx={BAR_CHANGE_GAP}
          className={outward ? cx('fill-current', VALENCE_TEXT_CLASS[change.tone]) : undefined}
        >
          {change.text}
        </tspan>
      )}
    </text>
  )
}
