/*
 * Draws rows with dates as bars over a time axis, or says in words why it can't. Raw data is
 * normalized first, and the result picks between the table, a titled note and the card with the
 * bars. The bars are then laid out once as fractions of the plot's width and whole rows. Three
 * layers read that same layout: the SVG plot, the HTML labels and the invisible targets, so they
 * must agree on one row height. The targets report a hover to the timeline, which shows the chip
 * over them.
 */
import { memo, type ReactNode, useMemo, useRef } from 'react'
import { useCoarsePointer } from '../../../../renderer/shared/web/use-coarse-pointer'
import { shownAsTableNote } from '../../contract/chart-fallback'
import { normalizeTimelineSeries, type TimelineBars, type TimelineSeries } from '../../series/timeline/timeline-series'
import { ChartNote } from '../card/card-notes'
import { ChartCard } from '../card/chart-card'
import { ChartFallback } from '../card/chart-fallback'
import { ChartBoxHoverChip } from '../plot/chart-box-hover-chip'
import { CHART_AXIS_FONT_SIZE, CHART_BORDER, CHART_SECONDARY_TEXT } from '../plot/chart-constants'
import type { ChartHover } from '../plot/chip-position'
import { MarkTargets } from '../plot/mark-targets'
import { Plot, PlotMarks } from '../plot/plot'
import { useChartHover } from '../plot/use-chart-hover'
import { type TimelineTick, timelineTickLabels } from './timeline-axis'
import { type DrawnLane, type TimelineDrawing, timelineDrawing } from './timeline-drawing'
import {
  TIMELINE_AXIS_LINE_HEIGHT,
  TIMELINE_ROW_HEIGHT,
  TIMELINE_ROW_HEIGHT_COARSE,
  timelineAxisHeight,
} from './timeline-size'

const TIMELINE_BAR_HEIGHT = 10
const TIMELINE_TICK_LENGTH = 5
/** The narrowest bar, and what a pointer and a finger find of it. */
const LEAST_BAR_WIDTH = 8
/**
 * Used in px for the width alone. The height of a target is that of its row, so with a coarse
 * pointer even the shortest bar gets 44 by 44.
 */
const TIMELINE_MIN_TARGET_WIDTH = 24
const TIMELINE_MIN_TARGET_WIDTH_COARSE = 44

export interface TimelineChartProps {
  readonly title: string
  /**
   * Can have any shape. The normalizer decides whether it holds a timeline.
   */
  readonly data: unknown
  readonly label: string
  readonly start: string
  readonly end: string
  readonly lane?: string | undefined
  /** Shown when the data is no table. */
  readonly table: ReactNode
}

/** What happens when: a bar for each row, from its first day to its last. */
export function TimelineChartView({ title, data, label, start, end, lane, table }: TimelineChartProps) {
  // Depends on the single fields and not on the props object, so a render with the same data and
  // names keeps the series, and with it the memoized drawing further down.
  const series = useMemo(
    () => normalizeTimelineSeries(data, { label, start, end, lane }),
    [data, label, start, end, lane],
  )
  if (!series) return <ChartFallback note={timelineFallbackNoteText()}>{table}</ChartFallback>
  return <TimelineCard title={title} series={series} />
}

function timelineFallbackNoteText(): string {
  return shownAsTableNote("it doesn't hold rows with dates.")
}

/**
 * The two early returns also narrow the type: what is left has bars, which is what the timeline
 * needs.
 */
export function TimelineCard({ title, series }: { readonly title: string; readonly series: TimelineSeries }) {
  if (series.kind === 'refusal') return <ChartNote title={title} message={series.reason} />
  if (series.kind === 'empty') return <ChartNote title={title} message={series.note} />
  return (
    <ChartCard title={title} captions={series.captions}>
      <Timeline series={series} />
    </ChartCard>
  )
}

/**
 * Holds the hover, so it renders again whenever that changes. The plot and the labels get just the
 * drawing and the row height and are memoized, which spares them that work.
 */
