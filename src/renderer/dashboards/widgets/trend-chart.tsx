/*
 * Draws a trend as bars, a line or an area, with an optional comparison series, and reads out the
 * period nearest to the pointer. The measured width and the widget go through plotOf, which works
 * out every position once; the drawing, the grid and the pointer layer all read that one plot, so
 * they agree on where a period stands. The pointer's period is state of the upper layer, and the
 * chart itself learns no more than whether there is a pointer. The svgs are hidden from screen
 * readers, which get a table instead.
 */
import { memo, type PointerEvent, useMemo, useState } from 'react'
import type { DashboardWidget } from '../../../bridge/dashboards/dashboards'
import { cx } from '../../shared/cx'
import { SERIES_TEXT, seriesAt } from '../../shared/series-colors'
import { DASHBOARDS_COPY } from '../dashboards-copy'
import { axisLabel, chartAxis, labelIndexes, linePath, longestLabelWidth, xLabelWidth, xOf, yOf } from './chart-axis'
import { useWidth } from './use-width'
import { ChartTable, Legend } from './widget-parts'

const HEIGHT = 220
/** On the left, longer labels take more. */
const MARGIN = { left: 52, right: 12, top: 10, bottom: 28 }
/**
 * Between the tick labels and the plot; plotOf reserves it and Grid draws with it.
 */
const TICK_GAP = 8
const NO_VALUE = '—'
const LINE = {
  fill: 'none',
  stroke: 'currentColor',
  strokeWidth: 2.5,
  strokeLinejoin: 'round',
  strokeLinecap: 'round',
} as const

type Trend = Extract<DashboardWidget, { kind: 'trend' }>
type Plot = ReturnType<typeof plotOf>

export function TrendChart({ widget }: { widget: Trend }) {
  const [ref, width] = useWidth()
  const [isHovered, setIsHovered] = useState(false)
  // Memoized for its identity too: Drawing is wrapped in memo and skips a render when it gets the
  // same plot.
  const plot = useMemo(() => plotOf(widget, width), [widget, width])
  const { comparison } = widget
  return (
    <div className="relative grid min-w-0 grid-cols-1 gap-2">
      <div ref={ref} className="min-h-4.5">
        {comparison && (
          <Legend
            items={[
              { label: comparison.currentLabel ?? DASHBOARDS_COPY.thisPeriod, position: 0 },
              { label: comparison.label, position: 1 },
            ]}
          />
        )}
      </div>
      <Drawing widget={widget} plot={plot} isFaded={isHovered && widget.style === 'bars'} />
      <Readout widget={widget} plot={plot} onHover={setIsHovered} />
      <PointsTable {...widget} />
    </div>
  )
}

type DrawingProps = { readonly widget: Trend; readonly plot: Plot }

/** Lies over the drawing in a layer of its own, so that nothing else is laid out or painted while the pointer moves. */
function Readout({ widget, plot, onHover }: DrawingProps & { readonly onHover: (isHovered: boolean) => void }) {
  const [hovered, setHovered] = useState<number | null>(null)
  // An index left from a longer series finds nothing here, and the readout then stays away instead
  // of failing.
  const point = hovered === null ? undefined : widget.points[hovered]
  const compared = hovered === null ? undefined : widget.comparison?.points[hovered]
  const guideX = hovered === null ? undefined : plot.xs[hovered]

  function onPointerMove({ clientX, currentTarget }: PointerEvent<SVGSVGElement>) {
    // The svg has no viewBox, so pixels from its left edge are the same units as plot.xs.
    setHovered(nearest(plot.xs, clientX - currentTarget.getBoundingClientRect().left))
    // Repeated on each move, but setting the same value again doesn't redraw the chart. For lines
    // and areas isFaded stays false, so even the first move leaves Drawing alone.
    onHover(true)
  }
  function onPointerLeave() {
    setHovered(null)
    onHover(false)
  }
  // The layer lets the pointer through and its svg takes it back. That svg sits at the bottom,
  // where it covers the drawing, because the table below is visually hidden and takes no room.
  return (
    <div className="pointer-events-none absolute inset-0 will-change-transform contain-strict">
      {point && (
        <span aria-hidden className="absolute end-0 top-0 bg-surface ps-3 text-end tabular-nums type-caption">
          {point.label}: {point.display}
          {compared?.display && ` · ${compared.display}`}
        </span>
      )}
      <svg
        aria-hidden
        width={plot.width}
        height={HEIGHT}
        {...{ onPointerMove, onPointerLeave }}
        className="pointer-events-auto absolute start-0 bottom-0 touch-pan-y"
      >
        {hovered !== null && widget.style === 'bars' && (
          <g className={seriesAt(SERIES_TEXT, 0)}>
            <Bar plot={plot} index={hovered} />
          </g>
        )}
        {guideX !== undefined && (
          <line x1={guideX} x2={guideX} y1={plot.top} y2={plot.bottom} className="stroke-edge" />
        )}
      </svg>
    </div>
  )
}

