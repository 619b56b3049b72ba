/*
 * Draws two measures against each other as a cloud of points, with axes, a hover chip and a target
 * for each point. The view normalizes the payload and falls back to the table when that yields
 * nothing; the card then turns a refusal or a series not worth drawing into a note. What remains
 * is reduced by `scatterView` to fractions of the plot from 0 to 1. The SVG drawing and the HTML
 * targets above it both place points from these fractions and from `plotMargins`, so a change to
 * either has to suit both.
 */
import { memo, type PointerEvent, type ReactNode, useMemo, useRef } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import type { SeriesRefusal } from '../../series/categories/category-series'
import { formatCategoryMeasureValue } from '../../series/categories/category-value-text'
import { scatterIncompletePointsNote, scatterTruncationNote } from '../../series/measures/scatter-texts'
import { scatterChartFallbackNoteText } from '../../series/series-fallback-notes'
import { ChartNote } from '../card/card-notes'
import { ChartCard } from '../card/chart-card'
import { ChartFallback } from '../card/chart-fallback'
import {
  CHART_ACCENT,
  CHART_AXIS_FONT_SIZE,
  CHART_BORDER,
  CHART_SECONDARY_TEXT,
  CHART_ZERO_BASELINE_DASH,
} from '../plot/chart-constants'
import { ChartHoverChip } from '../plot/chart-hover-chip'
import { estimateChartTextWidth, valueAxisWidth } from '../plot/chart-text'
import type { ChartHover } from '../plot/chip-position'
import { MarkTargets } from '../plot/mark-targets'
import { Plot, type PlotArea, PlotMarks, ValueAxis } from '../plot/plot'
import { nearestPointWithinReach, type PointPlace } from '../plot/target-groups'
import { useChartHover } from '../plot/use-chart-hover'
import { chartTicksWithin } from '../plot/value-scale'
import {
  normalizeScatterSeries,
  type ScatterAxis,
  type ScatterSeries,
  scatterChartEmptyStateMessage,
  scatterReadout,
  scatterSeriesIsDrawable,
} from './scatter-series'

/**
 * Also the top and right margin of the plot, so that a point on those edges isn't cut in half.
 */
const SCATTER_POINT_RADIUS = 3
const SCATTER_PLOT_HEIGHT = 180
const SCATTER_AXIS_HEIGHT = 20
const SCATTER_X_TICK_COUNT = 3
const SCATTER_Y_TICK_COUNT = 4
/** The targets reach this far past the plot, so that a point on its edge is met from all sides. */
const POINTER_MARGIN = 12
/**
 * How far from a point, in px, the pointer still picks it. Touch gets the longer reach below; a
 * mouse or a pen gets this one.
 */
const POINTER_REACH = 16
const FINGER_REACH = 28

export interface ScatterChartProps {
  readonly title: string
  readonly source: string
  readonly data: unknown
  readonly measures: readonly string[]
  readonly groupBy: string
  /** Shown when the data holds no points. */
  readonly table: ReactNode
}

/** How two measures relate: a point for each category. */
export function ScatterChartView({ title, source, data, measures, groupBy, table }: ScatterChartProps) {
  // `data` and `measures` are compared by identity, so a caller that builds a new array on each
  // render makes this run each time.
  const result = useMemo(
    () => normalizeScatterSeries(source, data, measures, groupBy),
    [source, data, measures, groupBy],
  )
  if (!result) return <ChartFallback note={scatterChartFallbackNoteText()}>{table}</ChartFallback>
  return <ScatterCard title={title} result={result} />
}

interface ScatterCardProps {
  readonly title: string
  readonly result: ScatterSeries | SeriesRefusal
}

