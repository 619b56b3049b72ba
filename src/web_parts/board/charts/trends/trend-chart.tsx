/*
 * Draws a trend as bars, with an optional earlier period as a line across them. The series is
 * turned into rows once, and the bars, the readouts and the axis targets share those rows. Pointer
 * moves and the axis targets both end in `hoverRows`, which sets the one hover state that the chip
 * reads. The bars are memoised apart from that state, so moving the pointer does not draw them
 * again.
 */
import { memo, type PointerEvent, useMemo, useRef } from 'react'
import { CHART_READOUT_SEPARATOR } from '../../series/chart-texts'
import type { TrendSeries } from '../../series/trends/trend-series'
import { ChartAxisTargets, useChartAxisTargets } from '../plot/axis-targets'
import {
  CHART_ACCENT,
  CHART_AREA_POINT_RADIUS,
  CHART_AREA_STROKE_WIDTH,
  CHART_PRIOR_PERIOD_OPACITY,
  CHART_ZERO_BASELINE_DASH,
} from '../plot/chart-constants'
import { ChartHoverChip } from '../plot/chart-hover-chip'
import {
  type IndexPlace,
  Plot,
  PlotMarks,
  slotPlaceIn,
  ValueLine,
  type ValuePlace,
  valuePlaceIn,
  ZeroBaseline,
} from '../plot/plot'
import { useChartHover } from '../plot/use-chart-hover'
import { TREND_CHART_VIEWBOX_HEIGHT, type TrendRow, trendDomain, trendRows } from './trend-rows'

/** The part of each slot that stays free between two bars. */
const BAR_GAP = 0.25
/**
 * Opacity alone tells the bars apart: the latest is full, earlier ones are at 0.3, and an
 * unfinished one is nearly empty with a dashed outline.
 */
const EARLIER_BAR_OPACITY = 0.3
const UNFINISHED_BAR_OPACITY = 0.1
/** The lighter weight of an earlier period, as an opaque colour. */
const PRIOR_COLOUR = `color-mix(in srgb, ${CHART_ACCENT} ${100 * CHART_PRIOR_PERIOD_OPACITY}%, var(--surface))`
/**
 * The colour of the card behind the plot, so the edge looks like a gap between the line and a bar.
 */
const EDGE = 'var(--surface)'
const EDGE_WIDTH = 0.75

/** One bar for each period, and an earlier period as a lighter line over them. */
export function TrendChart({ series }: { readonly series: TrendSeries }) {
  // The rows must keep their identity between renders, or the memo on `TrendBars` would have no
  // effect.
  const rows = useMemo(() => trendRows(series), [series])
  const readings = useMemo(() => rows.map(({ readout }) => readout), [rows])
  const wrapper = useRef<HTMLDivElement>(null)
  const { hover, setHover, clearHover } = useChartHover(readings)
  const { targets, onKeyDown } = useChartAxisTargets()

  // Takes one row or several neighbours. The chip is centred over them: row 2 of 10 alone gives
  // 2.5 / 10 = 0.25, and rows 2 and 3 give 0.3. Its height is that of the tallest bar covered,
  // because y grows downwards and the smallest top is the highest.
  function hoverRows(covered: readonly TrendRow[], start: number) {
    const readout = covered.map((row) => row.readout).join(CHART_READOUT_SEPARATOR)
    const xFraction = (start + covered.length / 2) / rows.length
    const y = Math.min(...covered.map((row) => barTop(row, trendDomain(rows))))
    // While the readout stays the same the last object is handed back, so moves within one bar do
    // not change the state.
    setHover((last) => (last?.readout === readout ? last : { readout, x: 0, xFraction, y }))
  }

  function onPointerMove({ clientX, currentTarget }: PointerEvent) {
    const { left, width } = currentTarget.getBoundingClientRect()
    // With 10 rows in 300 px, a pointer 95 px in gives 3.17 and so slot 3.
    const slot = Math.floor(((clientX - left) / width) * rows.length)
    // At the right edge the division gives `rows.length`, one past the last row, so the slot is
    // clamped.
    const index = Math.max(0, Math.min(slot, rows.length - 1))
    // A width of zero would have made the slot meaningless, so nothing is set.
    if (width > 0) hoverRows(rows.slice(index, index + 1), index)
  }

  return (
    <div ref={wrapper} className="relative" onPointerMove={onPointerMove} onPointerLeave={clearHover}>
      <TrendBars rows={rows} hasPrior={series.comparison !== undefined} />
      <ChartAxisTargets
        rows={rows}
        readings={readings}
        height={TREND_CHART_VIEWBOX_HEIGHT}
        hoverOpens={false}
        targets={targets}
        onEnter={hoverRows}
        onLeave={clearHover}
        onKeyDown={onKeyDown}
      />
      {hover && <ChartHoverChip hover={hover} wrapper={wrapper} />}
    </div>
  )
}

