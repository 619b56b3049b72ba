/*
 * Draws the measures of each category, or one measure split by a second dimension, as parts
 * stacked in columns. Two normalizers lead to the same kind of result, so the card and all below
 * it needn't know which one ran. The card turns a refusal or a series that can't be drawn into a
 * note; otherwise `stackedView` prepares columns, scale and colours. The SVG plot draws them,
 * while targets laid over it report the covered columns, which `Stacks` joins into one hover
 * readout.
 */
import { stack, stackOffsetDiverging } from 'd3-shape'
import { memo, type ReactNode, useMemo, useRef } from 'react'
import type { MeasureAxisSeries, SeriesRefusal } from '../../series/categories/category-series'
import { CHART_READOUT_SEPARATOR } from '../../series/chart-texts'
import { splitChartFallbackNoteText, stackedChartFallbackNoteText } from '../../series/series-fallback-notes'
import { normalizeSplitSeries, splitEmptyStateMessage } from '../../series/splits/split-series'
import type { A2uiStackMode } from '../../series/stacks/stack-modes'
import {
  normalizeStackedMeasureSeries,
  stackedChartEmptyStateMessage,
  stackedSeriesIsDrawable,
} from '../../series/stacks/stacked-series'
import { ChartNote } from '../card/card-notes'
import { ChartCard } from '../card/chart-card'
import { ChartFallback } from '../card/chart-fallback'
import { chartSeriesFill } from '../chart-series-fill'
import { ChartAxisTargets, useChartAxisTargets } from '../plot/axis-targets'
import { ChartHoverChip } from '../plot/chart-hover-chip'
import { ChartMeasureLegend } from '../plot/measure-legend'
import { Plot, PlotMarks, slotPlaceIn, ValueAxis, ValueGrid, valuePlaceIn, ZeroBaseline } from '../plot/plot'
import { SlotAxis } from '../plot/slot-axis'
import { useChartHover } from '../plot/use-chart-hover'
import { type StackedColumn, type StackedView, stackedView } from './stacked-view'

const STACKED_PLOT_HEIGHT = 180
const STACKED_AXIS_HEIGHT = 20
const STACKED_TOP_MARGIN = 8
/** For the text of a value axis, in px. */
const SHARE_LABEL_ROOM = 48
/** The part of each slot that stays free between two columns. */
const COLUMN_GAP = 0.25

export interface StackedBarChartProps {
  readonly title: string
  readonly source: string
  readonly data: unknown
  readonly measures: readonly string[]
  readonly mode: A2uiStackMode
  readonly groupBy: string
  /** Splits the one measure by this dimension. */
  readonly seriesBy?: string | undefined
  /** Shown when the data can't be stacked. */
  readonly table: ReactNode
}

/** Parts on top of each other, for each category or period. */
export function StackedBarChartView(props: StackedBarChartProps) {
  const { title, source, data, measures, mode, groupBy, seriesBy, table } = props
  // A split uses the first measure alone; further ones are ignored when `seriesBy` is set.
  const [measure = ''] = measures
  const result = useMemo(
    () =>
      seriesBy
        ? normalizeSplitSeries({ source, data, metric: measure, bucket: groupBy, seriesBy, mode })
        : normalizeStackedMeasureSeries(source, data, measures, mode, groupBy),
    [source, data, measures, measure, mode, groupBy, seriesBy],
  )
  // The note has to match the normalizer that ran, hence the same test of `seriesBy`.
  if (!result) {
    const note = seriesBy ? splitChartFallbackNoteText() : stackedChartFallbackNoteText()
    return <ChartFallback note={note}>{table}</ChartFallback>
  }
  // A new function on each render, which costs nothing: the card's memo doesn't depend on it.
  const emptyMessage = (series: MeasureAxisSeries) =>
    seriesBy ? splitEmptyStateMessage(measure, seriesBy) : stackedChartEmptyStateMessage(measures, series)
  return <StackedBarCard title={title} result={result} mode={mode} emptyMessage={emptyMessage} />
}

interface StackedBarCardProps {
  readonly title: string
  readonly result: MeasureAxisSeries | SeriesRefusal
  readonly mode: A2uiStackMode
  readonly emptyMessage: (result: MeasureAxisSeries) => string
}

export function StackedBarCard({ title, result, mode, emptyMessage }: StackedBarCardProps) {
  // Stands before the early returns because React needs the same hooks in each render. It is null
  // for a refusal too.
  const view = useMemo(() => (stackedSeriesIsDrawable(result) ? stackedView(result, mode) : null), [result, mode])
  // Must come before the test of `view`: a refusal has no view either, and its reason would give
  // way to the empty message.
  if (result.kind === 'refusal') return <ChartNote title={title} message={result.reason} />
  if (!view) return <ChartNote title={title} message={emptyMessage(result)} />
  return (
    <ChartCard title={title} captions={view.notes}>
      <ChartMeasureLegend series={view.series} colourSlots={view.colourSlots} className="mb-3" />
      <Stacks view={view} />
    </ChartCard>
  )
}

