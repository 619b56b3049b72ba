/*
 * Lists the caller's open tasks for the inbox and lets them finish or reopen one. Both changes go
 * through the shared task store, so the list and My work read the result from the same records.
 * The selection of own tasks and the test for open ones are exported, because My work builds on
 * them too.
 */
import { taskOrderKey } from '../../../src/bridge/inbox/inbox-tasks'
import { type Caller, empty, json, type ProductRoute, refuse } from '../route'
import type { PlatformState } from '../state'
import { canSee, hasRole, withTask } from '../tasks/task-access'
import { type StoredTask, spaceOf, statusOf } from '../tasks/task-model'
import { taskStore } from '../tasks/task-store'
import { changeTask } from '../tasks/writes/task-changes'
import { assigneeJson, projectJson } from './item-json'
import { INBOX } from './item-routes'

const MOST_TASKS = 50
const VIEW_ONLY = refuse(403, 'forbidden', { userMessage: 'You can only view this list.' })

/** The caller's open tasks: the same records as in the tasks area. */
export function taskRoutes(state: PlatformState): ProductRoute[] {
  const change = (verb: string, category: 'done' | 'open'): ProductRoute => ({
    method: 'POST',
    path: `${INBOX}/tasks/:id/${verb}`,
    answer: (request) =>
      withTask(state, request, { id: request.params.id }, (task) => {
        // Finding the task isn't enough to change it: a caller below member gets a 403 and the
        // task stays as it was.
        if (!hasRole(request, task.list, 'member')) return VIEW_ONLY
        // The list's first status of the category is taken. Reopening thus doesn't restore an
        // earlier `active` status, and a list without a match answers 409, such as
        // `no_done_status`.
        const status = task.list.statuses.find((candidate) => candidate.category === category)
        if (!status) return refuse(409, `no_${category}_status`)
        changeTask(state, request, task, { status: status.key })
        return empty(204)
      }),
  })

  return [
    {
      method: 'GET',
      path: `${INBOX}/tasks`,
      answer(request) {
        // Counted before the cut: 63 open tasks give 50 in the answer, a total of 63 and
        // `truncated` true. Exactly 50 isn't truncated.
        const own = ownTasks(state, request).filter(isOpen)
        return json({
          tasks: own.slice(0, MOST_TASKS).map((task) => taskJson(state, request, task)),
          totalCount: own.length,
          truncated: own.length > MOST_TASKS,
          projects: state.company.clients.map(projectJson),
        })
      },
    },
    change('done', 'done'),
    change('reopen', 'open'),
  ]
}

/** Assigned to the caller, the soonest due first. */
export function ownTasks(state: PlatformState, caller: Caller): StoredTask[] {
  // Finished and cancelled tasks stay in, since My work needs the finished ones; callers filter
  // for themselves. A task in a list that the caller can't see is left out even if it is assigned
  // to them.
  const store = taskStore(state, caller.workspace)
  return [...store.tasks.values()]
    .filter((task) => task.assignee?.id === caller.person.id && canSee(caller, task.list, store))
    .sort((one, other) => (taskOrderKey(one) < taskOrderKey(other) ? -1 : 1))
}

/**
 * A task in progress counts as open too.
 */
export const isOpen = (task: StoredTask) => ['open', 'active'].includes(statusOf(task).category)

function taskJson(state: PlatformState, caller: Caller, { id, title, list, status, priority, dueDay }: StoredTask) {
  return {
    ...{ id, title, status, priority },
    spaceName: spaceOf(list).name,
    listId: list.id,
    listName: list.name,
    projectId: list.folder.id, // A client's folder has the client's id.
    assignee: assigneeJson(state, caller.person),
    dueDate: dueDay && `${dueDay}T00:00:00.000Z`,
    statusColumns: list.statuses,
    edit: hasRole(caller, list, 'member') ? {} : null,
  }
}
