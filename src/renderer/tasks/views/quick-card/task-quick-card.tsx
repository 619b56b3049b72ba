/*
 * Shows one task's main values in a card next to the element that carries its anchor attribute,
 * and lets status, assignee and due date be changed there. `TaskQuickCard` looks after the anchor:
 * it searches the page for it, searches again as the DOM changes, and closes when it is gone.
 * `OpenCard` draws the values and opens at most one picker, whose choice goes through `edit` to
 * `actions.onEdit`. The card keeps no copy of the task, so a changed value appears once a new
 * `task` prop arrives.
 */
import { type ReactNode, useEffectEvent, useLayoutEffect, useState } from 'react'
import type { Task, TaskList, TaskPerson } from '../../../../bridge/tasks/task'
import { Button } from '../../../shared/controls/button'
import { IconButton } from '../../../shared/controls/icon-button'
import { shortDay } from '../../../shared/tasks/days'
import { formatDuration } from '../../../shared/tasks/durations'
import { PRIORITY_LABELS } from '../../../shared/tasks/priority-labels'
import { TaskIcon } from '../../common/task-icon'
import { barLabel, fieldLabel } from '../../common/task-labels'
import { TASKS_COPY } from '../../common/tasks-copy'
import type { TaskViewActions } from '../../data/use-view-actions'
import type { TaskDraft } from '../../edits/task-draft'
import { TaskPersonMenu, TaskStatusMenu } from '../../pickers/attribute-menus'
import { TaskDueMenu } from '../../pickers/date-menus'
import { focusOnMount } from '../../pickers/focus-on-mount'
import { PickerCard } from '../../pickers/picker-card'
import { useOpenMenu } from '../../pickers/use-open-menu'
import { AssigneeFace, StatusPill } from '../../pickers/value-marks'
import { ROW_COPY } from '../row-copy'
import { cardAnchorOf } from './card-anchor'
import { FailureLine } from './failure-lines'

const QUICK_CARD_COPY = {
  unassigned: 'Unassigned',
  empty: 'None',
  startOff: 'This changes the due date. Open the task to change its start.',
}
/**
 * Shared by the buttons and the plain values, so a row keeps its layout whether or not it can be
 * edited.
 */
const VALUE_CLASS = 'flex min-h-8 min-w-0 items-center gap-2 rounded-control px-2 text-left'

type Field = 'status' | 'assignee' | 'due'

type QuickCardProps = {
  readonly task: Task | null
  readonly list: TaskList | null
  readonly people: readonly TaskPerson[]
  readonly today: string
  readonly actions: TaskViewActions
  readonly onOpenTask: (taskId: string) => void
  /**
   * Also called while `task` is null, and possibly many times in a row, so calling it with nothing
   * open must do no harm.
   */
  readonly onClose: () => void
}

/** A task in brief, beside its mark. It follows a mark that is drawn again, and closes when there is none. */
export function TaskQuickCard({ task, ...props }: QuickCardProps) {
  const taskId = task?.id
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  // Gives the effect below the newest `onClose` without listing it as a dependency, so a new
  // callback on each render doesn't rebuild the observer.
  const close = useEffectEvent(props.onClose)
  useLayoutEffect(() => {
    function find() {
      const found = taskId ? cardAnchorOf(taskId) : null
      setAnchor(found)
      if (!found) close()
    }
    // The first search runs here because the observer reports only later changes. In a layout
    // effect the anchor is set before the browser paints.
    find()
    const observer = new MutationObserver(find)
    // Watches for nodes added or removed anywhere in the page, which covers a mark replaced by a
    // new element. A change of attributes alone doesn't start a search.
    observer.observe(document.body, { childList: true, subtree: true })
    return () => observer.disconnect()
  }, [taskId])
  // The key gives each task a fresh card, so a menu left open for one task doesn't carry over to
  // the next.
  return task && anchor && <OpenCard key={task.id} {...props} task={task} anchor={anchor} />
}

