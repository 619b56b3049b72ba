/*
 * Draws one cell of a task's row and the menu that changes its value. `RowCell` makes the cell a
 * button when its column can be changed in place and the task allows it, and a plain box
 * otherwise; both show the same `CellValue`. The button takes its behaviour from `trigger`, so
 * opening is handled by the caller, which renders `CellMenu` with the column's key. A pick there
 * closes the card and hands a draft to `onEdit`; nothing here changes the task itself.
 */
import type { ComponentProps } from 'react'
import type { Task, TaskPerson, TaskStatus } from '../../../../../bridge/tasks/task'
import { cx } from '../../../../shared/cx'
import { CardDue } from '../../../../shared/tasks/card-due'
import { shortDay } from '../../../../shared/tasks/days'
import { formatDuration } from '../../../../shared/tasks/durations'
import { PriorityFlag } from '../../../../shared/tasks/priority-flag'
import { PRIORITY_LABELS } from '../../../../shared/tasks/priority-labels'
import { TaskIcon } from '../../../common/task-icon'
import { fieldLabel } from '../../../common/task-labels'
import { TASKS_COPY } from '../../../common/tasks-copy'
import { fieldIdOf, type ListColumn } from '../../../controls/list-columns'
import type { TaskDraft } from '../../../edits/task-draft'
import { rosterWith, TaskPersonMenu, TaskPriorityMenu, TaskStatusMenu } from '../../../pickers/attribute-menus'
import { TaskDueMenu } from '../../../pickers/date-menus'
import type { Anchored } from '../../../pickers/picker-card'
import { CutText } from '../../../pickers/picker-list'
import { AssigneeFace, StatusPill } from '../../../pickers/value-marks'
import { fieldText } from '../../../values/field-text'
import { ROW_COPY } from '../../row-copy'
import { CELL_CONTROL_CLASS } from '../list-look'
import { progressPercent } from '../list-progress'
import { PictureCell } from './picture-cell'
import { ProgressBar } from './progress-bar'

const CELL_CLASS = 'flex min-w-0 items-center gap-2 px-3 text-secondary'

type CellProps = {
  readonly task: Task
  readonly people: readonly TaskPerson[]
  readonly today: string
  /** Of the section's list. */
  readonly statuses: readonly TaskStatus[]
}

type RowCellProps = CellProps & {
  readonly column: ListColumn
  /** What opens the cell's menu. */
  readonly trigger: ComponentProps<'button'>
}

/** A button for the four values that can be changed in place. Any other cell says in its tooltip why it can't. */
export function RowCell({ trigger, ...props }: RowCellProps) {
  const { column, task } = props
  // Serves twice: as the button's accessible name, and, when null, as the sign that the column has
  // no menu.
  const label = cellLabel(column.key, task)
  // The column is judged before the task, so an estimate cell gives the reason for its column even
  // when the whole task is read-only.
  const offReason = label === null ? ROW_COPY.fieldOff : editOffReason(props)
  if (label === null || offReason) {
    // These two cells go without the tooltip. The picture cell has a button and a tooltip of its
    // own.
    const isPlain = column.key === 'progress' || column.key === 'image'
    return (
      <div data-tip={isPlain ? undefined : offReason} className={CELL_CLASS}>
        <CellValue {...props} />
      </div>
    )
  }
  // `trigger` is spread after the label and before the class, so it can replace the label, but a
  // class name in it would be lost.
  return (
    <button
      type="button"
      data-control={column.key}
      aria-label={label}
      {...trigger}
      className={cx(CELL_CLASS, CELL_CONTROL_CLASS, 'group/cell rounded-control hover:bg-hover chosen:bg-selected')}
    >
      <CellValue {...props} />
      <EmptyHint columnKey={column.key} task={task} />
    </button>
  )
}

/** Null for a column that isn't changed in place. */
function cellLabel(columnKey: string, { status, assignee, dueDay, priority }: Task): string | null {
  // Must name the same columns as the switch in `CellMenu`. A key with a label here and no menu
  // there would give a button that opens nothing.
  switch (columnKey) {
    case 'status':
      return fieldLabel(TASKS_COPY.status, status.label)
    case 'assignee':
      return fieldLabel(TASKS_COPY.assignee, assignee?.name ?? TASKS_COPY.unassigned)
    case 'due':
      return fieldLabel(TASKS_COPY.dueDate, dueDay ? shortDay(dueDay) : TASKS_COPY.setDates)
    case 'priority':
      return fieldLabel(TASKS_COPY.priority, PRIORITY_LABELS[priority])
    default:
      return null
  }
}

