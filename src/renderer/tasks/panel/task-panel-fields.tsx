/*
 * Draws a task's title box and the grid of field rows under it. Both get their values as props and
 * send an edit out as a callback, so a new value shows once the host passes it back. The rows hand
 * `onChange` a draft of just the field that changed. Four of them share one `useOpenMenu`, whose
 * single name decides which picker card is drawn below the rows. The fold of "More fields" is the
 * one piece of state kept here.
 */
import { type ReactNode, useState } from 'react'
import type { Task, TaskList, TaskPerson } from '../../../bridge/tasks/task'
import { TASK_TITLE_MAX } from '../../../bridge/tasks/task-change'
import { cx } from '../../shared/cx'
import { CardDue } from '../../shared/tasks/card-due'
import { shortDay } from '../../shared/tasks/days'
import { PriorityFlag } from '../../shared/tasks/priority-flag'
import { PRIORITY_LABELS } from '../../shared/tasks/priority-labels'
import { TaskIcon } from '../common/task-icon'
import { fieldLabel, subtaskLine } from '../common/task-labels'
import { TASKS_COPY } from '../common/tasks-copy'
import type { TaskDraft } from '../edits/task-draft'
import { rosterWith, TaskAssigneeMenu, TaskPriorityMenu, TaskStatusMenu } from '../pickers/attribute-menus'
import { TaskDatesMenu } from '../pickers/date-menus'
import { CutText } from '../pickers/picker-list'
import { useOpenMenu } from '../pickers/use-open-menu'
import { useTaskAgents } from '../pickers/use-task-agents'
import { AssigneeFace, PictureThumb, StatusPill } from '../pickers/value-marks'
import { tidyTitle } from '../values/task-text'
import { EmptyValue, QUIET_INPUT_CLASS, Row, ValueButton, viewOnlyUnless } from './panel-parts'
import { EstimateValue } from './time/estimate-value'
import { useTypedText } from './use-typed-text'

type TaskTitleFieldProps = {
  readonly title: string
  /** A path stands right above it. */
  readonly trailed: boolean
  readonly canEdit?: boolean
  /**
   * Gets the tidied title, which is neither empty nor equal to `title`.
   */
  readonly onSave: (title: string) => void
}

/** Only typing is saved: a click in and out never takes back a colleague's rename. */
export function TaskTitleField({ title, trailed, canEdit = true, onSave }: TaskTitleFieldProps) {
  // The title passed in is the stored value that the typed text is held against. `boxProps` is
  // spread first on the textarea, so the attributes written after it win over any of the same
  // name.
  const { boxProps } = useTypedText(title, (typed) => {
    const tidy = tidyTitle(typed)
    // Stray spaces are no rename: a title that tidies to nothing, or to the one already stored, is
    // dropped. With the title "a", typing "1" behind it calls `onSave('a1')`.
    if (tidy !== '' && tidy !== title) onSave(tidy)
    return null
  })
  return (
    <textarea
      {...boxProps}
      rows={1}
      dir="auto"
      aria-label={TASKS_COPY.taskTitle}
      maxLength={TASK_TITLE_MAX}
      spellCheck={false}
      readOnly={!canEdit}
      data-tip={viewOnlyUnless(canEdit)}
      className={cx(
        QUIET_INPUT_CLASS,
        'field-sizing-content block w-[calc(100%+1rem)] resize-none type-page',
        !trailed && 'mt-1',
      )}
    />
  )
}

type TaskPanelFieldsProps = {
  readonly task: Task
  /**
   * Null leaves the status picker without choices and the list row empty. Both cases are handled,
   * so the panel can be drawn before a list is known.
   */
  readonly list: Pick<TaskList, 'name' | 'statuses'> | null
  readonly people: readonly TaskPerson[]
  readonly today: string
  /**
   * The draft holds only what changed, such as `{ dueDay }`. A field that is absent from it was
   * not touched, which is different from one that is null.
   */
  readonly onChange: (draft: TaskDraft) => void
  /** Rows at the end of "More fields". */
  readonly moreRows?: ReactNode
}

