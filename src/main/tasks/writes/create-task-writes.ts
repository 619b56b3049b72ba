import { z } from 'zod'
import { orNull } from '../../../bridge/or-null'
import { readableList } from '../../../bridge/readable-list'
import type { AddableSpace, NeighbourPlace, NewTask, TaskChange } from '../../../bridge/tasks/task-change'
import type { Refused } from '../../backend/api/api-answer'
import { askFields, askRoute, unreadReply } from '../../backend/api/ask-route'
import type { Requests } from '../../backend/api/create-calls-requests'
import { mapActionRefusal, mapWorkspaceRefusal, missingRoute } from '../../backend/api/refusals'
import type { Log } from '../../backend/logger'
import type { TaskRows } from '../records/create-task-rows'
import { toStatus } from '../records/task-records'
import { savedTaskSchema, sentStatusSchema, sentTaskSchema, textOrNull } from '../records/task-replies'
import { firstIssueOf, invalidChoice, isInvalidBody, missingFeature, NOT_AVAILABLE, sentenceOf } from '../task-refusals'
import { tasksPath } from '../tasks-path'
import { changeBody, newTaskBody } from './write-bodies'

export const WRITE_CHANGING_ROUTES = ['tasks-create', 'tasks-update', 'tasks-place', 'tasks-undo', 'tasks-delete']

/** An older server refuses a change that holds one of these. The days aren't among them: it refuses those by value. */
const PANEL_FIELDS = ['assigneeAgentId', 'description', 'estimateMs', 'fields', 'timelineColor'] as const
const BOARD_CHANGED_CODES = new Set(['anchor_not_found', 'anchor_moved', 'stale_order'])
const NOT_MOVABLE_CODES = new Set(['subtask_not_movable', 'placement_blocked'])
const NOT_UNDONE_CODES = new Set(['changed_since', 'already_undone', 'not_undoable'])
const NOT_UNDONE = 'That change can’t be undone any more.'
const INVALID_DATES = { status: 'invalid', field: 'dates' } as const

const named = z.object({ id: z.string(), name: z.string() })
const addableFolderSchema = named
  .extend({
    folderless: z.boolean().nullish(),
    parentHidden: z.boolean().nullish(),
    lists: named.extend({ statuses: sentStatusSchema.transform(toStatus).array() }).array(),
  })
  .transform(({ folderless, parentHidden, ...folder }) => ({ ...folder, row: !folderless && !parentHidden }))
const addableSchema: z.ZodType<{ readonly spaces: readonly AddableSpace[] }> = z.object({
  spaces: named.extend({ folders: addableFolderSchema.array() }).array(),
})
const peopleSchema = z
  .object({ members: readableList(z.object({ userId: z.string(), name: z.string() })) })
  .transform(({ members }) => ({ people: members.map(({ userId, name }) => ({ id: userId, name })) }))
/** A change that changed nothing has no id. */
const updatedSchema = savedTaskSchema.extend({ changeId: textOrNull })
const placedSchema = z.object({ task: orNull(sentTaskSchema), changeId: textOrNull })

type Deps = { readonly requests: Requests; readonly rows: TaskRows; readonly log: Log }

