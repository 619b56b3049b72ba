/*
 * Draws the chip that is shown during a drag, with its box styled by `barLook` like the bars.
 * `redesignEnabled` decides the rest: a dot coloured by list, or a second line with the due time.
 */
import { cx } from '../../../../renderer/shared/cx'
import { clientDotClass } from '../../../../renderer/shared/faces/client-dot-class'
import type { WorkloadTask } from '../model/workload-task'
import { barLook } from './bar-face'

type CalendarDragCopyProps = { readonly task: WorkloadTask; readonly redesignEnabled: boolean }

/** What follows the pointer while a chip of the web app's calendar is dragged. It fills its box. */
export function CalendarDragCopy2({ task, redesignEnabled }: CalendarDragCopyProps) {
  // The time is cut from the text of `dueDate`: in an ISO string characters 11 to 15 are hours and
  // minutes, so one ending in T09:30:00.000Z shows 09:30, with no conversion to local time.
  const { title, dueDate, listId } = task
  return (
    <div
      aria-hidden
      data-testid="calendar-drag-overlay"
      className={barLook(task, false, 'pointer-events-none w-full shadow-float')}
    >
      <span dir="auto" className="flex items-center gap-1.5">
        {redesignEnabled && <span className={cx('size-1.5 shrink-0 rounded-full', clientDotClass(listId))} />}
        <span className="truncate">{title}</span>
      </span>
      {!redesignEnabled && dueDate && (
        <span className="flex items-center gap-1 tabular-nums">
          <ClockGlyph />
          {dueDate.slice(11, 16)}
        </span>
      )}
    </div>
  )
}

/**
 * Its stroke is the current text colour, so it follows the tone of the chip.
 */
function ClockGlyph() {
  return (
    <svg aria-hidden width={10} height={10} viewBox="0 0 10 10" fill="none" stroke="currentColor">
      <circle cx={5} cy={5} r={4} />
      <path d="M5 3v2.2l1.5 0.8" />
    </svg>
  )
}