/** The four rows that every task shows, and the others behind "More fields". */
export function TaskPanelFields({ task, list, people, today, onChange, moreRows }: TaskPanelFieldsProps) {
  const { status, assignee, startDay, dueDay, priority, canEdit } = task
  const { name: open, card, close, triggerProps } = useOpenMenu<'status' | 'assignee' | 'due' | 'priority'>()
  // The hook has to run on every render, so it is told by this flag whether the assignee menu is
  // open, instead of being called inside the menu's condition.
  const agents = useTaskAgents(open === 'assignee')
  // Folding unmounts the further rows, it doesn't hide them, so local state inside them is lost
  // when they fold.
  const [showsMore, setShowsMore] = useState(false)

  const statuses = list?.statuses ?? []
  // One roster serves both the face in the row and the people in the menu. The menu leaves out its
  // agents, because those come separately from `useTaskAgents`.
  const roster = rosterWith(assignee, people)
  const assigneeName = assignee?.name ?? TASKS_COPY.unassigned
  // The reason why the four buttons are off, or nothing if the task can be edited. The status
  // button falls through to `statusOff` only when this gives no reason, so "view only" wins over a
  // list without statuses.
  const off = viewOnlyUnless(canEdit)
  // For the menus where one pick ends the choice. The dates menu calls `onChange` directly
  // instead, so its card is not closed here after the first day and the other day can still be
  // set.
  function pick(draft: TaskDraft) {
    close()
    onChange(draft)
  }

  // The dates button has no `aria-label`. Its name comes from the `sr-only` text with the due day,
  // the visible range is hidden from screen readers, and the start day follows as a description.
  // The image row shows only if the task has pictures but `task.picture` is null. A menu needs
  // both `card` and its own name in `open`, since `card` alone doesn't tell which row it belongs
  // to.
  return (
    <div className="grid grid-cols-1 gap-0.5">
      <Row icon="status" label={TASKS_COPY.status}>
        <ValueButton
          {...triggerProps('status')}
          aria-label={fieldLabel(TASKS_COPY.status, status.label)}
          disabledReason={off ?? (statuses.length === 0 ? TASKS_COPY.statusOff : null)}
        >
          <StatusPill status={status} />
        </ValueButton>
      </Row>
      <Row icon="person" label={TASKS_COPY.assignee}>
        <ValueButton
          {...triggerProps('assignee')}
          aria-label={fieldLabel(TASKS_COPY.assignee, assigneeName)}
          disabledReason={off}
        >
          <AssigneeFace person={assignee} people={roster} />
          <CutText className={assignee ? '' : 'text-muted'}>{assigneeName}</CutText>
        </ValueButton>
      </Row>
      <Row icon="date" label={TASKS_COPY.dates}>
        <ValueButton
          {...triggerProps('due')}
          aria-description={startDay ? fieldLabel(TASKS_COPY.startDate, shortDay(startDay)) : undefined}
          disabledReason={off}
        >
          <TaskIcon name="date" className="size-3.5 text-muted" />
          <span aria-hidden>
            <DateRange task={task} today={today} />
          </span>
          <span className="sr-only">
            {fieldLabel(TASKS_COPY.dueDate, dueDay ? shortDay(dueDay) : TASKS_COPY.setDates)}
          </span>
        </ValueButton>
      </Row>
      <Row icon="flag" label={TASKS_COPY.priority}>
        <ValueButton
          {...triggerProps('priority')}
          aria-label={fieldLabel(TASKS_COPY.priority, PRIORITY_LABELS[priority])}
          disabledReason={off}
        >
          {priority === 'none' && <EmptyValue>{TASKS_COPY.noPriority}</EmptyValue>}
          <PriorityFlag priority={priority} className="type-body" />
        </ValueButton>
      </Row>

      {showsMore && (
        <>
          <Row icon="clock" label={TASKS_COPY.estimate}>
            <EstimateValue
              estimateMs={task.estimateMs}
              canEdit={canEdit}
              onChange={(estimateMs) => onChange({ estimateMs })}
            />
          </Row>
          <Row icon="subtask" label={TASKS_COPY.subtasks}>
            {task.subtasks && subtaskLine(task.subtasks.done, task.subtasks.count)}
          </Row>
          <Row icon="listDots" label={TASKS_COPY.listLabel}>
            {list && <CutText>{list.name}</CutText>}
          </Row>
          {task.picture === null && task.pictureCount > 0 && (
            <Row icon="image" label={TASKS_COPY.image}>
              <PictureThumb task={task} />
            </Row>
          )}
          {moreRows}
        </>
      )}
      <button
        type="button"
        aria-expanded={showsMore}
        data-tip={TASKS_COPY.moreFields}
        onClick={() => setShowsMore(!showsMore)}
        className="flex min-h-7 items-center gap-2 justify-self-start rounded-control text-muted transition-colors duration-80 type-caption hover:text-primary any-pointer-coarse:min-h-11"
      >
        <TaskIcon name="caret" className={cx('size-3.5', showsMore && 'rotate-180')} />
        {TASKS_COPY.moreFields}
      </button>

      {card && open === 'status' && (
        <TaskStatusMenu {...card} statuses={statuses} current={status.key} onPick={(status) => pick({ status })} />
      )}
      {card && open === 'assignee' && (
        <TaskAssigneeMenu
          {...card}
          people={roster.filter(({ agent }) => !agent)}
          agents={agents}
          current={assignee}
          onPick={(assignee) => pick({ assignee })}
        />
      )}
      {card && open === 'due' && (
        <TaskDatesMenu
          {...card}
          startDay={startDay}
          dueDay={dueDay}
          today={today}
          onPick={(field, day) => onChange(field === 'start' ? { startDay: day } : { dueDay: day })}
        />
      )}
      {card && open === 'priority' && (
        <TaskPriorityMenu {...card} current={priority} onPick={(priority) => pick({ priority })} />
      )}
    </div>
  )
}

/**
 * Only the due day goes through `CardDue`, which also gets `today` and whether the status is
 * closed. The start day is plain text.
 */
function DateRange({ task: { startDay, dueDay, status }, today }: { task: Task; today: string }) {
  if (!startDay && !dueDay) return <EmptyValue>{TASKS_COPY.setDates}</EmptyValue>
  // Two days read as start, dash, due. With one day the dash is left out and that day stands
  // alone.
  return (
    <>
      {startDay && shortDay(startDay)}
      {startDay && dueDay && ' – '}
      {dueDay && <CardDue day={dueDay} closed={status.closed} today={today} />}
    </>
  )
}