function Timeline({ series }: { readonly series: TimelineBars }) {
  const drawing = useMemo(() => timelineDrawing(series), [series])
  const rowHeight = useCoarsePointer() ? TIMELINE_ROW_HEIGHT_COARSE : TIMELINE_ROW_HEIGHT
  // The box also spans the lane names, while the fractions of a hover refer to the plot alone. The
  // chip therefore gets both elements.
  const boxRef = useRef<HTMLDivElement>(null)
  const plotRef = useRef<HTMLDivElement>(null)
  const { hover, setHover } = useChartHover(drawing.bars.map(({ reading }) => reading))
  const { lanes } = drawing
  return (
    <div ref={boxRef} className="relative flex gap-3">
      {lanes.length > 0 && <TimelineLaneLabels lanes={lanes} rowHeight={rowHeight} />}
      <div ref={plotRef} className="relative min-w-0 grow">
        <TimelinePlot drawing={drawing} rowHeight={rowHeight} />
        <TimelineBarLabels drawing={drawing} rowHeight={rowHeight} />
        <TimelineBarTargets drawing={drawing} rowHeight={rowHeight} onHover={setHover} />
      </div>
      {hover && <ChartBoxHoverChip hover={hover} boxRef={boxRef} plotRef={plotRef} />}
    </div>
  )
}

interface TimelineBarTargetsProps extends TimelinePlotProps {
  readonly onHover: (hover: ChartHover | null) => void
}

/**
 * The plot's labels and lane names are hidden from screen readers, so the readings passed on here
 * carry the label, the days and the lane of a bar.
 */
const TimelineBarTargets = memo(function TimelineBarTargets({
  drawing: { bars, rowCount },
  rowHeight,
  onHover,
}: TimelineBarTargetsProps) {
  const leastWidth = useCoarsePointer() ? TIMELINE_MIN_TARGET_WIDTH_COARSE : TIMELINE_MIN_TARGET_WIDTH

  function showBar(index: number) {
    const bar = bars[index]
    if (!bar) return
    // The chip points at the middle of the bar, given as a fraction so that no width has to be
    // measured here. A bar at 0.6 with a width of 0.2 gives 0.7. In row 2, with rows of 34 px, it
    // gets 68 as its upper edge and 102 as its lower one.
    const middle = { x: 0, xFraction: bar.left + bar.width / 2 }
    onHover({ readout: bar.chip, ...middle, y: bar.row * rowHeight, yBelow: (bar.row + 1) * rowHeight })
  }

  /** A short bar's target reaches past both its ends, and not past the plot. */
  function placeOf(index: number) {
    // An index without a bar falls back to zeros, and so to a target of the least width at the top
    // left.
    const { left = 0, width = 0, row = 0 } = bars[index] ?? {}
    const wide = `max(${width * 100}%, ${leastWidth}px)`
    // Centred on the bar first, then clamped. In a plot of 400 px, a bar at 0.98 with a width of
    // 0.01 is 4 px wide and its target 24 px. Centred on 394 that would begin at 382 and end past
    // the plot, so the clamp moves it to 376.
    const start = `calc(${(left + width / 2) * 100}% - ${wide} / 2)`
    return { left: `clamp(0px, ${start}, 100% - ${wide})`, width: wide, top: row * rowHeight, height: rowHeight }
  }

  return (
    <MarkTargets
      className="inset-x-0 top-0"
      style={{ height: rowCount * rowHeight }}
      readings={bars.map(({ reading }) => reading)}
      placeOf={placeOf}
      remembersFocus
      onShow={showBar}
      onHide={() => onHover(null)}
    />
  )
})

interface TimelineLaneLabelsProps {
  readonly lanes: readonly DrawnLane[]
  readonly rowHeight: number
}

/**
 * An item is as tall as all the rows of its lane, which keeps the next name level with its own
 * first row. The name itself takes up one row: with 2 sub-rows of 34 px, the item is 68 px tall
 * and the name sits in the upper half.
 */
function TimelineLaneLabels({ lanes, rowHeight }: TimelineLaneLabelsProps) {
  return (
    <ul aria-hidden className="max-w-24 shrink-0">
      {lanes.map(({ name, color, firstRow, subRows }) => (
        <li key={firstRow} style={{ height: subRows * rowHeight }}>
          <div className="flex items-center gap-1.5 text-secondary type-caption" style={{ height: rowHeight }}>
            <span
              className="size-2 shrink-0 rounded-full"
              style={{ backgroundColor: color.fill, opacity: color.fillOpacity }}
            />
            <span data-tip-cut className="min-w-0 truncate">
              {name}
            </span>
          </div>
        </li>
      ))}
    </ul>
  )
}

