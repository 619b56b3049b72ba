/*
 * Reads the task store of the caller's workspace and returns a tree of spaces, folders and lists,
 * with a summary of open work per space. Both results start from the same visible spaces, so each
 * space in the tree has an entry in the summary. Both also count through `openStatuses`, which
 * keeps the figure of a list and that of its space under one rule.
 */
import type { Caller } from '../../../route'
import type { PlatformState } from '../../../state'
import { canSee, roleIn, visibleLists } from '../../../tasks/task-access'
import { type List, usualStatusOf, type WorkspaceTasks } from '../../../tasks/task-model'
import { taskStore } from '../../../tasks/task-store'
import { tasksByList } from '../../../tasks/tasks-by-list'

/** The spaces, folders and lists that the caller may see, and their open work. */
export function sourcesFor(state: PlatformState, caller: Caller) {
  const store = taskStore(state, caller.workspace)
  const spaces = store.spaces.filter((space) => canSee(caller, space, store))
  // A folder must pass `canSee` and also give the caller a role. Spaces are compared as objects,
  // not by id, so folders must refer to the very space objects that the store holds.
  const sourceTree = spaces.map((space) => ({
    id: space.id,
    name: space.name,
    folders: store.folders
      .filter((folder) => folder.space === space && canSee(caller, folder, store) && roleIn(caller, folder))
      .map((folder) => {
        const lists = visibleLists(caller, store, folder)
        return {
          ...{ id: folder.id, name: folder.name, color: folder.color, listCount: lists.length },
          lists: lists.map((list) => ({
            ...{ id: list.id, name: list.name, color: list.color },
            taskCount: openStatuses(store, [list]).length,
          })),
        }
      }),
  }))
  const workloadBySpaceId = Object.fromEntries(
    spaces.map((space) => {
      const statuses = openStatuses(store, visibleLists(caller, store, space))
      const byStatus: Record<string, number> = {}
      // Three open tasks, two of which share a status, give a total of 3 with counts of 2 and 1. A
      // status without open tasks gets no key at all, so readers must allow for a missing one.
      for (const status of statuses) byStatus[status] = (byStatus[status] ?? 0) + 1
      return [space.id, { total: statuses.length, byStatus }]
    }),
  )
  return { sourceTree, workloadBySpaceId }
}

/** The status of each open task, without subtasks: the task screens count in the same way. */
function openStatuses(store: WorkspaceTasks, lists: readonly List[]): string[] {
  // The filter looks at what `usualStatusOf` returns, so a task counts as closed by that result.
  return [...tasksByList(store, lists).values()]
    .flat()
    .map(usualStatusOf)
    .filter((status) => status !== 'done' && status !== 'cancelled')
}