export function ScatterCard({ title, result }: ScatterCardProps) {
  // The refusal goes first: it has no points, and past this line the type is narrowed to a series.
  if (result.kind === 'refusal') return <ChartNote title={title} message={result.reason} />
  // This check also protects the scales below, which need at least one value.
  if (!scatterSeriesIsDrawable(result)) {
    return <ChartNote title={title} message={scatterChartEmptyStateMessage(result)} />
  }
  // With 60 points shown and 15 omitted, the truncation note gets 60 and 75: the total counts
  // complete points, not the categories that lack a value.
  const { points, x, y, incomplete, missing, omitted } = result
  const captions = [
    scatterIncompletePointsNote(incomplete, missing),
    omitted > 0 ? scatterTruncationNote(points.length, points.length + omitted) : null,
  ]
  return (
    <ChartCard title={title} captions={captions}>
      <ScatterAxisName>{y.measure}</ScatterAxisName>
      <Points series={result} />
      <ScatterAxisName isAcross>{x.measure}</ScatterAxisName>
    </ChartCard>
  )
}

function ScatterAxisName({ isAcross = false, children }: { readonly isAcross?: boolean; readonly children: string }) {
  return (
    <p className={cx('wrap-anywhere text-secondary type-caption', isAcross ? 'text-right' : 'mb-1.5')}>{children}</p>
  )
}

/**
 * `places` and `readings` follow the order of the series' points, so one index means the same
 * point in both.
 */
interface ScatterView {
  readonly places: readonly PointPlace[]
  readonly readings: readonly string[]
  readonly x: ScatterScale
  readonly y: ScatterScale
  readonly axisWidth: number
}

/** The lowest and the highest value, at the very edges of the plot. */
interface ScatterScale {
  readonly span: readonly [number, number]
  readonly ticks: readonly number[]
  readonly tickLabels: readonly string[]
}

function scatterView(series: ScatterSeries): ScatterView {
  const x = scatterScale(
    series.x,
    series.points.map((point) => point.x),
    SCATTER_X_TICK_COUNT,
  )
  const y = scatterScale(
    series.y,
    series.points.map((point) => point.y),
    SCATTER_Y_TICK_COUNT,
  )
  // The top is flipped because y grows downwards on screen: the highest value gets 0, the lowest
  // 1.
  return {
    places: series.points.map((point) => ({
      left: scatterPointFraction(point.x, x.span),
      top: 1 - scatterPointFraction(point.y, y.span),
    })),
    readings: series.points.map((point) => scatterReadout(point, series)),
    x,
    y,
    axisWidth: valueAxisWidth(y.tickLabels),
  }
}

function scatterScale(axis: ScatterAxis, values: readonly number[], tickCount: number): ScatterScale {
  // With no values this would be Infinity to -Infinity, and all places would be useless.
  const span = [Math.min(...values), Math.max(...values)] as const
  const ticks = chartTicksWithin(...span, tickCount)
  return { span, ticks, tickLabels: ticks.map((tick) => formatCategoryMeasureValue(axis, tick)) }
}

/** Where all values are the same, they stand in the middle. */
function scatterPointFraction(value: number, [low, high]: ScatterScale['span']): number {
  // A value of 15 between 10 and 30 gives 5 / 20 = 0.25. Without the guard, equal values would
  // divide 0 by 0 and place the points at NaN.
  return high > low ? (value - low) / (high - low) : 0.5
}

/**
 * The left margin depends on the data: it is the room that the labels of the y axis need.
 */
function plotMargins(axisWidth: number): PlotArea {
  return {
    left: axisWidth,
    right: SCATTER_POINT_RADIUS,
    top: SCATTER_POINT_RADIUS,
    bottom: SCATTER_AXIS_HEIGHT,
  }
}

/**
 * Hovering changes state here, but `view` keeps its identity, so the memoized plot isn't drawn
 * again.
 */
function Points({ series }: { readonly series: ScatterSeries }) {
  const view = useMemo(() => scatterView(series), [series])
  const wrapper = useRef<HTMLDivElement>(null)
  const { hover, setHover } = useChartHover(view.readings)
  return (
    <div ref={wrapper} className="relative">
      <ScatterPlot view={view} />
      <ScatterPointTargets view={view} onHover={setHover} />
      {hover && <ChartHoverChip hover={hover} wrapper={wrapper} />}
    </div>
  )
}

