import { TABLE_LIST_TASKS_MAX } from '../../../../src/bridge/tasks/task-pages'
import { json, type ProductRoute } from '../../route'
import type { PlatformState } from '../../state'
import { presetAvatar } from '../../web_app/resizer-routes'
import { fieldsJson } from '../detail/field-routes'
import { hasRole, peopleOf, TASKS } from '../task-access'
import type { List, StoredTask } from '../task-model'
import { taskStore } from '../task-store'
import { withScope } from '../views/view-scope'
import { issueRowJson } from './issue-row-json'

/** The Table: every top-level task of a place. */
export function tableRoutes(state: PlatformState): ProductRoute[] {
  const { people, agents } = state.company
  const namesById = (all: readonly { readonly id: string; readonly name: string }[]) =>
    Object.fromEntries(all.map(({ id, name }) => [id, name]))

  return [
    {
      method: 'GET',
      path: `${TASKS}/views/table`,
      answer: withScope(state, ({ request, place, lists, tasksOf }) => {
        const homes = new Set(lists)
        const visitors = [...taskStore(state, request.workspace).tasks.values()].filter(
          (task) => task.parentId === null && !homes.has(task.list) && task.otherLists.some((list) => homes.has(list)),
        )
        /** A visitor stands in the list through which it is here. */
        const listOf = (task: StoredTask): List =>
          homes.has(task.list) ? task.list : (task.otherLists.find((list) => homes.has(list)) ?? task.list)

        const byList = lists.map((list) => [...tasksOf(list), ...visitors.filter((task) => listOf(task) === list)])
        const shown = byList.flatMap((tasks) => tasks.slice(0, TABLE_LIST_TASKS_MAX))
        return json({
          lists: lists.map(({ id, name, statuses }) => ({ id, name, statuses })),
          tasks: shown.map((task) => ({ ...issueRowJson(state, request, task), listId: listOf(task).id })),
          customFields: lists.flatMap(fieldsJson),
          relabelledIds: visitors.map(({ id }) => id),
          truncatedListIds: lists
            .filter((_, at) => (byList[at]?.length ?? 0) > TABLE_LIST_TASKS_MAX)
            .map(({ id }) => id),
          canEditByTaskId: Object.fromEntries(shown.map((task) => [task.id, hasRole(request, task.list, 'member')])),
          userNamesById: namesById(people),
          agentNamesById: namesById(agents),
          userOptions: peopleOf(state, request.workspace, place).map(({ userId, name }) => ({
            id: userId,
            label: name,
            avatarUrl: null,
          })),
          agentOptions: agents.map(({ id, name }) => ({ id, label: name, avatarUrl: presetAvatar(name) })),
        })
      }),
    },
  ]
}
