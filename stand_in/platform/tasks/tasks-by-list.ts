import type { List, StoredTask, WorkspaceTasks } from './task-model'

/**
 * The top-level tasks that a view of these lists has, in no order. A further list shows a task in its own views. A view
 * of both lists has it once, at home.
 */
export function tasksByList(store: WorkspaceTasks, lists: readonly List[]): ReadonlyMap<List, StoredTask[]> {
  const byList = new Map(lists.map((list): [List, StoredTask[]] => [list, []]))
  for (const task of store.tasks.values()) {
    const list = [task.list, ...task.otherLists].find((candidate) => byList.has(candidate))
    if (task.parentId === null && list) byList.get(list)?.push(task)
  }
  return byList
}
