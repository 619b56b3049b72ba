/*
 * Orders tasks by one column and leaves the given array as it was. `sortTasks` first works out one
 * value for each task and only then compares, so a date is parsed once for each task and not at
 * every comparison. A null value stands for "nothing to sort by".
 */
import { TASK_PRIORITIES, type Task, type TaskPerson, type TaskStatus } from '../../../../bridge/tasks/task'
import { fieldIdOf, type ListColumn, TITLE_KEY } from '../../controls/list-columns'
import type { ListSort } from '../../controls/list-layout'
import { fieldSortValue } from '../../values/field-text'
import { progressPercent } from './list-progress'

type SortValue = number | string | null
/** What the values of custom fields need. */
type SortContext = { readonly columns?: readonly ListColumn[]; readonly people?: readonly TaskPerson[] }

/** Ignores case and accents, and puts "Task 2" before "Task 10". */
export const compareTexts = new Intl.Collator(undefined, { sensitivity: 'base', numeric: true }).compare

/** Stable: tasks with equal values keep their order. */
export function sortTasks(
  tasks: readonly Task[],
  sort: ListSort | null,
  statuses: readonly TaskStatus[],
  context: SortContext = {},
): readonly Task[] {
  // Without a sort the same array comes back, not a copy.
  if (!sort) return tasks
  const dir = sort.dir === 'desc' ? -1 : 1
  return tasks
    .map((task) => ({ task, value: sortValueOf(task, sort.field, statuses, context) }))
    .sort((one, other) => compareValues(one.value, other.value, dir))
    .map(({ task }) => task)
}

function sortValueOf(task: Task, key: string, statuses: readonly TaskStatus[], context: SortContext): SortValue {
  switch (key) {
    case TITLE_KEY:
      return task.title
    case 'status': {
      const index = statuses.findIndex((status) => status.key === task.status.key)
      // A status that the list doesn't know sorts after the known ones: with three statuses they
      // get 0 to 2, and it gets 3.
      return index < 0 ? statuses.length : index
    }
    case 'assignee':
      return task.assignee?.name ?? null
    case 'due':
      return dayNumber(task.dueDay)
    case 'start':
      return dayNumber(task.startDay)
    case 'priority':
      return task.priority === 'none' ? null : TASK_PRIORITIES.indexOf(task.priority)
    case 'estimate':
      // An estimate of 0 counts as none.
      return task.estimateMs || null
    case 'progress':
      return progressPercent(task)
  }
  const fieldId = fieldIdOf(key)
  if (fieldId === null) return null
  const detail = context.columns?.find((column) => column.key === key)?.detail ?? null
  return fieldSortValue(task.fields[fieldId], detail, context.people ?? [])
}

const dayNumber = (day: string | null) => (day === null ? null : Date.parse(day))

/** In both directions numbers come before texts, and no value comes last. */
function compareValues(one: SortValue, other: SortValue, dir: 1 | -1): number {
  // `dir` is left out here on purpose: 2, null and 5 sorted downwards give 5, 2, null.
  if (one === null || other === null) return Number(one === null) - Number(other === null)
  if (typeof one === 'number') return typeof other === 'number' ? (one - other) * dir : -1
  return typeof other === 'number' ? 1 : compareTexts(one, other) * dir
}