/** Where everything stands. The i-th comparison point belongs to the i-th period; one beyond the last has none. */
function plotOf({ points, comparison, style, scale, currency }: Trend, width: number) {
  const compared = comparison?.points.slice(0, points.length) ?? []
  // Both series share one axis, and null comparison values are dropped. Points 1 and 2 against 3
  // and null give ticks from 0 to 3.
  const axis = chartAxis([...points.map(({ value }) => value), ...compared.flatMap(({ value }) => value ?? [])])
  const ticks = axis.ticks.map((value) => ({ value, label: axisLabel(value, { scale, currency }) }))
  // Seven characters still fit the margin of 52 (43.4 + 8); ten need 70.
  const left = Math.max(MARGIN.left, longestLabelWidth(ticks.map(({ label }) => label)) + TICK_GAP)
  // Keeps the plot at least 1 px wide. At a width of 40 the right edge would otherwise be 28, left
  // of the left one, and the bars would get a negative width.
  const right = Math.max(left + 1, width - MARGIN.right)
  const top = MARGIN.top
  const bottom = HEIGHT - MARGIN.bottom
  const slot = (right - left) / Math.max(points.length, 1)
  // Bars stand in the middle of their slots, while a line runs from edge to edge. Two periods at a
  // width of 560 stand at 176 and 424 as bars, and at 52 and 548 on a line.
  const xs = points.map((_, index) =>
    style === 'bars' ? left + slot * (index + 0.5) : xOf(index, points.length, left, right),
  )
  const at = (index: number, value: number) => ({ x: xs[index] ?? left, y: yOf(value, axis, top, bottom) })
  // The axis starts at or below zero, so the baseline is the height of zero. From -50 to 75 it
  // lies at 119.2, and negative bars hang down from it.
  return {
    ...{ width, axis, ticks, left, right, top, bottom, slot, xs },
    baseline: yOf(Math.max(axis.min, 0), axis, top, bottom),
    main: points.map(({ value }, index) => at(index, value)),
    compared: compared.map(({ value }, index) => (value === null ? null : at(index, value))),
  }
}

