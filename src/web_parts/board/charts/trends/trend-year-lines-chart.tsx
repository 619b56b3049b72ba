/*
 * Draws a series and its comparison as two lines with end markers, an axis on two sides and a
 * hover chip. The hook turns the series into a view, then takes the axis width from that view's
 * tick labels. Both go to the plot and to the targets laid over it, which have to share the same
 * insets to line up. Entering a target turns the covered rows into a chip position, and leaving it
 * clears the chip. The plot is memoised apart from the hover state, so a moving pointer redraws
 * the chip and not the lines.
 */
import { memo, useMemo, useRef } from 'react'
import type { TrendSeries } from '../../series/trends/trend-series'
import { chartSeriesFill } from '../chart-series-fill'
import { ChartAxisTargets, useChartAxisTargets } from '../plot/axis-targets'
import { CHART_ZERO_BASELINE_DASH } from '../plot/chart-constants'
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
import { useMockProportionHeight } from '../plot/use-mock-proportion-height'
import { trendLineDayLabels } from './trend-line-format'
import {
  TREND_YEAR_PLOT_RIGHT_MARGIN,
  type TrendYearLinesView,
  type TrendYearRow,
  trendYearHoverAnchor,
  trendYearLinesView,
} from './trend-year-lines'
import {
  TREND_YEAR_LINES,
  TREND_YEAR_LINES_HEIGHT,
  TREND_YEAR_SHAPES,
  TREND_YEAR_SLOTS,
  TrendYearLinesFrame,
} from './trend-year-lines-frame'

/**
 * Used twice: as the plot's bottom margin and as the amount taken off the height of the targets.
 * The two uses have to agree, or the targets would no longer end where the plot area ends.
 */
const TREND_YEAR_LINES_AXIS_HEIGHT = 22
const TREND_YEAR_LINES_TOP_MARGIN = 8
const TREND_YEAR_LINE_STROKE_WIDTH = 2
const TREND_YEAR_END_DOT_RADIUS = 4
/**
 * Rings are painted in the surface colour instead of being left unfilled, so that the end of the
 * line beneath doesn't show through.
 */
const TREND_YEAR_RING_FILL = 'var(--surface)'
const TREND_YEAR_RING_WIDTH = 2

function useTrendYearLines(series: TrendSeries) {
  // Today is the UTC day, read when the memo runs, so the names of the lines stay put until the
  // series object changes.
  const view = useMemo(() => trendYearLinesView(series, new Date().toISOString().slice(0, 10)), [series])
  const axisWidth = useMemo(() => valueAxisWidth(view?.tickLabels ?? []), [view])
  const plotWrapRef = useRef<HTMLDivElement>(null)
  const plotHeight = useMockProportionHeight(plotWrapRef, view !== null, TREND_YEAR_LINES_HEIGHT)
  const readings = useMemo(() => view?.rows.map(({ reading }) => reading) ?? [], [view])
  const { hover, setHover, clearHover } = useChartHover(readings)
  const onPeriodEnter = (covered: readonly TrendYearRow[], start: number) =>
    setHover(trendYearHoverAnchor(covered, start, view?.rows.length ?? 1, axisWidth))
  const targets = useChartAxisTargets()
  return { view, axisWidth, plotWrapRef, plotHeight, readings, hover, clearHover, onPeriodEnter, ...targets }
}

/** This year and last year as two lines, over a value axis and the periods. */
export function TrendYearLinesChart({ series }: { readonly series: TrendSeries }) {
  const { view, axisWidth, plotWrapRef, plotHeight, readings, hover, clearHover, onPeriodEnter, targets, onKeyDown } =
    useTrendYearLines(series)
  // Stands after the hook call, since React needs the same hooks to run on each render, with or
  // without a comparison.
  if (!view) return null
  return (
    <TrendYearLinesFrame names={view.names} plotWrapRef={plotWrapRef}>
      <TrendYearPlot view={view} height={plotHeight} axisWidth={axisWidth} />
      <ChartAxisTargets
        rows={view.rows}
        readings={readings}
        height={plotHeight - TREND_YEAR_LINES_AXIS_HEIGHT}
        leftInset={axisWidth}
        rightInset={TREND_YEAR_PLOT_RIGHT_MARGIN}
        edgeAligned
        targets={targets}
        onEnter={onPeriodEnter}
        onLeave={clearHover}
        onKeyDown={onKeyDown}
      />
      {hover && <ChartHoverChip hover={hover} wrapper={plotWrapRef} />}
    </TrendYearLinesFrame>
  )
}

