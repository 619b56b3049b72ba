import type { Caller } from '../../route'
import type { PlatformState } from '../../state'
import { byPosition } from '../task-json'
import { type List, type StoredTask, statusOf, type WorkspaceTasks } from '../task-model'
import { recordChange } from './task-changes'

export type Anchor = { readonly beforeId?: string; readonly afterId?: string }

/**
 * Puts top-level tasks beside the anchor, in the order given, or last without one. All lists share one order, because
 * a board's column mixes them.
 */
export function placeTasks(store: WorkspaceTasks, tasks: readonly StoredTask[], anchor: Anchor) {
  const others = [...store.tasks.values()]
    .filter((task) => task.parentId === null && !tasks.includes(task))
    .sort(byPosition)
  const anchorAt = others.findIndex(({ id }) => id === (anchor.beforeId ?? anchor.afterId))
  const at = anchorAt === -1 ? others.length : anchorAt + (anchor.beforeId ? 0 : 1)
  const next = others[at]?.position
  if (next === undefined) {
    for (const task of tasks) task.position = ++store.lastPosition
    return
  }
  const previous = others[at - 1]?.position ?? next - 1
  for (const [index, task] of tasks.entries()) {
    task.position = previous + ((next - previous) * (index + 1)) / (tasks.length + 1)
  }
}

/** The task and everything under it. */
export function familyOf(store: WorkspaceTasks, task: StoredTask): StoredTask[] {
  const subtasks = [...store.tasks.values()].filter(({ parentId }) => parentId === task.id)
  return [task, ...subtasks.flatMap((subtask) => familyOf(store, subtask))]
}

/** The key of the task's status in a list. One that the list lacks becomes its first of the same category. */
export function statusKeyIn({ statuses }: List, task: StoredTask): string {
  const { key, category } = statusOf(task)
  const status =
    statuses.find((candidate) => candidate.key === key) ??
    statuses.find((candidate) => candidate.category === category) ??
    statuses[0]
  return status?.key ?? key
}

/** Subtasks come along. */
export function moveToList(state: PlatformState, caller: Caller, family: readonly StoredTask[], list: List) {
  for (const task of family) {
    if (task.list === list) continue
    const status = statusKeyIn(list, task)
    recordChange(state, caller, task, { text: { field: 'List', before: task.list.name, after: list.name } })
    task.list = list
    task.status = status
    task.otherLists = task.otherLists.filter((other) => other !== list)
  }
}
