/*
 * Draws lines over a date axis, with a legend, captions and a chip on hover. LineChart reads the
 * data into a series, and LineCard answers with a note if that is a refusal or can't be drawn.
 * Otherwise it derives one LineView, which the legend, the plot and the hover targets all read, so
 * they agree on rows, scales and insets. The hover position is the only state, held in Lines, and
 * the plot is memoised on the view so that moving the pointer doesn't redraw it.
 */
import { memo, type PointerEvent, type ReactNode, useCallback, useMemo, useRef, useState } from 'react'
import type { MeasureAxisSeries, MeasureSeries, SeriesRefusal } from '../../series/categories/category-series'
import { isKlaviyoClientSplit } from '../../series/lines/klaviyo-client-series'
import {
  blankDateNote,
  isLineTotalSeries,
  lineChartEmptyStateMessage,
  lineChartNotes,
  lineSeriesIsDrawable,
  lineTruncationNote,
  normalizeLineMeasureSeries,
} from '../../series/lines/line-series'
import type { A2uiLineMeasureFormat } from '../../series/lines/line-words'
import { lineChartFallbackNoteText } from '../../series/series-fallback-notes'
import { isShopifyOrdersStoreSplit } from '../../series/stores/store-series'
import { inProgressWeekOf, wholeWeekNotes } from '../../series/weeks/whole-weeks'
import { ChartNote } from '../card/card-notes'
import { ChartCard } from '../card/chart-card'
import { ChartFallback } from '../card/chart-fallback'
import { ChartFootnotes } from '../card/chart-footnotes'
import { chartSeriesFill } from '../chart-series-fill'
import { ChartAxisTargets, useChartAxisTargets } from '../plot/axis-targets'
import { CHART_AREA_STROKE_WIDTH, CHART_TOTAL_SERIES_DASH, CHART_TOTAL_SERIES_STROKE } from '../plot/chart-constants'
import { ChartHoverChip } from '../plot/chart-hover-chip'
import { ChartMeasureLegend } from '../plot/measure-legend'
import {
  CategoryAxis,
  Plot,
  type PlotArea,
  PlotMarks,
  pointPlaceIn,
  slotPlaceIn,
  ValueAxis,
  ValueGrid,
  ValueLine,
  valuePlaceIn,
  ZeroBaseline,
} from '../plot/plot'
import { SlotAxis } from '../plot/slot-axis'
import {
  TREND_LINE_AXIS_HEIGHT,
  TREND_LINE_DAY_OFFSET,
  trendLineDayLabels,
  trendLineNearestIndex,
} from '../trends/trend-line-format'
import {
  type LineHoverPosition,
  type LineRow,
  type LineView,
  lineHoverAnchor,
  lineView,
  sameLineHoverAt,
} from './line-view'

const LINE_PLOT_HEIGHT = 180
/** Many lines need more room. */
const STORE_PLOT_HEIGHT = 240
const LINE_TOP_MARGIN = 8
/**
 * The ring of a week in progress has twice this radius.
 */
const LINE_POINT_RADIUS = 2
const STORE_LINE_STROKE_WIDTH = 1.5
const STORE_TOTAL_LINE_STROKE_WIDTH = 2
/**
 * Matched to the series by place: the first line reads on the left scale, the second on the right.
 */
const LINE_SCALE_SIDES = ['left', 'right'] as const

export interface LineChartProps {
  readonly title: string
  readonly source: string
  readonly data: unknown
  readonly measures: readonly string[]
  readonly groupBy: string
  readonly formats?: Readonly<Record<string, A2uiLineMeasureFormat>> | undefined
  /** Shown when the data can't be drawn as lines. */
  readonly table: ReactNode
}

