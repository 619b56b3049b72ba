/*
 * Draws the head of the timeline: a bar with the month title, the day controls and the zoom
 * choice, and the row of day labels that stands over the lanes. The bar holds no state and hands
 * every action to its owner. The labels and the mark for today are computed from the same axis.
 */
import { memo, type ReactNode } from 'react'
import { SegmentedRadio } from '../../../../shared/controls/segmented-radio'
import { cx } from '../../../../shared/cx'
import { monthTitle } from '../../../../shared/tasks/days'
import { DaysBar } from '../../day-controls'
import { TIMELINE_COPY } from '../timeline-copy'
import { axisTicks, dayMiddle, type TimelineAxis } from './timeline-axis'
import { TIMELINE_ZOOM_GROUP, type TimelineZoom, zoomOf } from './timeline-days'

/**
 * Day, week, month and quarter. The year zoom has no option here, so while it is on, the status
 * paragraph in the bar gives its label instead.
 */
const ZOOM_OPTIONS = TIMELINE_ZOOM_GROUP.map((value) => ({ value, label: zoomOf(value).label }))

type TimelineBarProps = {
  readonly zoom: TimelineZoom
  /** The day in the middle of the visible lanes. */
  readonly middle: string
  readonly onToday: () => void
  readonly onStep: (by: -1 | 1) => void
  readonly onZoom: (zoom: TimelineZoom) => void
  readonly children: ReactNode
}

export function TimelineBar({ zoom, middle, onToday, onStep, onZoom, children }: TimelineBarProps) {
  return (
    <DaysBar title={monthTitle(middle)} labels={TIMELINE_COPY} onToday={onToday} onStep={onStep}>
      <SegmentedRadio label={TIMELINE_COPY.zoom} options={ZOOM_OPTIONS} value={zoom} onChange={onZoom} />
      <p role="status" className="sr-only">
        {!TIMELINE_ZOOM_GROUP.includes(zoom) && TIMELINE_COPY.zoomStatus(zoomOf(zoom).label)}
      </p>
      {children}
    </DaysBar>
  )
}

/**
 * The memo skips a render only while `axis` is the same object, so the caller must keep its
 * identity between renders.
 */
export const TimelineTicks = memo(function TimelineTicks({ axis, today }: { axis: TimelineAxis; today: string }) {
  const todayAt = dayMiddle(today, axis)
  // Sorted by `left`, so a label can reach to the next tick, and the last one to the end of the
  // lanes. At 12 pixels per day the ticks are Mondays, 84 pixels apart.
  const ticks = axisTicks(axis)
  return (
    <div aria-hidden className="relative overflow-hidden">
      {ticks.map(({ day, left, label }, index) => (
        <span
          key={day}
          style={{ left, width: (ticks[index + 1]?.left ?? axis.days * axis.ppd) - left }}
          className={cx(
            'absolute inset-y-0 flex items-center overflow-hidden whitespace-nowrap border-l pl-1 tabular-nums type-caption',
            left === 0 ? 'border-transparent' : 'border-divider',
            day === today ? 'font-semibold text-accent' : 'text-secondary',
          )}
        >
          {label}
        </span>
      ))}
      {todayAt !== null && (
        <span
          style={{ left: `${todayAt}%` }}
          className="absolute bottom-0 h-1 w-4 -translate-x-1/2 rounded-t-full bg-accent"
        />
      )}
    </div>
  )
})