function OpenCard(props: QuickCardProps & { readonly task: Task; readonly anchor: HTMLElement }) {
  const { task, list, people, today, actions, anchor, onOpenTask, onClose } = props
  const { assignee, status, startDay, dueDay } = task
  const menu = useOpenMenu<Field>()
  // An assignee who is missing from `people` is put in front, so the picker can still show the
  // current choice. With Ann assigned and only Ben in `people`, the roster is Ann, Ben.
  const roster = assignee && !people.some(({ id }) => id === assignee.id) ? [assignee, ...people] : people
  const statuses = list?.statuses ?? []
  const who = assignee?.name ?? QUICK_CARD_COPY.unassigned
  // `||` rather than `??`, so an empty label also becomes the "None" text.
  const dates = barLabel(startDay && shortDay(startDay), dueDay && shortDay(dueDay)) || QUICK_CARD_COPY.empty

  function edit(draft: TaskDraft) {
    menu.close()
    actions.onEdit(task.id, draft)
  }
  function openTask() {
    onClose()
    onOpenTask(task.id)
  }
  function control(field: Field, label: string, value: ReactNode, tip?: string) {
    const statusOff = field === 'status' && statuses.length === 0 ? TASKS_COPY.statusOff : null
    // A task that can't be edited gives that reason first, even if its list has no statuses
    // either. The missing statuses matter only for an editable task, and only in the status row.
    const offReason = task.canEdit ? statusOff : ROW_COPY.cannotChange
    // The reason becomes the tip of a plain value, so there is no button that could open a menu.
    if (offReason) return plain(value, offReason)
    return (
      <button
        type="button"
        aria-label={label}
        data-tip={tip}
        {...menu.triggerProps(field)}
        className={`${VALUE_CLASS} w-full hover:bg-hover`}
      >
        {value}
      </button>
    )
  }

  const person = (
    <>
      <AssigneeFace person={assignee} people={roster} />
      <span className="truncate">{who}</span>
    </>
  )
  // The labels are the keys, and the rows are drawn in the order written here. Two equal labels
  // would collapse into one row.
  const rows = {
    [TASKS_COPY.status]: control('status', fieldLabel(TASKS_COPY.status, status.label), <StatusPill status={status} />),
    [TASKS_COPY.assignee]: control('assignee', fieldLabel(TASKS_COPY.assignee, who), person),
    [TASKS_COPY.dates]: control(
      'due',
      fieldLabel(TASKS_COPY.dueDate, dates),
      dates,
      startDay ? QUICK_CARD_COPY.startOff : undefined,
    ),
    [TASKS_COPY.estimate]: plain(task.estimateMs ? formatDuration(task.estimateMs) : QUICK_CARD_COPY.empty),
    [TASKS_COPY.priority]: plain(task.priority === 'none' ? QUICK_CARD_COPY.empty : PRIORITY_LABELS[task.priority]),
    [TASKS_COPY.list]: plain([list?.folderName, list?.name].filter(Boolean).join(' / ') || QUICK_CARD_COPY.empty),
  }

  return (
    <PickerCard anchor={anchor} label={task.title} width="w-80" tall onClose={onClose}>
      <div className="flex items-start gap-2 py-2 pr-2 pl-4">
        <h3 dir="auto" className="wrap-break-word min-w-0 grow pt-1 type-strong">
          {task.title}
        </h3>
        <IconButton ref={focusOnMount} label={TASKS_COPY.close} size="icon-small" onClick={onClose}>
          <TaskIcon name="close" />
        </IconButton>
      </div>
      <FailureLine taskId={task.id} actions={actions} />
      <dl className="pr-2 pl-4">
        {Object.entries(rows).map(([label, value]) => (
          <div key={label} className="flex items-center">
            <dt className="w-20 shrink-0 text-secondary type-caption">{label}</dt>
            <dd className="min-w-0 grow">{value}</dd>
          </div>
        ))}
      </dl>
      <div className="p-3">
        <Button variant="secondary" size="bar" className="w-full" onClick={openTask}>
          {ROW_COPY.openTask}
        </Button>
      </div>
      {menu.card && menu.name === 'status' && (
        <TaskStatusMenu {...menu.card} statuses={statuses} current={status.key} onPick={(status) => edit({ status })} />
      )}
      {menu.card && menu.name === 'assignee' && (
        <TaskPersonMenu
          {...menu.card}
          people={roster}
          currentId={assignee?.id ?? null}
          onPick={(assignee) => edit({ assignee })}
        />
      )}
      {menu.card && menu.name === 'due' && (
        <TaskDueMenu {...menu.card} day={dueDay} today={today} onPick={(dueDay) => edit({ dueDay })} />
      )}
    </PickerCard>
  )
}

function plain(value: ReactNode, tip?: string) {
  return (
    <span data-tip={tip} className={VALUE_CLASS}>
      {value}
    </span>
  )
}