/** From the top of the plot, in px. Of a negative value it is the zero line. */
function barTop({ value }: TrendRow, [low, high]: readonly [number, number]): number {
  // A domain without extent would divide by zero.
  const span = high - low || 1
  // The distance from the top to the zero line. For a domain of -50 to 150 it is 150 / 200, three
  // quarters of the height.
  const zero = (high / span) * TREND_CHART_VIEWBOX_HEIGHT
  // The minimum of 1 px matches the smallest bar that `TrendBarShape` draws, so the chip meets the
  // stub of a zero value.
  return value < 0 ? zero : zero - Math.max(1, (value / span) * TREND_CHART_VIEWBOX_HEIGHT)
}

interface TrendBarsProps {
  readonly rows: readonly TrendRow[]
  readonly hasPrior: boolean
}

const TrendBars = memo(function TrendBars({ rows, hasPrior }: TrendBarsProps) {
  const domain = trendDomain(rows)
  return (
    <Plot height={TREND_CHART_VIEWBOX_HEIGHT}>
      {(area) => {
        // Places the middle of a slot, which is why each bar starts half its width to the left.
        const x = slotPlaceIn(area, rows.length)
        const y = valuePlaceIn(area, domain)
        // Ten slots in 300 px are 30 px each, and the bars take 22.5 px of that.
        const width = ((area.right - area.left) / rows.length) * (1 - BAR_GAP)
        // The baseline is needed only if the domain goes below zero. SVG paints in document order,
        // so the earlier period comes after the bars to lie on top.
        return (
          <>
            {domain[0] < 0 && <ZeroBaseline area={area} y={y} />}
            <PlotMarks>
              {rows.map((row) => (
                <TrendBarShape
                  key={row.index}
                  x={x(row.index) - width / 2}
                  y={y(0)}
                  width={width}
                  height={y(row.value) - y(0)}
                  isCurrent={row.index === rows.length - 1}
                  inProgress={row.inProgress}
                />
              ))}
              {hasPrior && <PriorLine rows={rows} placeX={x} placeY={y} />}
            </PlotMarks>
          </>
        )
      }}
    </Plot>
  )
})

interface TrendBarShapeProps {
  readonly x: number
  readonly y: number
  readonly width: number
  /** From `y`. A bar that grows upwards has a negative one. */
  readonly height: number
  /** The latest period stands out. */
  readonly isCurrent: boolean
  readonly inProgress: boolean
}

function TrendBarShape({ x, y, width, height, isCurrent, inProgress }: TrendBarShapeProps) {
  // A value of zero still gets a bar of 1 px, so the period does not look missing.
  const size = Math.max(1, Math.abs(height))
  // Being unfinished wins over being the latest, so a running period is never shown as a full bar.
  const look = inProgress
    ? {
        fillOpacity: UNFINISHED_BAR_OPACITY,
        stroke: CHART_ACCENT,
        strokeWidth: CHART_AREA_STROKE_WIDTH,
        strokeDasharray: CHART_ZERO_BASELINE_DASH,
      }
    : { fillOpacity: isCurrent ? 1 : EARLIER_BAR_OPACITY }
  // A positive height means a negative value, which hangs down from the zero line. With y at 100,
  // a height of -40 starts at 60 and ends at 100, while 40 runs from 100 to 140. A zero height
  // sits just above the line.
  const top = height > 0 ? y : y - size
  return <rect x={x} y={top} width={Math.max(1, width)} height={size} rx={1} fill={CHART_ACCENT} {...look} />
}

interface PriorLineProps {
  readonly rows: readonly TrendRow[]
  readonly placeX: IndexPlace
  readonly placeY: ValuePlace
}

/** Opaque, with an edge: it stays visible on the latest bar, which has its colour. */
function PriorLine({ rows, placeX, placeY }: PriorLineProps) {
  const line = { values: rows.map(({ prior }) => prior), placeX, placeY }
  // The order matters: the wider edge line first, then the points, then the coloured line, which
  // covers the edges of the points where it passes through them.
  return (
    <>
      <ValueLine {...line} stroke={EDGE} strokeWidth={CHART_AREA_STROKE_WIDTH + 2 * EDGE_WIDTH} />
      {rows.map(({ index, prior }) => (
        <TrendPriorPoint key={index} cx={placeX(index)} cy={placeY(prior ?? 0)} value={prior} />
      ))}
      <ValueLine {...line} stroke={PRIOR_COLOUR} strokeWidth={CHART_AREA_STROKE_WIDTH} />
    </>
  )
}

interface TrendPriorPointProps {
  readonly cx: number
  readonly cy: number
  readonly value: number | null
}

/**
 * A gap has no point. The caller still passes a position for it, computed from 0, which is not
 * used.
 */
function TrendPriorPoint({ cx, cy, value }: TrendPriorPointProps) {
  if (value === null) return null
  // A stroke is centred on the radius. Adding half the edge keeps the coloured part at the full
  // point radius, with the edge outside it.
  const radius = CHART_AREA_POINT_RADIUS + EDGE_WIDTH / 2
  return <circle cx={cx} cy={cy} r={radius} fill={PRIOR_COLOUR} stroke={EDGE} strokeWidth={EDGE_WIDTH} />
}
