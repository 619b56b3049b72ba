/*
 * Draws one subtask as a list item whose status, assignee and due day are changed in place. The
 * tick box and the three menus all end in `save`, which closes the menu and passes a draft holding
 * just the changed field to `onSave`. The row keeps no copy of the subtask, so a change shows once
 * the caller passes a new one. A single open-menu name decides which card is rendered, so two
 * can't show at once.
 */
import type { ComponentProps } from 'react'
import type { Task, TaskPerson, TaskStatus } from '../../../../bridge/tasks/task'
import { heldBack } from '../../../shared/controls/held-back'
import { cx } from '../../../shared/cx'
import { TickBox } from '../../../shared/fields/tick-box'
import { CardDue } from '../../../shared/tasks/card-due'
import { shortDay } from '../../../shared/tasks/days'
import { PANEL_COPY } from '../../../shared/tasks/panel-copy'
import { TaskIcon } from '../../common/task-icon'
import { fieldLabel, subtaskLine } from '../../common/task-labels'
import { TASKS_COPY } from '../../common/tasks-copy'
import type { TaskDraft } from '../../edits/task-draft'
import { rosterWith, TaskPersonMenu, TaskStatusMenu } from '../../pickers/attribute-menus'
import { TaskDueMenu } from '../../pickers/date-menus'
import { CutText } from '../../pickers/picker-list'
import { useOpenMenu } from '../../pickers/use-open-menu'
import { AssigneeFace, StatusPill } from '../../pickers/value-marks'
import { viewOnlyUnless } from '../panel-parts'

/**
 * `Subtasks` takes these props too, all but `subtask`, and spreads them into each row. A prop that
 * is added here has to be given to the whole list as well.
 */
export type SubtaskRowProps = {
  readonly subtask: Task
  readonly statuses: readonly TaskStatus[]
  readonly people: readonly TaskPerson[]
  readonly today: string
  readonly onSave: (subtask: Task, draft: TaskDraft) => void
  readonly onOpen: (subtask: Task) => void
}

export function SubtaskRow({ subtask, statuses, people, today, onSave, onOpen }: SubtaskRowProps) {
  // `subtasks` is a summary with two numbers, not a list; without it the row shows no count beside
  // the title.
  const { title, status, assignee, dueDay, subtasks } = subtask
  const { name: open, card, close, triggerProps } = useOpenMenu<'status' | 'assignee' | 'due'>()
  // The right to edit is the subtask's own, not that of the task it belongs to. It holds back the
  // tick box and the three cells, while the title still opens the subtask.
  const off = viewOnlyUnless(subtask.canEdit)
  // The status that a tick leads to, the first fit in the order of `statuses`. Say A is open, B is
  // closed but not done, and C is closed and done: ticking a subtask in A gives C and skips B,
  // while unticking one in B or C gives A. It is undefined when nothing fits, and the tick box
  // then gets `noDoneStatus` as its reason to be off.
  const tickTarget = statuses.find(({ done, closed }) => (status.closed ? !closed : done))
  function save(draft: TaskDraft) {
    close()
    onSave(subtask, draft)
  }

  return (
    <li data-subtask-id={subtask.id} className="list-row -mx-2 flex min-h-8 items-center rounded-control pl-2">
      <TickBox
        aria-label={status.closed ? PANEL_COPY.reopenSubtask(title) : PANEL_COPY.finishSubtask(title)}
        checked={status.closed}
        disabledReason={off ?? (tickTarget ? null : TASKS_COPY.noDoneStatus)}
        onChange={() => save({ status: tickTarget })}
      />
      <button
        type="button"
        onClick={() => onOpen(subtask)}
        className="flex min-h-8 min-w-0 grow items-center gap-2 rounded-control px-1.5 -outline-offset-2"
      >
        <CutText className={cx(status.closed && 'text-muted line-through')}>{title}</CutText>
        {subtasks && (
          <span className="shrink-0 text-muted type-caption">{subtaskLine(subtasks.done, subtasks.count)}</span>
        )}
      </button>
      <CellButton
        {...triggerProps('status')}
        aria-label={fieldLabel(TASKS_COPY.status, status.label)}
        off={off}
        className="max-w-28"
      >
        <StatusPill status={status} />
      </CellButton>
      <CellButton
        {...triggerProps('assignee')}
        aria-label={fieldLabel(TASKS_COPY.assignee, assignee?.name ?? TASKS_COPY.unassigned)}
        off={off}
      >
        <AssigneeFace person={assignee} people={people} />
      </CellButton>
      <CellButton
        {...triggerProps('due')}
        aria-label={fieldLabel(TASKS_COPY.dueDate, dueDay ? shortDay(dueDay) : TASKS_COPY.noDue)}
        off={off}
        className="w-13 text-muted type-caption"
      >
        {dueDay ? (
          <CardDue day={dueDay} closed={status.closed} today={today} />
        ) : (
          <TaskIcon name="date" className="size-3.5" />
        )}
      </CellButton>

      {card && open === 'status' && (
        <TaskStatusMenu {...card} statuses={statuses} current={status.key} onPick={(status) => save({ status })} />
      )}
      {card && open === 'assignee' && (
        <TaskPersonMenu
          {...card}
          people={rosterWith(assignee, people)}
          currentId={assignee?.id ?? null}
          onPick={(assignee) => save({ assignee })}
        />
      )}
      {card && open === 'due' && (
        <TaskDueMenu {...card} day={dueDay} today={today} onPick={(dueDay) => save({ dueDay })} />
      )}
    </li>
  )
}

/**
 * The order of the spreads matters: what `heldBack` returns comes after the caller's props, so it
 * wins where both set the same one. `className` is taken out first and merged, or it would replace
 * the cell's own classes or be lost.
 */
function CellButton({ off, className, ...button }: ComponentProps<'button'> & { off: string | null }) {
  return (
    <button
      type="button"
      {...button}
      {...heldBack(off)}
      className={cx(
        'flex min-h-7 shrink-0 items-center justify-center whitespace-nowrap rounded-control px-1 -outline-offset-2 unusable:cursor-not-allowed usable:hover:bg-hover chosen:bg-selected any-pointer-coarse:min-h-11',
        className,
      )}
    />
  )
}