/** Several measures over time, or one measure of each store or client. */
export function LineChart({ title, source, data, measures, groupBy, formats, table }: LineChartProps) {
  // Compared by identity, so a caller that passes a new measures or formats object on each render
  // has the series, and the view after it, computed again.
  const result = useMemo(
    () => normalizeLineMeasureSeries(source, data, measures, groupBy, undefined, formats),
    [source, data, measures, groupBy, formats],
  )
  // Only a missing result falls back to the table. A refusal goes on to LineCard, which shows its
  // reason.
  if (!result) return <ChartFallback note={lineChartFallbackNoteText()}>{table}</ChartFallback>
  // A refusal and a series with omitted dates both count as not drawing every week.
  const drawsEveryWeek = result.kind === 'series' && result.omitted === 0
  return (
    <LineCard
      title={title}
      result={result}
      measures={measures}
      inProgressWeek={inProgressWeekOf(data)}
      isSplit={isShopifyOrdersStoreSplit(source, data) || isKlaviyoClientSplit(source, data)}
      notes={[...lineChartNotes(source, data, measures), ...wholeWeekNotes(data, { drawsEveryWeek })]}
    />
  )
}

interface LineCardProps {
  readonly title: string
  readonly result: MeasureAxisSeries | SeriesRefusal
  readonly measures: readonly string[]
  readonly inProgressWeek?: string | null
  readonly isSplit?: boolean
  readonly notes?: readonly string[]
}

/**
 * Takes a finished result, so a caller with a series of its own can use it without LineChart. The
 * defaults mean no week in progress and no split.
 */
export function LineCard({
  title,
  result,
  measures,
  inProgressWeek = null,
  isSplit = false,
  notes = [],
}: LineCardProps) {
  // Keeps the same view object while its inputs stay the same, which the memo of LinePlot and the
  // hover in Lines depend on. It stands above the early returns because hooks must run on every
  // render.
  const view = useMemo(
    () => (lineSeriesIsDrawable(result) ? lineView(result, { inProgressWeek, isSplit }) : null),
    [result, inProgressWeek, isSplit],
  )
  // Comes before the check on view, which is null for a refusal as well and would give the message
  // for an empty chart.
  if (result.kind === 'refusal') return <ChartNote title={title} message={result.reason} />
  if (!view) return <ChartNote title={title} message={lineChartEmptyStateMessage(measures, result)} notes={notes} />
  const { labels, omitted, axisCut } = result
  // The total is put together from both parts: 26 labels drawn and 4 omitted are told as 26 of 30.
  const captions = [
    omitted > 0 ? lineTruncationNote(labels.length, labels.length + omitted, axisCut) : null,
    blankDateNote(view.blankDates),
  ]
  return (
    <ChartFootnotes lines={notes}>
      <ChartCard title={title} captions={captions}>
        <LineChartLegend view={view} />
        <Lines view={view} />
      </ChartCard>
    </ChartFootnotes>
  )
}

/**
 * On two scales each name also says which side to read it on, as in "Visits (left scale)". A total
 * gets a dash as its swatch, to match its dashed line.
 */
function LineChartLegend({ view: { mode, series } }: { readonly view: LineView }) {
  const named = series.map(({ measure }, index) => {
    return {
      measure: mode === 'two-scales' ? lineScaleLegendName(measure, LINE_SCALE_SIDES[index] ?? 'left') : measure,
    }
  })
  const shapes = series.map((line) => (isLineTotalSeries(line) ? 'dash' : 'dot'))
  return <ChartMeasureLegend series={named} swatchShapes={shapes} className="mb-3" />
}

function lineScaleLegendName(measure: string, side: (typeof LINE_SCALE_SIDES)[number]): string {
  return `${measure} (${side} scale)`
}

/**
 * Holds the hover for pointer and keys alike. In plain mode the axis targets open it; in the other
 * modes the wrapper follows the pointer and picks the nearest date.
 */
