/*
 * Draws a trend as a thin line with a value axis and day labels, and an optional earlier period
 * beneath it. `useTrendLine` turns the series into rows, scale and margins, and both the plot and
 * the hover positions use those same margins, so the chip stands over the point it describes. The
 * pointer goes to the nearest point, while the axis targets can cover several. The plot is
 * memoised, so hovering redraws just the chip and the targets.
 */
import { memo, type PointerEvent, useMemo, useRef } from 'react'
import { CHART_READOUT_SEPARATOR } from '../../series/chart-texts'
import type { TrendSeries } from '../../series/trends/trend-series'
import { ChartAxisTargets, useChartAxisTargets } from '../plot/axis-targets'
import { CHART_ACCENT, CHART_AREA_STROKE_WIDTH, CHART_PRIOR_PERIOD_OPACITY } from '../plot/chart-constants'
import { ChartHoverChip } from '../plot/chart-hover-chip'
import { valueAxisWidth } from '../plot/chart-text'
import {
  CategoryAxis,
  Plot,
  PlotMarks,
  pointPlaceIn,
  ValueAxis,
  ValueGrid,
  ValueLine,
  valuePlaceIn,
} from '../plot/plot'
import { useChartHover } from '../plot/use-chart-hover'
import {
  TREND_LINE_AXIS_HEIGHT,
  TREND_LINE_DAY_OFFSET,
  type TrendLineRow,
  type TrendLineView,
  trendLineDayLabels,
  trendLineEdges,
  trendLineHoverAnchor,
  trendLineNearestIndex,
  trendLineView,
} from './trend-line-format'

/** With its day axis. */
const TREND_LINE_HEIGHT = 180
/**
 * Leaves room above the plot, so the highest value and its tick label are not cut off at the top.
 */
const TREND_LINE_TOP_MARGIN = 8
const TREND_LINE_LONE_POINT_RADIUS = 3

function useTrendLine(series: TrendSeries) {
  // The steps depend on each other: the view gives the tick labels, their width sets the axis, and
  // the margins need both. Keeping them in one memo stops them from getting out of step and keeps
  // the props of `TrendLinePlot` stable.
  const { view, axisWidth, edges, readings } = useMemo(() => {
    const built = trendLineView(series)
    const width = valueAxisWidth(built.tickLabels)
    return {
      view: built,
      axisWidth: width,
      edges: trendLineEdges(built, width),
      readings: built.rows.map(({ readout }) => readout),
    }
  }, [series])
  // The left edge holds only what the first day label needs beyond the value axis. If the label
  // reaches 50 px and the axis takes 40, the edge is 10 and the plot starts at 50. If it reaches
  // 25, the edge is 0 and the plot starts at 40.
  const plotLeft = edges.left + axisWidth
  const count = view.rows.length
  const { hover, setHover, clearHover } = useChartHover(readings)

  function onPlotMouseMove({ clientX, currentTarget }: PointerEvent) {
    const { left, width } = currentTarget.getBoundingClientRect()
    // Points stand on both ends of the plot, so this rounds to a point where the bars take the
    // floor of a slot. With 11 points over 300 px, a pointer 80 px into the plot gives 2.67 and so
    // index 3.
    const index = trendLineNearestIndex(clientX - left, width, plotLeft, edges.right, count)
    const row = view.rows[index]
    // An empty series yields index 0 but has no row there, and an element without width has no
    // usable position. Both leave the hover as it was.
    if (width <= 0 || !row) return
    const next = trendLineHoverAnchor(row, index, count, plotLeft, edges.right)
    // The same object is kept while the nearest point stays the same, so small moves do not change
    // the state.
    setHover((last) => (last?.readout === next.readout ? last : next))
  }

  // Joins the readouts of the covered days into one chip.
  function onDayFocus(covered: readonly TrendLineRow[], start: number) {
    const readout = covered.map((row) => row.readout).join(CHART_READOUT_SEPARATOR)
    // Two days from index 4 give 4.5, halfway between their points. A single day gives its own
    // index.
    const middle = start + (covered.length - 1) / 2
    setHover(trendLineHoverAnchor({ readout }, middle, count, plotLeft, edges.right))
  }

  return { view, axisWidth, edges, plotLeft, readings, hover, clearHover, onPlotMouseMove, onDayFocus }
}