function editOffReason({ column, task, statuses }: Omit<RowCellProps, 'trigger'>): string | null {
  // Comes before the check of the task, so a list without statuses gives its own reason whether or
  // not the task can be edited. The other columns don't depend on `statuses`.
  if (column.key === 'status' && statuses.length === 0) return TASKS_COPY.statusOff
  return task.canEdit ? null : ROW_COPY.cannotChange
}

function CellValue({ column, task, people, today }: Omit<RowCellProps, 'trigger'>) {
  const { status, assignee, dueDay, startDay, estimateMs } = task
  // A missing value ends as null, false or an empty string, which React draws as nothing, so the
  // cell stays in place but blank.
  switch (column.key) {
    case 'status':
      return <StatusPill status={status} />
    case 'assignee':
      return (
        assignee && (
          <>
            <AssigneeFace person={assignee} people={people} />
            <CutText>{assignee.name}</CutText>
          </>
        )
      )
    case 'image':
      // The comparison matters: `pictureCount && …` would print a 0 in the cell of a task without
      // pictures.
      return task.pictureCount > 0 && <PictureCell task={task} />
    case 'due':
      return (
        dueDay && (
          <CutText>
            <CardDue day={dueDay} closed={status.closed} today={today} />
          </CutText>
        )
      )
    case 'priority':
      return <PriorityFlag priority={task.priority} />
    case 'estimate':
      // Zero and null both leave the cell blank. With `&&` in place of the conditional, an
      // estimate of 0 would be printed as a digit.
      return estimateMs ? <CutText className="tabular-nums">{formatDuration(estimateMs)}</CutText> : null
    case 'start':
      return startDay && <CutText>{shortDay(startDay)}</CutText>
    case 'progress':
      // A null percentage is drawn as an empty bar with a dash.
      return <ProgressBar percent={progressPercent(task)} fill />
    default:
      return <FieldValue {...{ column, task, people }} />
  }
}

function FieldValue({ column: { key, detail }, task, people }: Pick<RowCellProps, 'column' | 'task' | 'people'>) {
  const value = task.fields[fieldIdOf(key) ?? '']
  // Only a strict `true` draws the tick. Any other value of a checkbox goes on to `fieldText`,
  // like the values of the other field types.
  if (detail?.type === 'checkbox' && value === true) {
    return (
      <span role="img" aria-label={TASKS_COPY.checked}>
        <TaskIcon name="check" className="size-4 text-accent" />
      </span>
    )
  }
  const text = fieldText(value, detail, people)
  return text && <CutText>{text}</CutText>
}

/**
 * Shows what an empty due date or assignee cell would take, while the pointer or keyboard focus is
 * on it. It depends on the `group/cell` class of the button in `RowCell`, and it is hidden by
 * opacity, so it keeps its space and the cell doesn't shift.
 */
function EmptyHint({ columnKey, task }: { columnKey: string; task: Task }) {
  const className = 'flex opacity-0 group-hover/cell:opacity-100 group-focus-visible/cell:opacity-100'
  if (columnKey === 'due' && !task.dueDay) return <TaskIcon name="date" className={cx(className, 'size-4')} />
  if (columnKey !== 'assignee' || task.assignee) return null
  return (
    <span className={className}>
      <AssigneeFace person={null} people={[]} />
    </span>
  )
}

type CellMenuProps = CellProps & {
  /**
   * With null, as with a column that has no menu, `CellMenu` renders nothing.
   */
  readonly columnKey: string | null
  readonly card: Anchored
  readonly onEdit: (draft: TaskDraft) => void
}

/** The menu of a row's open cell. */
export function CellMenu({ columnKey, card, task, people, today, statuses, onEdit }: CellMenuProps) {
  // The one way out for all four menus: the card closes first, then the edit is sent. The draft
  // holds just the changed field, for example `{ dueDay }`, so the task's other values aren't part
  // of it.
  function pick(draft: TaskDraft) {
    card.onClose()
    onEdit(draft)
  }
  switch (columnKey) {
    case 'status':
      return (
        <TaskStatusMenu {...card} statuses={statuses} current={task.status.key} onPick={(status) => pick({ status })} />
      )
    case 'assignee':
      return (
        <TaskPersonMenu
          {...card}
          people={rosterWith(task.assignee, people)}
          currentId={task.assignee?.id ?? null}
          onPick={(assignee) => pick({ assignee })}
        />
      )
    case 'due':
      return <TaskDueMenu {...card} day={task.dueDay} today={today} onPick={(dueDay) => pick({ dueDay })} />
    case 'priority':
      return <TaskPriorityMenu {...card} current={task.priority} onPick={(priority) => pick({ priority })} />
    default:
      return null
  }
}