function Lines({ view }: { readonly view: LineView }) {
  const { mode, rows, readings, plotLeft, plotRight } = view
  const wrapper = useRef<HTMLDivElement>(null)
  const [position, setPosition] = useState<LineHoverPosition | null>(null)
  // Only the position is stored, and the anchor is worked out again from the current view. New
  // data thus changes the chip's content without another pointer move.
  const hover = useMemo(() => position && lineHoverAnchor(view, position), [view, position])
  // Setting state while rendering makes React render again at once. The test on position ends
  // that, since it is null the second time.
  if (position && !hover) setPosition(null) // Its dates are gone.
  // Stable across renders, as it is handed down to the targets.
  const clearHover = useCallback(() => setPosition(null), [])
  const { targets, onKeyDown } = useChartAxisTargets()
  const followsPointer = mode !== 'plain'

  function show(covered: readonly LineRow[], start: number) {
    // The labels and the count of rows are kept beside the start, so that a position can be
    // checked against a view that has changed since.
    const next = { start, labels: covered.map(({ label }) => label), count: rows.length }
    // Returning the last object lets React skip the render. Pointer moves come in far greater
    // number than changes of date.
    setPosition((last) => (sameLineHoverAt(last, next) ? last : next))
  }

  function onPointerMove({ clientX, currentTarget }: PointerEvent) {
    // Measured on the wrapper, which has the handler, and not on the element under the pointer.
    // clientX - left is then the distance from the chart's own edge.
    const { left, width } = currentTarget.getBoundingClientRect()
    const index = trendLineNearestIndex(clientX - left, width, plotLeft, plotRight, rows.length)
    // A wrapper without width has no nearest date. The slice passes a list of one row, the form in
    // which the axis targets also report.
    if (width > 0) show(rows.slice(index, index + 1), index)
  }

  return (
    <div
      ref={wrapper}
      className="relative"
      onPointerMove={followsPointer ? onPointerMove : undefined}
      onPointerLeave={clearHover}
    >
      <LinePlot view={view} />
      <ChartAxisTargets
        rows={rows}
        readings={readings}
        height={plotHeight(view) - TREND_LINE_AXIS_HEIGHT}
        leftInset={plotLeft}
        rightInset={plotRight}
        edgeAligned={followsPointer}
        hoverOpens={!followsPointer}
        targets={targets}
        onEnter={show}
        onLeave={clearHover}
        onKeyDown={onKeyDown}
      />
      {hover && <ChartHoverChip hover={hover} wrapper={wrapper} />}
    </div>
  )
}

/**
 * Shared by the plot and the axis targets. If the two differed, the targets would no longer cover
 * the drawn area.
 */
function plotHeight({ mode }: LineView): number {
  return mode === 'stores' ? STORE_PLOT_HEIGHT : LINE_PLOT_HEIGHT
}

/**
 * Takes nothing but the view, so a change of hover in Lines leaves it alone. Passing the hover in
 * here would redraw every line and point with each new date.
 */
const LinePlot = memo(function LinePlot({ view }: { readonly view: LineView }) {
  const { mode, rows, series, scales, plotLeft, plotRight } = view
  // With a single scale, right is undefined, and all lines and the grid use the left one.
  const [left, right] = scales
  const labels = rows.map(({ axisLabel }) => axisLabel)
  const margins = { left: plotLeft, right: plotRight, top: LINE_TOP_MARGIN, bottom: TREND_LINE_AXIS_HEIGHT }
  return (
    <Plot height={plotHeight(view)} margins={margins}>
      {(area) => {
        // Has to go with the axis chosen below: SlotAxis for slots, DateAxis for points. Mixed up,
        // the labels would not stand under their points.
        const placeX = mode === 'plain' ? slotPlaceIn(area, rows.length) : pointPlaceIn(area, rows.length)
        const y = valuePlaceIn(area, left.domain)
        return (
          <>
            <ValueGrid area={area} ticks={left.ticks} y={y} />
            <ValueAxis area={area} {...left} y={y} />
            {right && <ValueAxis area={area} {...right} y={valuePlaceIn(area, right.domain)} side="right" />}
            {mode === 'plain' ? <SlotAxis area={area} labels={labels} /> : <DateAxis area={area} labels={labels} />}
            {left.domain[0] < 0 && <ZeroBaseline area={area} y={y} />}
            <PlotMarks>
              {series.map((line, index) => (
                <SeriesLine
                  // biome-ignore lint/suspicious/noArrayIndexKey: two stores can have one name.
                  key={index}
                  line={line}
                  index={index}
                  rows={rows}
                  isStore={mode === 'stores'}
                  placeX={placeX}
                  placeY={valuePlaceIn(area, (index === 1 && right ? right : left).domain)}
                />
              ))}
            </PlotMarks>
          </>
        )
      }}
    </Plot>
  )
})