interface ScatterPointTargetsProps {
  readonly view: ScatterView
  readonly onHover: (hover: ChartHover | null) => void
}

const ScatterPointTargets = memo(function ScatterPointTargets({ view, onHover }: ScatterPointTargetsProps) {
  const { places, readings, axisWidth } = view
  const { left, right, top, bottom } = plotMargins(axisWidth)
  const height = SCATTER_PLOT_HEIGHT - top - bottom

  // Works in px from the top of the wrapper. The margins leave 180 - 3 - 20 = 157 px, so a place
  // of 0.5 lies at 3 + 78.5 = 81.5, and the chip gets the point's edges at 78.5 and 84.5.
  function showPoint(index: number) {
    const place = places[index]
    if (!place) return
    const y = top + place.top * height
    const edges = { y: y - SCATTER_POINT_RADIUS, yBelow: y + SCATTER_POINT_RADIUS }
    // The width of the plot isn't known here, so the horizontal place is passed as a fraction
    // together with the insets on both sides.
    onHover({ readout: readings[index] ?? '', x: 0, xFraction: place.left, xInset: left, xEndInset: right, ...edges })
  }

  // Gives the index of the point to show, or null when none is within reach.
  function nearest({ clientX, clientY, pointerType, currentTarget }: PointerEvent<HTMLElement>): number | null {
    const box = currentTarget.getBoundingClientRect()
    // The box is larger than the plot by the margin on each side. A box 424 px wide holds a plot
    // of 400, and a pointer 12 px from its left edge is at 0. In the margin itself the coordinates
    // fall below 0 or beyond the size.
    const size = { width: box.width - 2 * POINTER_MARGIN, height: box.height - 2 * POINTER_MARGIN }
    const pointer = { x: clientX - box.left - POINTER_MARGIN, y: clientY - box.top - POINTER_MARGIN }
    return nearestPointWithinReach(places, pointer, size, pointerType === 'touch' ? FINGER_REACH : POINTER_REACH)
  }

  return (
    <MarkTargets
      style={{
        left: left - POINTER_MARGIN,
        right: right - POINTER_MARGIN,
        top: top - POINTER_MARGIN,
        height: height + 2 * POINTER_MARGIN,
      }}
      readings={readings}
      placeOf={(index) => {
        // The buttons are 24 px wide, or 44 for coarse pointers, and can cover their neighbours.
        // With pointer events off they leave the choice to `nearest`, and can still take the
        // keyboard focus.
        const { left: across = 0, top: down = 0 } = places[index] ?? {}
        return { left: placeInside(across), top: placeInside(down), translate: '-50% -50%', pointerEvents: 'none' }
      }}
      buttonClassName="size-6 pointer-coarse:size-11"
      nearest={nearest}
      onShow={showPoint}
      onHide={() => onHover(null)}
    />
  )
})

/** A part of the plot, inside the list that reaches past it. */
function placeInside(fraction: number): string {
  // For 0.5 this is `calc(12px + (100% - 24px) * 0.5)`. The percentage refers to the enlarged
  // list, so its margins are taken off before the fraction applies.
  return `calc(${POINTER_MARGIN}px + (100% - ${2 * POINTER_MARGIN}px) * ${fraction})`
}

