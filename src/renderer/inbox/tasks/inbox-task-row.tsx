/*
 * Renders one task as a row with a done circle, title, assignee, status, priority and due day.
 * Whether it counts as done comes from `mark`, not from the task entry. A press on the circle
 * hands that shown state to onToggle and changes nothing here, so the row looks different only
 * when a new mark comes in. A message in the mark is shown under the title as a failure.
 */
import { useId } from 'react'
import type { InboxTaskEntry } from '../../../bridge/inbox/inbox-tasks'
import { heldBack } from '../../shared/controls/held-back'
import { isFirstClick } from '../../shared/controls/is-first-click'
import { Pill } from '../../shared/controls/pill'
import { cx } from '../../shared/cx'
import { CallIcon } from '../../shared/icons/call-icon'
import { DUE_LOOK } from '../../shared/tasks/card-due'
import { PRIORITY_LABELS, PRIORITY_TEXT } from '../../shared/tasks/priority-labels'
import { INBOX_TASK_COPY } from '../inbox-copy'
import { AssigneeFace, type Who } from '../rows/inbox-faces'
import { InboxActionOutcome, ROW_CLASS, RowTitle } from '../rows/row-parts'
import type { TaskMark } from './task-marks'
import { formatTaskDue, taskBucketOf, taskTitle } from './task-text'

type Props = {
  readonly task: InboxTaskEntry
  readonly mark: TaskMark
  readonly today: string
  readonly who: Who | null
  /** Gets the done state that the task shows. */
  readonly onToggle: (task: InboxTaskEntry, isDone: boolean) => void
  /**
   * Marks the row as the current one and, if onOpen is given, its title button as expanded.
   */
  readonly current?: boolean
  readonly onOpen?: (task: InboxTaskEntry) => void
}

export function InboxTaskRow({ task, mark, today, who, onToggle, current = false, onOpen }: Props) {
  const titleId = useId()
  const title = taskTitle(task)
  const { status, priority, dueDay, canEdit } = task
  const bucket = taskBucketOf(dueDay, today)
  // Overdue and today's tasks stand out only until they are done. In all other cases this is
  // false, and the day is shown in the plain text colour.
  const dueLook = !mark.done && (bucket === 'overdue' || bucket === 'today') && DUE_LOOK[bucket]
  // Undefined without onOpen. The title is then plain text instead of a button over the whole row,
  // and the assignee's face takes no clicks.
  const open = onOpen && (() => onOpen(task))
  return (
    <li aria-labelledby={titleId} aria-current={current || undefined} data-task-id={task.id} className={ROW_CLASS}>
      <TaskCircle title={title} mark={mark} canEdit={canEdit} onPress={() => onToggle(task, mark.done)} />
      <div className="grid min-w-0 flex-1 grid-cols-1">
        <RowTitle
          id={titleId}
          title={title}
          opener={open && { mark: `task:${task.id}`, current, onOpen: open }}
          className={cx(mark.done && 'text-muted line-through')}
        />
        <InboxActionOutcome message={mark.message === null ? null : { text: mark.message, failed: true }} />
      </div>
      {!canEdit && <span className="shrink-0 text-muted type-caption">{INBOX_TASK_COPY.viewOnly}</span>}
      <AssigneeFace who={who} onOpen={open} />
      <span className="flex w-26 shrink-0">{status && <Pill tone={status.tone}>{status.label}</Pill>}</span>
      <span className={cx('w-12 shrink-0 type-caption', priority && PRIORITY_TEXT[priority])}>
        {priority && PRIORITY_LABELS[priority]}
      </span>
      <time
        dateTime={dueDay ?? undefined}
        className="w-25 shrink-0 whitespace-nowrap text-right text-secondary type-caption"
      >
        <span className={cx(dueLook)}>{formatTaskDue(dueDay, today)}</span>
      </time>
    </li>
  )
}

type CircleProps = {
  readonly title: string
  readonly mark: TaskMark
  readonly canEdit: boolean
  readonly onPress: () => void
}

/**
 * A press is blocked for a task that can't be edited and while a change is under way.
 * aria-disabled alone doesn't stop clicks, so the handler checks isUsable itself, and isFirstClick
 * keeps a double click from toggling twice. The props from heldBack are spread last, so they win
 * over any of the same name above.
 */
export function TaskCircle({ title, mark: { done, busy }, canEdit, onPress }: CircleProps) {
  const isUsable = canEdit && !busy
  return (
    <button
      type="button"
      aria-label={INBOX_TASK_COPY.changeLabel(done, title)}
      aria-disabled={busy || undefined}
      onClick={(event) => isUsable && isFirstClick(event) && onPress()}
      className={cx(
        'group touch-target relative z-1 grid size-6 shrink-0 place-items-center rounded-full outline-offset-0',
        !isUsable && 'opacity-60',
        busy && 'cursor-wait',
        !canEdit && 'cursor-not-allowed',
      )}
      {...heldBack(canEdit ? null : INBOX_TASK_COPY.viewOnlyReason)}
    >
      <DoneMark done={done} className={cx(isUsable && !done && 'group-hover:border-primary')} />
    </button>
  )
}

/**
 * Only a picture of the state, hidden from screen readers. In TaskCircle the button's label is
 * built from the same `done` value and says it in words.
 */
export function DoneMark({ done, className }: { readonly done: boolean; readonly className?: string }) {
  return (
    <span
      aria-hidden
      className={cx(
        'grid size-4.5 shrink-0 place-items-center rounded-full border-[1.5px] transition-colors duration-80',
        done ? 'border-success bg-success text-on-dark' : 'border-edge',
        className,
      )}
    >
      {done && <CallIcon name="check" className="size-3 stroke-3" />}
    </span>
  )
}
