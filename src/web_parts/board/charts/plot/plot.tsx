import './plot.css'
import { area, type CurveFactory, curveLinear, line } from 'd3-shape'
import type { ReactNode, SVGProps } from 'react'
import { ChartAxisTick, ChartValueTick } from './axis-ticks'
import {
  CHART_AXIS_FONT_SIZE,
  CHART_BORDER,
  CHART_ZERO_BASELINE_DASH,
  VALUE_AXIS_TICK_MARGIN,
  VALUE_AXIS_TICK_SIZE,
} from './chart-constants'
import { useMeasuredWidth } from './use-measured-width'

/** The edges of the space in which a plot draws its marks, in px. */
export interface PlotArea {
  readonly left: number
  readonly right: number
  readonly top: number
  readonly bottom: number
}

interface PlotProps {
  /** With its margins. */
  readonly height: number
  /** What axes take, and what keeps marks and labels from being cut. */
  readonly margins?: Partial<PlotArea>
  readonly children: (area: PlotArea) => ReactNode
}

/** An SVG as wide as its place. Screen readers skip it: each chart has a text of its own for them. */
export function Plot({ height, margins: { left = 0, right = 0, top = 0, bottom = 0 } = {}, children }: PlotProps) {
  const { ref, width, isMeasured } = useMeasuredWidth()
  return (
    <div ref={ref} className="w-full min-w-0">
      <svg aria-hidden width={width} height={height} className="block overflow-visible">
        {isMeasured && children({ left, right: Math.max(left + 1, width - right), top, bottom: height - bottom })}
      </svg>
    </div>
  )
}

/** Around the marks of a plot, which appear together. Grid and axes stand from the start. */
export function PlotMarks({ children }: { readonly children: ReactNode }) {
  return <g className="plot-marks">{children}</g>
}

export type ValuePlace = (value: number) => number
export type IndexPlace = (index: number) => number

/** Where a value stands, from the bottom of the plot to its top. */
export function valuePlaceIn({ top, bottom }: PlotArea, [low, high]: readonly [number, number]): ValuePlace {
  return (value) => bottom - ((value - low) / (high - low || 1)) * (bottom - top)
}

/** Where points stand whose first and last one are on the plot's edges. A single one is in the middle. */
export function pointPlaceIn({ left, right }: PlotArea, count: number): IndexPlace {
  return (index) => left + (count > 1 ? index / (count - 1) : 0.5) * (right - left)
}

/** The centre of each slot, where all rows have the same room. */
export function slotPlaceIn({ left, right }: PlotArea, count: number): IndexPlace {
  return (index) => left + ((index + 0.5) / Math.max(1, count)) * (right - left)
}

interface ValueGridProps {
  readonly area: PlotArea
  readonly ticks: readonly number[]
  readonly y: ValuePlace
}

export function ValueGrid({ area: { left, right }, ticks, y }: ValueGridProps) {
  return ticks.map((tick) => (
    <line key={tick} x1={left} x2={right} y1={y(tick)} y2={y(tick)} stroke={CHART_BORDER} shapeRendering="crispEdges" />
  ))
}

interface ValueAxisProps extends ValueGridProps {
  /** One for each tick. */
  readonly tickLabels: readonly string[]
  readonly width: number
  readonly side?: 'left' | 'right'
}

/** The labels of the grid lines, left or right of the plot. */
export function ValueAxis({ area: { left, right }, ticks, y, tickLabels, width, side = 'left' }: ValueAxisProps) {
  const labels = new Map(ticks.map((tick, index) => [tick, tickLabels[index] ?? '']))
  const gap = VALUE_AXIS_TICK_SIZE + VALUE_AXIS_TICK_MARGIN
  const x = side === 'left' ? left - gap : right + gap
  return ticks.map((tick) => (
    <ChartValueTick key={tick} x={x} y={y(tick)} value={tick} labels={labels} axisWidth={width} side={side} />
  ))
}

interface CategoryAxisProps {
  readonly area: PlotArea
  readonly labels: readonly string[]
  readonly x: IndexPlace
  /** The rows whose labels are drawn. */
  readonly shown: ReadonlySet<number>
  /** Labels are shortened to the plot's width divided by this. With 0 they aren't. */
  readonly slotCount: number
  /** From the plot to the labels. */
  readonly gap?: number
}

export function CategoryAxis({ area, labels, x, shown, slotCount, gap = CHART_AXIS_FONT_SIZE / 2 }: CategoryAxisProps) {
  return [...shown].map((index) => (
    <ChartAxisTick
      key={index}
      x={x(index)}
      y={area.bottom + gap}
      value={labels[index]}
      axisWidth={area.right - area.left}
      visibleTicks={slotCount}
    />
  ))
}

/** Where the values turn negative. */
export function ZeroBaseline({ area: { left, right }, y }: { readonly area: PlotArea; readonly y: ValuePlace }) {
  return (
    <line
      x1={left}
      x2={right}
      y1={y(0)}
      y2={y(0)}
      stroke={CHART_BORDER}
      strokeDasharray={CHART_ZERO_BASELINE_DASH}
      data-baseline
    />
  )
}

interface ValueLineProps extends Omit<SVGProps<SVGPathElement>, 'values'> {
  readonly values: readonly (number | null)[]
  readonly placeX: IndexPlace
  readonly placeY: ValuePlace
  readonly curve?: CurveFactory
}

/** Straight from value to value unless it has a curve, and broken where there is none. */
export function ValueLine({ values, placeX, placeY, curve = curveLinear, ...look }: ValueLineProps) {
  const path = line<number | null>()
    .defined((value) => value !== null)
    .x((_, index) => placeX(index))
    .y((value) => placeY(value ?? 0))
    .curve(curve)
  return <path fill="none" strokeLinejoin="round" strokeLinecap="round" {...look} d={path(values) ?? undefined} />
}

/** The space between a line and zero. */
export function ValueBand({ values, placeX, placeY, ...look }: ValueLineProps) {
  const path = area<number | null>()
    .defined((value) => value !== null)
    .x((_, index) => placeX(index))
    .y0(placeY(0))
    .y1((value) => placeY(value ?? 0))
  return <path {...look} d={path(values) ?? undefined} />
}