const Drawing = memo(({ widget, plot, isFaded }: DrawingProps & { readonly isFaded: boolean }) => {
  const { width, main, compared, baseline } = plot
  // The main series has no gaps, so this is one unbroken run, which the area closes along the
  // baseline. With a single period it draws nothing, and the dot at the end still shows the value.
  const line = linePath(main)
  const first = main[0]
  const last = main.at(-1)
  // The comparison comes last, to lie on top. Over bars, a wider stroke in the surface colour goes
  // under it and leaves a 1.5 px rim on either side.
  return (
    <svg aria-hidden width={width} height={HEIGHT} viewBox={`0 0 ${width} ${HEIGHT}`} className="block max-w-full">
      <Grid widget={widget} plot={plot} />
      <g className={seriesAt(SERIES_TEXT, 0)} opacity={isFaded ? 0.55 : 1}>
        {widget.style === 'bars' ? (
          // biome-ignore lint/suspicious/noArrayIndexKey: a bar is known by its period.
          main.map((_, index) => <Bar key={index} plot={plot} index={index} />)
        ) : (
          <>
            {widget.style === 'area' && first && last && (
              <path d={`${line}L${last.x} ${baseline}L${first.x} ${baseline}Z`} fill="currentColor" opacity={0.14} />
            )}
            <path d={line} {...LINE} />
            {last && <circle cx={last.x} cy={last.y} r={4} fill="currentColor" />}
          </>
        )}
      </g>
      {compared.length > 0 && (
        <>
          {widget.style === 'bars' && (
            <path d={linePath(compared)} {...LINE} strokeWidth={5.5} className="stroke-surface" />
          )}
          <path d={linePath(compared)} {...LINE} className={seriesAt(SERIES_TEXT, 1)} />
        </>
      )}
    </svg>
  )
})

function Grid({ widget, plot }: { widget: Trend; plot: Plot }) {
  const { axis, ticks, left, right, top, bottom, xs } = plot
  const labels = widget.points.map(({ label }) => label)
  const labelWidth = xLabelWidth(labels)
  // Half of the longest label itself: the 20 takes off the gap that xLabelWidth has added, so the
  // two must change together.
  const half = (labelWidth - 20) / 2
  // The outermost labels are pushed inwards by up to half a label, so each gets that much extra
  // space. The room passed below is one space wider than the plot, because n labels have n - 1
  // distances between them.
  const space = labelWidth + half
  return (
    <>
      {ticks.map(({ value, label }) => {
        const y = yOf(value, axis, top, bottom)
        return (
          <g key={value}>
            <line x1={left} x2={right} y1={y} y2={y} className={cx('stroke-border', value === 0 && 'stroke-edge')} />
            <text x={left - TICK_GAP} y={y + 4} textAnchor="end" className="fill-secondary text-[11px] tabular-nums">
              {label}
            </text>
          </g>
        )
      })}
      {labelIndexes(labels.length, right - left + space, space).map((index) => (
        <text
          key={index}
          x={Math.max(left + half, Math.min(right - half, xs[index] ?? left))}
          y={HEIGHT - 6}
          textAnchor="middle"
          className="fill-secondary text-[11px]"
        >
          {labels[index]}
        </text>
      ))}
    </>
  )
}

/**
 * A bar takes 70% of its slot, at most 36 px, and reaches from the baseline to its value in either
 * direction.
 */
function Bar({ plot: { main, baseline, slot }, index }: { plot: Plot; index: number }) {
  const point = main[index]
  if (!point) return null
  return (
    <rect
      x={point.x - Math.min(slot * 0.35, 18)}
      y={Math.min(point.y, baseline)}
      width={Math.min(slot * 0.7, 36)}
      height={Math.abs(baseline - point.y)}
      rx={2}
      fill="currentColor"
    />
  )
}

/**
 * The rows follow the main points, so surplus comparison points are left out. A missing, null or
 * empty comparison text becomes a dash.
 */
const PointsTable = memo(({ title, points, comparison }: Trend) => {
  const { period, value, thisPeriod, chartPoints } = DASHBOARDS_COPY
  return (
    <ChartTable
      title={chartPoints(title)}
      head={comparison ? [period, comparison.currentLabel ?? thisPeriod, comparison.label] : [period, value]}
      rows={points.map(({ label, display }, index) =>
        comparison ? [label, display, comparison.points[index]?.display || NO_VALUE] : [label, display],
      )}
    />
  )
})

/** Of two that are equally near, the earlier one. */
function nearest(xs: readonly number[], x: number): number {
  // Starts at index 0, which is also the answer for an empty list.
  return xs.reduce((best, place, index) => (Math.abs(place - x) < Math.abs((xs[best] ?? 0) - x) ? index : best), 0)
}
