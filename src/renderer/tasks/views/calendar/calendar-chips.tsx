/*
 * Draws what stands in a calendar day: a task's chip, the copy that follows a drag, and the dashed
 * chip of a coming repeat. The chip and its copy share one face and one tint, so they look alike,
 * while the button around the first adds the drag, the focus and the click. The tint is worked out
 * outside the face, so a new `today` recolours a chip through its wrapper.
 */
import { memo } from 'react'
import type { Task, TaskPerson } from '../../../../bridge/tasks/task'
import type { TaskOccurrence } from '../../../../bridge/tasks/task-view'
import { TONE_CLASS } from '../../../shared/controls/tone-class'
import { cx } from '../../../shared/cx'
import { useFocusFollows } from '../../../shared/focus/use-focus-follows'
import { isLate } from '../../../shared/tasks/days'
import { formatDuration } from '../../../shared/tasks/durations'
import { PersonFace } from '../../common/person-face'
import { calendarItemLabel } from '../../common/task-labels'
import { CARD_ANCHOR_ATTRIBUTE } from '../quick-card/card-anchor'
import { CALENDAR_COPY, CALENDAR_DRAG_COPY, repeatLabel } from './calendar-copy'
import type { CalendarRange } from './calendar-days'
import { useCalendarChipDrag } from './calendar-drag'

const CHIP_CLASS = 'block w-full shrink-0 rounded-control px-1.5 py-0.75 text-left -outline-offset-2 type-caption'
/**
 * A week gives a title up to two lines, a month one line that is cut.
 */
const TITLE_CLASS = { week: 'line-clamp-2 wrap-anywhere', month: 'block truncate' }

/** What all chips of a grid share. `today` is the server's. */
export type ChipLook = {
  /**
   * Keep one `look` object between renders while its values hold: the memo of `ChipFace` compares
   * it by identity, and a fresh object would draw every face again.
   */
  readonly range: CalendarRange
  readonly today: string
  readonly members: readonly TaskPerson[]
}
type FaceProps = { readonly task: Task; readonly look: ChipLook }

/** The ring keeps a gray chip apart from a shaded weekend. */
const tint = ({ dueDay, status }: Task, today: string) =>
  cx('inset-ring inset-ring-current/15', TONE_CLASS[isLate(dueDay, today, status.closed) ? 'red' : status.tone])

export function Chip({ task, look, onClick }: FaceProps & { readonly onClick: () => void }) {
  // Only an explicit false fixes the chip. A task without `canEdit` can be dragged.
  const isFixed = task.canEdit === false
  const { setNodeRef, dragProps, isDragging } = useCalendarChipDrag(task.id, isFixed)
  useFocusFollows(task.id)
  // A fixed chip still takes clicks. Its `|| undefined` leaves the data attribute off, where a
  // plain false would be written out and still match a selector for it. The fade of a drag
  // replaces that of a closed task.
  return (
    <button
      ref={setNodeRef}
      type="button"
      aria-label={calendarItemLabel(task.title, task.status.label)}
      aria-haspopup="dialog"
      data-task-id={task.id}
      data-fixed={isFixed || undefined}
      data-tip={isFixed ? CALENDAR_DRAG_COPY.cannotMove : undefined}
      {...{ [CARD_ANCHOR_ATTRIBUTE]: task.id }}
      {...dragProps}
      onClick={onClick}
      className={cx(
        CHIP_CLASS,
        tint(task, look.today),
        !isFixed && 'cursor-grab touch-manipulation',
        isDragging ? 'opacity-40' : task.status.closed && 'opacity-60',
      )}
    >
      <ChipFace task={task} look={look} />
    </button>
  )
}

/**
 * A plain div without the hooks: a second draggable with the same task id would clash with the
 * chip that stays in the grid.
 */
export function ChipCopy({ task, look }: FaceProps) {
  return (
    <div className={cx(CHIP_CLASS, tint(task, look.today), 'shadow-float')}>
      <ChipFace task={task} look={look} />
    </div>
  )
}

/** A drag renders every chip for each new target, but not its face. */
const ChipFace = memo(function ChipFace({ task, look: { range, members } }: FaceProps) {
  // An estimate of 0 counts as none. The empty span stays beside a lone face, so that
  // `justify-between` keeps the face at the right.
  const { title, status, estimateMs, assignee } = task
  return (
    <>
      <span dir="auto" data-tip-cut className={cx(TITLE_CLASS[range], status.closed && 'line-through')}>
        {title}
      </span>
      {range === 'week' && Boolean(estimateMs || assignee) && (
        <span aria-hidden className="mt-1 flex items-center justify-between gap-1">
          <span className="tabular-nums">{estimateMs ? formatDuration(estimateMs) : null}</span>
          {assignee && <PersonFace person={assignee} people={members} />}
        </span>
      )}
    </>
  )
})

type RepeatChipProps = {
  readonly occurrence: TaskOccurrence
  readonly range: CalendarRange
  readonly onClick: () => void
}

/**
 * It joins no drag and carries no task id. The label says in words that this is a repeat, which
 * the dashes show only to the eye.
 */
export function RepeatChip({ occurrence: { title }, range, onClick }: RepeatChipProps) {
  return (
    <button
      type="button"
      aria-label={repeatLabel(title)}
      data-tip={CALENDAR_COPY.repeatTitle}
      onClick={onClick}
      className={cx(CHIP_CLASS, 'border border-current/40 border-dashed text-muted hover:text-primary')}
    >
      <span dir="auto" className={TITLE_CLASS[range]}>
        {title}
      </span>
    </button>
  )
}