function Stacks({ view }: { readonly view: StackedView }) {
  const { columns, scale } = view
  const wrapper = useRef<HTMLDivElement>(null)
  // Keeps one array while only the hover changes, so that code comparing it by identity sees no
  // change.
  const readings = useMemo(() => columns.map(({ reading }) => reading), [columns])
  const { hover, setHover, clearHover } = useChartHover(readings)
  const { targets, onKeyDown } = useChartAxisTargets()

  // One target can cover several neighbouring columns. Their readouts are joined, and the chip
  // points at the middle of the group: two columns from index 3 of 12 give (3 + 1) / 12, a third
  // of the way.
  function show(covered: readonly StackedColumn[], start: number) {
    const readout = covered.map((column) => column.readout).join(CHART_READOUT_SEPARATOR)
    const xFraction = (start + covered.length / 2) / Math.max(1, columns.length)
    // The chip's y is 0 whatever the height of the columns; across, the fraction counts from the
    // right of the value axis.
    setHover({ readout, x: 0, y: 0, xFraction, xInset: scale.width })
  }

  return (
    <div ref={wrapper} className="relative">
      <StackedPlot view={view} />
      <ChartAxisTargets
        rows={columns}
        readings={readings}
        height={STACKED_PLOT_HEIGHT - STACKED_AXIS_HEIGHT}
        leftInset={scale.width}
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
 * Parts are keyed by their index, which picks the size in each column and the entry in
 * `colourSlots`, so both must keep one order. The stack gives a low and a high bound for each
 * part, also below zero, and the first index runs over parts, the second over columns.
 */
const StackedPlot = memo(function StackedPlot({
  view: { columns, colourSlots, scale },
}: {
  readonly view: StackedView
}) {
  // Parts below zero hang under it.
  const parts = stack<StackedColumn, number>()
    .keys([...colourSlots.keys()])
    .value(({ sizes }, part) => sizes[part] ?? 0)
    .offset(stackOffsetDiverging)([...columns])
  // The left margin equals the inset of the targets in `Stacks`, and the bottom one is the height
  // they leave free, so targets and columns line up.
  const margins = { left: scale.width, top: STACKED_TOP_MARGIN, bottom: STACKED_AXIS_HEIGHT }
  return (
    <Plot height={STACKED_PLOT_HEIGHT} margins={margins}>
      {(area) => {
        const x = slotPlaceIn(area, columns.length)
        const y = valuePlaceIn(area, scale.domain)
        // In an area of 400 px, 8 columns have slots of 50 px and are 37.5 px wide. `x` gives the
        // middle of a slot, so half the width is taken off below.
        const width = ((area.right - area.left) / columns.length) * (1 - COLUMN_GAP)
        return (
          <>
            <ValueGrid area={area} ticks={scale.ticks} y={y} />
            {/* Shares are never shortened: "100%" just fits. */}
            <ValueAxis area={area} {...scale} y={y} width={Math.max(scale.width, SHARE_LABEL_ROOM)} />
            <SlotAxis area={area} labels={columns.map(({ label }) => label)} />
            {scale.domain[0] < 0 && <ZeroBaseline area={area} y={y} />}
            <PlotMarks>
              {parts.map((segments) =>
                segments.map(([low, high], column) => (
                  <StackedBarSegment
                    // biome-ignore lint/suspicious/noArrayIndexKey: two columns can have one name.
                    key={column}
                    x={x(column) - width / 2}
                    width={width}
                    top={y(high)}
                    bottom={y(low)}
                    slot={colourSlots[segments.key] ?? segments.key}
                  />
                )),
              )}
            </PlotMarks>
          </>
        )
      }}
    </Plot>
  )
})

interface StackedBarSegmentProps {
  readonly x: number
  readonly width: number
  /**
   * Px from the top, where y grows downwards: `top` is the smaller number, also for parts below
   * zero.
   */
  readonly top: number
  readonly bottom: number
  readonly slot: number
}

/** The smallest part is still seen. */
function StackedBarSegment({ x, width, top, bottom, slot }: StackedBarSegmentProps) {
  // A part of size zero has equal bounds. It has to leave here, since the minimum height below
  // would draw it as a line of 1 px; a part 0.3 px high does get that 1 px.
  if (top === bottom) return null
  const { fill, fillOpacity } = chartSeriesFill(slot)
  return (
    <rect
      x={x}
      y={top}
      width={Math.max(0, width)}
      height={Math.max(1, bottom - top)}
      fill={fill}
      fillOpacity={fillOpacity}
    />
  )
}
