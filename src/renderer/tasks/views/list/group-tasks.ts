/*
 * Splits a list's tasks into the groups that the list shows, by status, priority or assignee, or
 * into a single group. Each real grouping works in two steps: the tasks are gathered in a map by
 * key, then an ordered row of heads is matched against that map. The heads decide the order and
 * the map decides which of them appear, so a head and its tasks must build their key in the same
 * way.
 */
import {
  TASK_PRIORITIES,
  type Task,
  type TaskPerson,
  type TaskPriority,
  type TaskStatus,
} from '../../../../bridge/tasks/task'
import { PRIORITY_LABELS } from '../../../shared/tasks/priority-labels'
import { TASKS_COPY } from '../../common/tasks-copy'
import type { ListGrouping } from '../../controls/list-layout'
import { compareTexts } from './sort-tasks'

/** No person's id can be this. */
const UNASSIGNED_KEY = '*unassigned'

export type TaskGroup = {
  /**
   * Matches tasks to their head: the status's key, the priority itself, or the person's id. Empty
   * for an ungrouped list.
   */
  readonly key: string
  /** Empty for the one group of an ungrouped list, which has no head. */
  readonly label: string
  readonly mark:
    | { readonly kind: 'status'; readonly status: TaskStatus }
    | { readonly kind: 'priority'; readonly priority: TaskPriority }
    | { readonly kind: 'person'; readonly person: TaskPerson | null }
    | null
  readonly tasks: readonly Task[]
}
type GroupHead = Omit<TaskGroup, 'tasks'>

/**
 * Tasks keep their order inside a group. A group without tasks is left out, except that of the status `openKey`, whose
 * quick add somebody is typing in.
 */
export function groupTasks(
  tasks: readonly Task[],
  grouping: ListGrouping,
  statuses: readonly TaskStatus[],
  openKey: string | null = null,
): TaskGroup[] {
  switch (grouping) {
    case 'none':
      return [{ key: '', label: '', mark: null, tasks }]
    case 'status': {
      const byKey = tasksBy(tasks, ({ status }) => status.key)
      // Each group was made for at least one task, so its first task can supply the status.
      const met = [...byKey.values()].flatMap(([first]) => first?.status ?? [])
      // Tasks may carry a status that `statuses` doesn't list. Without a head their tasks would
      // vanish from the list, so these statuses follow the known ones.
      const unknown = met.filter((status) => !statuses.some(({ key }) => key === status.key))
      // Added only when missing, as setting it regardless would wipe out the tasks already
      // gathered there. The `unknown` heads are worked out before this, so a key that no status
      // has still shows nothing.
      if (openKey !== null && !byKey.has(openKey)) byKey.set(openKey, [])
      return filled([...statuses, ...unknown].map(statusHead), byKey)
    }
    case 'priority':
      return filled(
        TASK_PRIORITIES.map(priorityHead),
        tasksBy(tasks, ({ priority }) => priority),
      )
    case 'assignee': {
      const byId = tasksBy(tasks, ({ assignee }) => assignee?.id ?? UNASSIGNED_KEY)
      // The group of unassigned tasks yields no person here and drops out of the sort. Its head is
      // the null added on the next line, which puts it after all the people.
      const people = [...byId.values()].flatMap((own) => own.at(-1)?.assignee ?? []).sort(byNameAndId)
      return filled([...people, null].map(personHead), byId)
    }
  }
}

/**
 * Tasks are appended as they come, which is what keeps their order inside a group. The arrays are
 * new, so the caller's list isn't changed.
 */
function tasksBy(tasks: readonly Task[], keyOf: (task: Task) => string): Map<string, Task[]> {
  const byKey = new Map<string, Task[]>()
  for (const task of tasks) {
    const others = byKey.get(keyOf(task))
    if (others) others.push(task)
    else byKey.set(keyOf(task), [task])
  }
  return byKey
}

/**
 * An empty array still counts as present, which is how the group being typed in stays. With heads
 * A, B and C and a map of C and A, the result is A, then C.
 */
function filled(heads: readonly GroupHead[], tasksByKey: ReadonlyMap<string, readonly Task[]>): TaskGroup[] {
  return heads.flatMap((head) => {
    const tasks = tasksByKey.get(head.key)
    return tasks ? [{ ...head, tasks }] : []
  })
}

function statusHead(status: TaskStatus): GroupHead {
  return { key: status.key, label: status.label, mark: { kind: 'status', status } }
}

function priorityHead(priority: TaskPriority): GroupHead {
  return { key: priority, label: PRIORITY_LABELS[priority], mark: { kind: 'priority', priority } }
}

function personHead(person: TaskPerson | null): GroupHead {
  return {
    key: person?.id ?? UNASSIGNED_KEY,
    label: person?.name ?? TASKS_COPY.unassigned,
    mark: { kind: 'person', person },
  }
}

/**
 * The id settles equal names, so two people called the same keep a fixed order between renders.
 * Ids differ here because each person comes from a separate map key.
 */
function byNameAndId(one: TaskPerson, other: TaskPerson): number {
  return compareTexts(one.name, other.name) || (one.id < other.id ? -1 : 1)
}