interface TimelinePlotProps {
  readonly drawing: TimelineDrawing
  readonly rowHeight: number
}

/** Each label stands over its bar. */
function labelBand(rowHeight: number): number {
  // What is left of a row after the bar and 4 px below it. A row of 34 px has 20 px for the label,
  // then the bar from 20 to 30.
  return rowHeight - TIMELINE_BAR_HEIGHT - 4
}

/**
 * Positions are percentages, so the labels follow the plot's width without a new render. A label
 * that is longer than its room is truncated before it runs into the next bar of the row. Pointers
 * pass through this layer.
 */
const TimelineBarLabels = memo(function TimelineBarLabels({ drawing: { bars }, rowHeight }: TimelinePlotProps) {
  return (
    <div aria-hidden className="pointer-events-none absolute inset-0">
      {bars.map(({ label, row, left, labelRoom }, index) => (
        <div
          // biome-ignore lint/suspicious/noArrayIndexKey: two bars can have one name.
          key={index}
          className="absolute truncate pr-1 text-primary type-caption"
          style={{
            left: `${left * 100}%`,
            maxWidth: `${labelRoom * 100}%`,
            top: row * rowHeight,
            height: labelBand(rowHeight),
            lineHeight: `${labelBand(rowHeight)}px`,
          }}
        >
          {label}
        </div>
      ))}
    </div>
  )
})

/**
 * Here the fractions become px, with the right edge of the plot as its width. Bars get at least 8
 * px, and their start is held back so that this width still fits: in a plot of 400 px, a bar at
 * 0.99 begins at 392 and not at 396. In a plot narrower than 8 px, bars begin at 0.
 */
const TimelinePlot = memo(function TimelinePlot({ drawing, rowHeight }: TimelinePlotProps) {
  const { bars, ticks, rowCount, hasYears } = drawing
  const plotHeight = rowCount * rowHeight
  return (
    <Plot height={plotHeight + timelineAxisHeight(hasYears)}>
      {({ right }) => (
        <>
          <TimelineAxis ticks={ticks} width={right} top={plotHeight} />
          <PlotMarks>
            {bars.map(({ row, left, width, color }, index) => (
              <rect
                // biome-ignore lint/suspicious/noArrayIndexKey: two bars can have one name.
                key={index}
                x={Math.min(left * right, Math.max(0, right - LEAST_BAR_WIDTH))}
                y={row * rowHeight + labelBand(rowHeight)}
                width={Math.max(LEAST_BAR_WIDTH, width * right)}
                height={TIMELINE_BAR_HEIGHT}
                rx={TIMELINE_BAR_HEIGHT / 2}
                {...color}
              />
            ))}
          </PlotMarks>
        </>
      )}
    </Plot>
  )
})

interface TimelineAxisProps {
  readonly ticks: readonly TimelineTick[]
  readonly width: number
  /** Where the plot ends and the axis begins. */
  readonly top: number
}

function TimelineAxis({ ticks, width, top }: TimelineAxisProps) {
  // SVG places text by its baseline, so the font size is added to get the whole line below the
  // tick.
  const firstLine = top + TIMELINE_TICK_LENGTH + CHART_AXIS_FONT_SIZE
  // A line is drawn for every tick, also for one whose label was dropped for lack of room.
  return (
    <g fontSize={CHART_AXIS_FONT_SIZE} fill={CHART_SECONDARY_TEXT}>
      {ticks.map(({ day, fraction }) => (
        <line
          key={day}
          x1={fraction * width}
          x2={fraction * width}
          y1={top}
          y2={top + TIMELINE_TICK_LENGTH}
          stroke={CHART_BORDER}
          shapeRendering="crispEdges"
        />
      ))}
      {timelineTickLabels(ticks, width).map(({ x, label, year }) => (
        <text key={x} x={x} y={firstLine}>
          {label}
          {year && (
            <tspan x={x} dy={TIMELINE_AXIS_LINE_HEIGHT}>
              {year}
            </tspan>
          )}
        </text>
      ))}
    </g>
  )
}
