/*
 * Answers the Table in one response: lists, rows, custom fields, and the names and options needed
 * to show and edit them. withScope supplies the lists and a way to get their tasks. Each task is
 * kept together with the list it was reached through, because that may differ from the list it
 * belongs to, and several parts of the answer depend on the difference.
 */
import { TABLE_LIST_TASKS_MAX } from '../../../../src/bridge/tasks/task-pages'
import { json, type ProductRoute } from '../../route'
import type { PlatformState } from '../../state'
import { fieldsJson } from '../detail/field-routes'
import { hasRole, peopleOf, TASKS } from '../task-access'
import { withScope } from '../views/view-scope'
import { statusKeyIn } from '../writes/task-order'
import { issueRowJson } from './issue-row-json'

/** The Table: every top-level task of a place. */
export function tableRoutes(state: PlatformState): ProductRoute[] {
  const { people, manager } = state.company
  // The manager can be named and chosen like the other agents, and comes first.
  const agents = [manager, ...state.company.agents]
  const namesById = (all: readonly { readonly id: string; readonly name: string }[]) =>
    Object.fromEntries(all.map(({ id, name }) => [id, name]))

  return [
    {
      method: 'GET',
      path: `${TASKS}/views/table`,
      answer: withScope(state, ({ request, place, lists, tasksOf }) => {
        // The limit holds for each list by itself, so a long list takes no rows from the others.
        const shown = lists.flatMap((list) =>
          tasksOf(list)
            .slice(0, TABLE_LIST_TASKS_MAX)
            .map((task) => ({ task, list })),
        )
        // A list with exactly the maximum is complete and isn't reported as truncated. The right
        // to edit follows the task's own list, not the one it is shown in.
        return json({
          lists: lists.map(({ id, name, statuses }) => ({ id, name, statuses })),
          // A task of another list stands in the one through which it is here, with the status that means the same there.
          tasks: shown.map(({ task, list }) => ({
            ...issueRowJson(state, request, task),
            listId: list.id,
            status: statusKeyIn(list, task),
          })),
          customFields: lists.flatMap(fieldsJson),
          relabelledIds: shown.filter(({ task, list }) => task.list !== list).map(({ task }) => task.id),
          truncatedListIds: lists.filter((list) => tasksOf(list).length > TABLE_LIST_TASKS_MAX).map(({ id }) => id),
          canEditByTaskId: Object.fromEntries(
            shown.map(({ task }) => [task.id, hasRole(request, task.list, 'member')]),
          ),
          userNamesById: namesById(people),
          agentNamesById: namesById(agents),
          userOptions: peopleOf(state, request.workspace, place).map(({ userId, name }) => ({
            id: userId,
            label: name,
            avatarUrl: null,
          })),
          agentOptions: agents.map(({ id, name }) => ({ id, label: name, avatarUrl: null })),
        })
      }),
    },
  ]
}