/** The writes of one task, and the two reads that their pickers need. A write answers the task as it was saved. */
export function createTaskWrites({ requests, rows, log }: Deps) {
  return {
    addableLists: () =>
      askFields(requests, {
        route: 'tasks-addable-lists',
        request: { method: 'GET', path: tasksPath('addable-lists') },
        reply: addableSchema,
        refused: mapWorkspaceRefusal(requests, missingFeature),
      }),

    listPeople: async (listId: string) =>
      askFields(requests, {
        route: 'tasks-people',
        request: { method: 'GET', path: tasksPath('lists', listId, 'people') },
        reply: peopleSchema,
        refused: mapWorkspaceRefusal(requests, missingRoute),
      }),

    async create(task: NewTask, workspaceId?: string) {
      const route = 'tasks-create'
      const body = { ...newTaskBody(task), ...(task.isMilestone === true && { isMilestone: true }) }
      const bound = requests.bound(workspaceId)
      const answer = await askRoute(bound, {
        route,
        request: { method: 'POST', path: tasksPath('lists', task.listId, 'tasks'), body },
        reply: savedTaskSchema,
        refused: mapActionRefusal(requests, (refused) => createRefusal(refused, task)),
      })
      if (answer.status !== 'ok') return orForbidden(answer, bound)
      return { status: 'ok', task: await rows.row(route, answer.reply.task) } as const
    },

    /** `workspaceId` is where the person made the change, for one that waited in the page. */
    async update(taskId: string, change: TaskChange, workspaceId?: string) {
      const route = 'tasks-update'
      const bound = requests.bound(workspaceId)
      const answer = await askRoute(bound, {
        route,
        request: { method: 'PATCH', path: tasksPath(taskId), body: changeBody(change) },
        reply: updatedSchema,
        refused: mapActionRefusal(requests, (refused) => updateRefusal(refused, change)),
      })
      if (answer.status !== 'ok') return orForbidden(answer, bound)
      return { status: 'ok', task: await rows.row(route, answer.reply.task), changeId: answer.reply.changeId } as const
    },

    async place(taskId: string, place: NeighbourPlace, workspaceId?: string) {
      const route = 'tasks-place'
      const answer = await askRoute(requests.bound(workspaceId), {
        route,
        request: { method: 'PATCH', path: tasksPath(taskId), body: place },
        reply: placedSchema,
        refused: mapActionRefusal(requests, placeRefusal),
      })
      if (answer.status !== 'ok') return answer
      const { task, changeId } = answer.reply
      // An older server takes the body for a change of fields, and records that.
      if (changeId !== null) {
        log.warn('tasks.place_not_kept', { route })
        return { status: 'not-placed' } as const
      }
      if (task === null) log.warn('tasks.placed_unread', { route })
      return { status: 'ok', task: task && (await rows.row(route, task)) } as const
    },

    async undo(taskId: string, changeId: string) {
      const route = 'tasks-undo'
      const answer = await askRoute(requests, {
        route,
        request: { method: 'POST', path: tasksPath(taskId, 'changes', changeId, 'undo') },
        reply: savedTaskSchema,
        refused: mapActionRefusal(requests, undoRefusal),
      })
      if (answer.status !== 'ok') return answer
      return { status: 'ok', task: await rows.row(route, answer.reply.task) } as const
    },

    /** A deferred delete names its workspace, because another may be chosen by then. Null means the chosen one. */
    async deleteTask(taskId: string, workspaceId: string | null) {
      return askFields(requests, {
        route: 'tasks-delete',
        request: { method: 'DELETE', path: tasksPath(taskId), query: workspaceId ? { merchantId: workspaceId } : {} },
        reply: unreadReply,
        refused: mapActionRefusal(requests, deleteRefusal),
      })
    },
  }
}

/** "refused" means that the person still sees the place, which isn't so if the whole workspace was closed to them. */
async function orForbidden<Failure extends { readonly status: string }>(failure: Failure, asked: Requests) {
  const isClosed = failure.status === 'refused' && (await asked.forgetPick(asked.current()))
  return isClosed ? ({ status: 'forbidden' } as const) : failure
}

function createRefusal(refused: Refused, { isMilestone, startDay }: NewTask) {
  if (isInvalidBody(refused) && isMilestone) return NOT_AVAILABLE
  if (isInvalidBody(refused) && startDay !== undefined) return INVALID_DATES
  return invalidChoice(refused) ?? missingRoute(refused)
}

function updateRefusal(refused: Refused, change: TaskChange) {
  const message = refused.status === 400 && refused.code === 'invalid_custom_fields' ? firstIssueOf(refused) : null
  if (message !== null) return { status: 'field-refused', message } as const
  if (isInvalidBody(refused)) {
    if (change.startDay !== undefined || change.dueDay !== undefined) return INVALID_DATES
    if (PANEL_FIELDS.some((field) => change[field] !== undefined)) return NOT_AVAILABLE
  }
  return invalidChoice(refused) ?? missingRoute(refused)
}

function placeRefusal(refused: Refused) {
  if (isInvalidBody(refused)) return { status: 'not-placed' } as const
  if (BOARD_CHANGED_CODES.has(refused.code ?? '')) return { status: 'board-changed' } as const
  return NOT_MOVABLE_CODES.has(refused.code ?? '') ? ({ status: 'not-movable' } as const) : missingRoute(refused)
}

function undoRefusal(refused: Refused) {
  const isNotUndone = refused.status === 409 && NOT_UNDONE_CODES.has(refused.code ?? '')
  return isNotUndone
    ? ({ status: 'not-undone', message: sentenceOf(refused) ?? NOT_UNDONE } as const)
    : missingRoute(refused)
}

/** A task that is already gone counts as deleted. */
function deleteRefusal(refused: Refused) {
  if (refused.code === 'not_found') return { status: 'ok' } as const
  return refused.status === 405 ? NOT_AVAILABLE : missingRoute(refused)
}
