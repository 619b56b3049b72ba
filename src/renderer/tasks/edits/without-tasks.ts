/*
 * Takes hidden task ids out of the loaded view data, whichever view it is. The set of ids first
 * grows to take in subtasks, found among the tasks of that same data, and then each list is
 * filtered against the larger set. Where a group carries a total, that falls by the number of
 * tasks taken from it.
 */
import type { Task } from '../../../bridge/tasks/task'
import type { TaskViewData } from '../../../bridge/tasks/task-view'
import { loadedTasks } from '../common/find-task'
import { mapLevels, withDays } from './with-edits'

/** The view without these tasks and their subtasks, as while a delete can still be undone. */
export function withoutTasks(data: TaskViewData, hidden: ReadonlySet<string>): TaskViewData {
  if (hidden.size === 0) return data
  const removed = hiddenWithSubtasks(loadedTasks(data), hidden)
  const kept = (tasks: readonly Task[]) => tasks.filter(({ id }) => !removed.has(id))
  function keptAndCounted(group: { readonly tasks: readonly Task[]; readonly total: number }) {
    const tasks = kept(group.tasks)
    // Lowered, not recounted, since a total may count more than `tasks` holds: 120 with 2 of 50
    // tasks hidden becomes 118.
    return { tasks, total: Math.max(0, group.total - (group.tasks.length - tasks.length)) }
  }

  switch (data.view) {
    case 'list': {
      const sections = data.sections.map((section) => ({
        ...section,
        tasks: kept(section.tasks),
        ...(section.subtasks && { subtasks: mapLevels(section.subtasks, kept) }),
      }))
      return { ...data, sections }
    }
    case 'board':
      return { ...data, columns: data.columns.map((column) => ({ ...column, ...keptAndCounted(column) })) }
    case 'calendar':
    case 'timeline':
      return withDays(data, { tasks: kept(data.tasks), unscheduled: keptAndCounted(data.unscheduled) })
  }
}

/** The hidden ids and those of all their descendants among `tasks`, which may come in any order. */
export function hiddenWithSubtasks(
  tasks: readonly Pick<Task, 'id' | 'parentId'>[],
  hidden: ReadonlySet<string>,
): ReadonlySet<string> {
  const ids = new Set(hidden)
  let sizeBefore = 0
  // Passes repeat until one adds nothing. If a grandchild is listed before its parent, the first
  // pass adds the parent and the second the grandchild. Ids are only ever added, so even a loop of
  // parents ends.
  while (ids.size > sizeBefore) {
    sizeBefore = ids.size
    for (const { id, parentId } of tasks) if (parentId !== null && ids.has(parentId)) ids.add(id)
  }
  return ids
}