/** One thin line over days, and an earlier period as a lighter one beneath. */
export function TrendLineChart({ series }: { readonly series: TrendSeries }) {
  const { view, axisWidth, edges, plotLeft, readings, hover, clearHover, onPlotMouseMove, onDayFocus } =
    useTrendLine(series)
  const plotWrapRef = useRef<HTMLDivElement>(null)
  const { targets, onKeyDown } = useChartAxisTargets()
  // The pointer is tracked on the whole wrapper, so the margins count too and lead to the first or
  // the last point. The targets are given the height without the day axis and the same insets as
  // the plot, which keeps them over the line.
  return (
    <div ref={plotWrapRef} className="relative" onPointerMove={onPlotMouseMove} onPointerLeave={clearHover}>
      <TrendLinePlot view={view} axisWidth={axisWidth} left={plotLeft} right={edges.right} />
      <ChartAxisTargets
        rows={view.rows}
        readings={readings}
        height={TREND_LINE_HEIGHT - TREND_LINE_AXIS_HEIGHT}
        leftInset={plotLeft}
        rightInset={edges.right}
        edgeAligned
        hoverOpens={false}
        targets={targets}
        onEnter={onDayFocus}
        onLeave={clearHover}
        onKeyDown={onKeyDown}
      />
      {hover && <ChartHoverChip hover={hover} wrapper={plotWrapRef} />}
    </div>
  )
}

interface TrendLinePlotProps {
  readonly view: TrendLineView
  readonly axisWidth: number
  readonly left: number
  readonly right: number
}

/**
 * Takes the margins as separate numbers, so the shallow comparison of `memo` can tell that nothing
 * changed.
 */
const TrendLinePlot = memo(function TrendLinePlot({ view, axisWidth, left, right }: TrendLinePlotProps) {
  const { rows, ticks, tickLabels, domain, isolated, hasPrior } = view
  const labels = rows.map(({ axisLabel }) => axisLabel)
  // The earlier period comes first, so that the current line is painted over it. Each key names a
  // field of a row and also a set in `isolated`, and `as const` lets both be indexed by it.
  const lines = [
    { key: 'prior', opacity: CHART_PRIOR_PERIOD_OPACITY },
    { key: 'value', opacity: 1 },
  ] as const
  return (
    <Plot
      height={TREND_LINE_HEIGHT}
      margins={{ left, right, top: TREND_LINE_TOP_MARGIN, bottom: TREND_LINE_AXIS_HEIGHT }}
    >
      {(area) => {
        // The scales need the area that `Plot` passes in, so they are made inside its render
        // function.
        const placeX = pointPlaceIn(area, rows.length)
        const placeY = valuePlaceIn(area, domain)
        // The earlier group is left out when the series has no comparison. Opacity is set on the
        // group, so a line and its lone points fade alike. The points come from `isolated`, which
        // holds only indices with a number, so the fallback to 0 is there for the types.
        return (
          <>
            <ValueGrid area={area} ticks={ticks} y={placeY} />
            <ValueAxis area={area} ticks={ticks} tickLabels={tickLabels} y={placeY} width={axisWidth} />
            <CategoryAxis
              area={area}
              labels={labels}
              x={placeX}
              gap={TREND_LINE_DAY_OFFSET}
              {...trendLineDayLabels(labels, area.right - area.left)}
            />
            <PlotMarks>
              {lines
                .filter(({ key }) => key === 'value' || hasPrior)
                .map(({ key, opacity }) => (
                  <g key={key} opacity={opacity}>
                    <ValueLine
                      values={rows.map((row) => row[key])}
                      placeX={placeX}
                      placeY={placeY}
                      stroke={CHART_ACCENT}
                      strokeWidth={CHART_AREA_STROKE_WIDTH}
                    />
                    {[...isolated[key]].map((index) => (
                      <TrendLineLonePoint key={index} cx={placeX(index)} cy={placeY(rows[index]?.[key] ?? 0)} />
                    ))}
                  </g>
                ))}
            </PlotMarks>
          </>
        )
      }}
    </Plot>
  )
})

/** Stands where no line can show a value. */
function TrendLineLonePoint({ cx, cy }: { readonly cx: number; readonly cy: number }) {
  // For the values 5, null, 7, null the line has no segment to draw, and these dots are what shows
  // the 5 and the 7.
  return <circle cx={cx} cy={cy} r={TREND_LINE_LONE_POINT_RADIUS} fill={CHART_ACCENT} />
}