interface TrendYearPlotProps {
  readonly view: TrendYearLinesView
  readonly height: number
  readonly axisWidth: number
}

/**
 * The memo holds because the view comes from useMemo and the other two props are numbers. A prop
 * built anew on each render would redraw the plot with each hover.
 */
const TrendYearPlot = memo(function TrendYearPlot({ view, height, axisWidth }: TrendYearPlotProps) {
  const { rows, ticks, tickLabels, domain } = view
  const margins = {
    left: axisWidth,
    right: TREND_YEAR_PLOT_RIGHT_MARGIN,
    top: TREND_YEAR_LINES_TOP_MARGIN,
    bottom: TREND_YEAR_LINES_AXIS_HEIGHT,
  }
  const labels = rows.map(({ axisLabel }) => axisLabel)
  return (
    <Plot height={height} margins={margins}>
      {(area) => {
        const placeX = pointPlaceIn(area, rows.length)
        // Grid, axis, lines and end dots share these two placing functions, so a dot lands on the
        // last point of its own line.
        const placeY = valuePlaceIn(area, domain)
        return (
          <>
            <ValueGrid area={area} ticks={ticks} y={placeY} />
            <ValueAxis area={area} ticks={ticks} tickLabels={tickLabels} y={placeY} width={axisWidth} />
            <CategoryAxis
              area={area}
              labels={labels}
              x={placeX}
              {...trendLineDayLabels(labels, area.right - area.left)}
            />
            <PlotMarks>
              {TREND_YEAR_LINES.map((key) => {
                const { fill, fillOpacity } = chartSeriesFill(TREND_YEAR_SLOTS[key])
                // Missing values of last year stay in the array as null, so that the later ones
                // keep the position of their own period.
                return (
                  <ValueLine
                    key={key}
                    values={rows.map((row) => row[key])}
                    placeX={placeX}
                    placeY={placeY}
                    stroke={fill}
                    strokeOpacity={fillOpacity}
                    strokeWidth={TREND_YEAR_LINE_STROKE_WIDTH}
                  />
                )
              })}
              {TREND_YEAR_LINES.map((key) => {
                // The dots get a second pass, because later SVG elements paint over earlier ones:
                // in a single pass, last year's line could cross this year's dot. The template
                // builds "thisYearEnd" or "lastYearEnd", so the line keys and these fields have to
                // keep matching names.
                const end = view[`${key}End`]
                // An end of -1 finds no row, and then no dot is drawn. With values 10, 20, 30 and
                // priors 8, null, null the ends are 2 and 0, so the dots stand on the third and
                // the first period.
                const row = rows[end]
                const value = row?.[key] ?? null
                if (!row || value === null) return null
                return (
                  <TrendYearEndDot
                    key={key}
                    cx={placeX(end)}
                    cy={placeY(value)}
                    slot={TREND_YEAR_SLOTS[key]}
                    shape={TREND_YEAR_SHAPES[key]}
                    inProgress={row.inProgress}
                  />
                )
              })}
            </PlotMarks>
          </>
        )
      }}
    </Plot>
  )
})

interface TrendYearEndDotProps {
  readonly cx: number
  readonly cy: number
  readonly slot: number
  readonly shape: 'dot' | 'ring'
  readonly inProgress: boolean
}

/** A line whose last period isn't over never ends in a solid dot. */
function TrendYearEndDot({ cx, cy, slot, shape, inProgress }: TrendYearEndDotProps) {
  const { fill, fillOpacity } = chartSeriesFill(slot)
  if (shape === 'dot' && !inProgress) {
    return <circle cx={cx} cy={cy} r={TREND_YEAR_END_DOT_RADIUS} fill={fill} fillOpacity={fillOpacity} />
  }
  // Last year gets a solid outline, whether or not the period is in progress. This year comes here
  // only while its last period is running, and the dashes tell its ring from last year's.
  return (
    <circle
      cx={cx}
      cy={cy}
      r={TREND_YEAR_END_DOT_RADIUS}
      fill={TREND_YEAR_RING_FILL}
      stroke={fill}
      strokeOpacity={fillOpacity}
      strokeWidth={TREND_YEAR_RING_WIDTH}
      strokeDasharray={shape === 'dot' ? CHART_ZERO_BASELINE_DASH : undefined}
    />
  )
}
