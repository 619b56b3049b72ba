import { memo, type ReactNode } from 'react'
import { Button } from '../../../../shared/controls/button'
import { IconButton } from '../../../../shared/controls/icon-button'
import { SegmentedRadio } from '../../../../shared/controls/segmented-radio'
import { cx } from '../../../../shared/cx'
import { TaskIcon } from '../../../common/task-icon'
import { TASKS_COPY } from '../../../common/tasks-copy'
import { monthTitle } from '../../../values/days'
import { TIMELINE_COPY } from '../timeline-copy'
import { axisTicks, dayMiddle, type TimelineAxis } from './timeline-axis'
import { TIMELINE_ZOOM_GROUP, type TimelineZoom, zoomOf } from './timeline-days'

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
    <div className="flex flex-wrap items-center gap-2 px-4 pb-2 sm:px-8">
      <fieldset aria-label={TIMELINE_COPY.move} className="flex items-center gap-1">
        <Button variant="secondary" size="small" onClick={onToday}>
          {TASKS_COPY.today}
        </Button>
        <IconButton label={TIMELINE_COPY.back} size="icon-small" onClick={() => onStep(-1)}>
          <TaskIcon name="prev" />
        </IconButton>
        <IconButton label={TIMELINE_COPY.forward} size="icon-small" onClick={() => onStep(1)}>
          <TaskIcon name="next" />
        </IconButton>
      </fieldset>
      <h2 aria-live="polite" className="min-w-32 grow type-heading">
        {monthTitle(middle)}
      </h2>
      <SegmentedRadio label={TIMELINE_COPY.zoom} options={ZOOM_OPTIONS} value={zoom} onChange={onZoom} />
      <p role="status" className="sr-only">
        {!TIMELINE_ZOOM_GROUP.includes(zoom) && TIMELINE_COPY.zoomStatus(zoomOf(zoom).label)}
      </p>
      {children}
    </div>
  )
}

export const TimelineTicks = memo(function TimelineTicks({ axis, today }: { axis: TimelineAxis; today: string }) {
  const todayAt = dayMiddle(today, axis)
  return (
    <div aria-hidden className="relative overflow-hidden">
      {axisTicks(axis).map(({ day, left, label }) => (
        <span
          key={day}
          style={{ left }}
          className={cx(
            'absolute inset-y-0 flex items-center whitespace-nowrap border-l pl-1 tabular-nums type-caption',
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