/**
 * Places its labels with the same pointPlaceIn as the lines, and passes the width of the plot area
 * on for the choice of day labels.
 */
function DateAxis({ area, labels }: { readonly area: PlotArea; readonly labels: readonly string[] }) {
  return (
    <CategoryAxis
      area={area}
      labels={labels}
      x={pointPlaceIn(area, labels.length)}
      gap={TREND_LINE_DAY_OFFSET}
      {...trendLineDayLabels(labels, area.right - area.left)}
    />
  )
}

/**
 * placeX takes a place in rows, and placeY a value on the scale this line belongs to. The line
 * itself doesn't know which side that is.
 */
interface SeriesLineProps {
  readonly line: MeasureSeries
  readonly index: number
  readonly rows: readonly LineRow[]
  readonly isStore: boolean
  readonly placeX: (index: number) => number
  readonly placeY: (value: number) => number
}

/**
 * Draws the line first and its points after, so that the points lie on top. A total has its own
 * stroke, dash and width and stays fully opaque, while other lines take fill and opacity from
 * their place in the series.
 */
function SeriesLine({ line, index, rows, isStore, placeX, placeY }: SeriesLineProps) {
  const isTotal = isLineTotalSeries(line)
  const { fill, fillOpacity } = chartSeriesFill(index)
  const colour = isTotal ? CHART_TOTAL_SERIES_STROKE : fill
  const width = isStore ? STORE_LINE_STROKE_WIDTH : CHART_AREA_STROKE_WIDTH
  // Nulls stay in the list, so that a place here is also the place in rows. They get no point,
  // whereas a 0 does.
  const values = line.slices.map(({ value }) => value)
  return (
    <g opacity={isTotal ? 1 : fillOpacity}>
      <ValueLine
        values={values}
        placeX={placeX}
        placeY={placeY}
        stroke={colour}
        strokeWidth={isTotal ? STORE_TOTAL_LINE_STROKE_WIDTH : width}
        strokeDasharray={isTotal ? CHART_TOTAL_SERIES_DASH : undefined}
      />
      {values.map(
        (value, place) =>
          value !== null && (
            <LinePoint
              // biome-ignore lint/suspicious/noArrayIndexKey: a point is its place.
              key={place}
              cx={placeX(place)}
              cy={placeY(value)}
              colour={colour}
              inProgress={rows[place]?.inProgress ?? false}
            />
          ),
      )}
    </g>
  )
}

interface LinePointProps {
  readonly cx: number
  readonly cy: number
  readonly colour: string
  readonly inProgress: boolean
}

/** A week that isn't over is a ring. */
function LinePoint({ cx, cy, colour, inProgress }: LinePointProps) {
  // The ring below is filled with the surface colour, which hides the line running through it and
  // leaves the middle looking open. Its radius is 2 * 2 = 4.
  if (!inProgress) return <circle cx={cx} cy={cy} r={LINE_POINT_RADIUS} fill={colour} />
  return (
    <circle
      cx={cx}
      cy={cy}
      r={2 * LINE_POINT_RADIUS}
      fill="var(--surface)"
      stroke={colour}
      strokeWidth={CHART_AREA_STROKE_WIDTH}
    />
  )
}
