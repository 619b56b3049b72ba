// What a card shows of its task, in its column and as the copy that follows the pointer.

import type { ReactNode } from 'react'
import type { Task, TaskList, TaskPerson } from '../../../../bridge/tasks/task'
import type { ListField } from '../../../../bridge/tasks/task-fields'
import { Pill } from '../../../shared/controls/pill'
import { cx } from '../../../shared/cx'
import { OthersBadge } from '../../../shared/drag/moving-copy'
import { CardDue } from '../../../shared/tasks/card-due'
import { PriorityFlag } from '../../../shared/tasks/priority-flag'
import { PersonFace } from '../../common/person-face'
import { TaskIcon } from '../../common/task-icon'
import { listTitle } from '../../common/task-labels'
import { CutText } from '../../pickers/picker-list'
import { StatusPill } from '../../pickers/value-marks'
import { ROW_COPY } from '../row-copy'
import { subtasksDoneLabel } from './board-copy'
import type { CardFields } from './board-layout'
import { labelsOf } from './card-labels'

export const CARD_CLASS = 'relative rounded-card border bg-surface'
const EMPHASIS_CLASS = 'font-semibold! text-primary'

/** The same for every card of a board. */
export type CardLook = {
  readonly fields: CardFields
  readonly labelFields: readonly ListField[]
  /** The lists that cards name. Empty on the board of one list. */
  readonly lists: readonly TaskList[]
  /** The status shows instead of the list's name. */
  readonly showStatus: boolean
  readonly people: readonly TaskPerson[]
  readonly today: string
}

type CardProps = { readonly task: Task; readonly look: CardLook }

export function CardFace({ task, look, title }: CardProps & { title: ReactNode }) {
  const list = look.lists.find(({ id }) => id === task.listId)
  const listName = list && listTitle(list, look.lists)
  const labels = [...new Set(labelsOf(task, look.labelFields))]
  return (
    <div className="flex flex-col gap-2 px-3 py-2.5">
      {title}
      {look.showStatus && (
        <div className="flex">
          <StatusPill status={task.status} />
        </div>
      )}
      {!look.showStatus && listName && <CutText className="-mt-1.5 text-muted type-caption">{listName}</CutText>}
      {labels.length > 0 && (
        <div className="flex flex-wrap gap-1">
          {labels.map((label) => (
            <Pill key={label} tone="slate">
              {label}
            </Pill>
          ))}
        </div>
      )}
      <FieldRow task={task} look={look} />
    </div>
  )
}

export function CardTitle({ task }: { task: Task }) {
  return (
    <span
      dir="auto"
      className={cx('line-clamp-4 text-left wrap-anywhere', task.status.closed && 'text-muted line-through')}
    >
      {task.title || ROW_COPY.untitled}
    </span>
  )
}

/** `others` is the number of cards that travel with this one. */
export function CardCopy({ task, look, others }: CardProps & { others: number }) {
  return (
    <div className={cx(CARD_CLASS, 'border-border shadow-float motion-safe:rotate-2')}>
      <CardFace task={task} look={look} title={<CardTitle task={task} />} />
      <OthersBadge others={others} />
    </div>
  )
}

function FieldRow({ task, look: { fields, people, today } }: CardProps) {
  const { on, pronounced } = fields
  const hasPriority = on.priority && task.priority !== 'none'
  const dueDay = on.due && task.dueDay
  const subtasks = on.subtasks && task.subtasks?.count ? task.subtasks : null
  const assignee = on.assignee && task.assignee
  if (!hasPriority && !dueDay && !subtasks && !assignee) return null

  const isNamed = pronounced === 'assignee'
  return (
    <div className="flex min-h-5.5 flex-wrap items-center gap-x-2.5 gap-y-1 text-muted type-caption">
      {hasPriority && (
        <PriorityFlag priority={task.priority} className={cx(pronounced === 'priority' && 'font-semibold')} />
      )}
      {dueDay && <CardDue day={dueDay} closed={task.status.closed} today={today} pronounced={pronounced === 'due'} />}
      {subtasks && (
        <span
          role="img"
          aria-label={subtasksDoneLabel(subtasks.done, subtasks.count)}
          className={cx('flex items-center gap-1 tabular-nums', pronounced === 'subtasks' && EMPHASIS_CLASS)}
        >
          <TaskIcon name="subtask" className="size-3" />
          {subtasks.done}/{subtasks.count}
        </span>
      )}
      {assignee && (
        <span className="ml-auto flex min-w-0 items-center gap-1.5">
          <PersonFace person={assignee} people={people} named={!isNamed} />
          {isNamed && <CutText className={EMPHASIS_CLASS}>{assignee.name}</CutText>}
        </span>
      )}
    </div>
  )
}