const ScatterPlot = memo(function ScatterPlot({ view }: { readonly view: ScatterView }) {
  const { places, x, y, axisWidth } = view
  return (
    <Plot height={SCATTER_PLOT_HEIGHT} margins={plotMargins(axisWidth)}>
      {(area) => {
        const placeX = (fraction: number) => area.left + fraction * (area.right - area.left)
        const placeY = (fraction: number) => area.top + fraction * (area.bottom - area.top)
        // Ticks and the zero line use the same flip as the points in `scatterView`, otherwise they
        // would mirror each other.
        const yOf = (value: number) => placeY(1 - scatterPointFraction(value, y.span))
        return (
          <>
            <ValueAxis area={area} ticks={y.ticks} tickLabels={y.tickLabels} y={yOf} width={axisWidth} />
            {scatterTickLabels(x, area).map((tick) => (
              <ScatterValueTick key={tick.x} {...tick} y={area.bottom + 1.5 * CHART_AXIS_FONT_SIZE} />
            ))}
            {crossesZero(x) && <ZeroLine x={placeX(scatterPointFraction(0, x.span))} area={area} />}
            {crossesZero(y) && <ZeroLine y={yOf(0)} area={area} />}
            <PlotMarks>
              {places.map(({ left, top }, index) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: two points can have one name.
                <circle key={index} cx={placeX(left)} cy={placeY(top)} r={SCATTER_POINT_RADIUS} fill={CHART_ACCENT} />
              ))}
            </PlotMarks>
          </>
        )
      }}
    </Plot>
  )
})

/**
 * Strict on both sides: a span from -5 to 10 gets a line a third of the way along, while one from
 * 0 to 40 has zero on its edge and needs none.
 */
function crossesZero({ span: [low, high] }: ScatterScale): boolean {
  return low < 0 && high > 0
}

interface ZeroLineProps {
  readonly area: PlotArea
  /** Upright at `x`, or level at `y`. */
  readonly x?: number
  readonly y?: number
}

/**
 * Give exactly one of `x` and `y`. The given one is used for both ends and the other direction
 * spans the area: `x` = 50 runs from (50, top) to (50, bottom).
 */
function ZeroLine({ area: { left, right, top, bottom }, x, y }: ZeroLineProps) {
  const ends = { x1: x ?? left, x2: x ?? right, y1: y ?? top, y2: y ?? bottom }
  return <line {...ends} stroke={CHART_BORDER} strokeDasharray={CHART_ZERO_BASELINE_DASH} data-baseline />
}

interface ScatterTickLabel {
  readonly x: number
  readonly label: string
  readonly anchor: 'start' | 'middle' | 'end'
}

/**
 * The least space between two labels, in px.
 */
const TICK_LABEL_GAP = 6

/** Each label is centred under its value, as far as the plot has room. One that would cover another is left out. */
export function scatterTickLabels(
  { span, ticks, tickLabels }: ScatterScale,
  { left, right }: Pick<PlotArea, 'left' | 'right'>,
): readonly ScatterTickLabel[] {
  // The first place where the next label may start. The initial value lets the first label
  // through, wherever it stands.
  let free = Number.NEGATIVE_INFINITY
  return ticks.flatMap((tick, index) => {
    const label = tickLabels[index] ?? ''
    const x = left + scatterPointFraction(tick, span) * (right - left)
    const width = estimateChartTextWidth(label)
    // The left edge is tested first. In a plot from 0 to 120, a label 60 px wide at 120 would end
    // at 150, so it is anchored at its end and covers 60 to 120.
    const anchor = x - width / 2 < left ? 'start' : x + width / 2 > right ? 'end' : 'middle'
    // The left edge of the text, which depends on which part of it stands at `x`.
    const start = { start: x, middle: x - width / 2, end: x - width }[anchor]
    // Relies on ticks that rise from left to right. A label left out doesn't move `free`, so the
    // next one can still use the room.
    if (start < free) return []
    free = start + width + TICK_LABEL_GAP
    return [{ x, label, anchor }]
  })
}

/**
 * `anchor` must be the one that `scatterTickLabels` reckoned with, or the text would cover other
 * ground than was checked.
 */
function ScatterValueTick({ x, y, label, anchor }: ScatterTickLabel & { readonly y: number }) {
  return (
    <text
      x={x}
      y={y}
      textAnchor={anchor}
      fontSize={CHART_AXIS_FONT_SIZE}
      fill={CHART_SECONDARY_TEXT}
      className="tabular-nums"
    >
      {label}
    </text>
  )
}
