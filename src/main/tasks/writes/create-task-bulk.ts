import { z } from 'zod'
import {
  type BulkMoveRequest,
  type BulkUpdateRequest,
  bulkPatchSchema,
  type ReorderRequest,
} from '../../../bridge/tasks/task-bulk'
import type { Refused } from '../../backend/api/api-answer'
import { askFields, unreadReply } from '../../backend/api/ask-route'
import type { Requests } from '../../backend/api/create-calls-requests'
import { mapActionRefusal, missingRoute } from '../../backend/api/refusals'
import { tasksPath } from '../tasks-path'
import { createStatusChanges } from './create-status-changes'

export const BULK_CHANGING_ROUTES = ['tasks-bulk-update', 'tasks-bulk-move', 'tasks-reorder', 'tasks-statuses']

const NOT_MOVABLE = new Map<string, 'subtask' | 'list' | 'status'>([
  ['subtask_not_movable', 'subtask'],
  ['invalid_list', 'list'],
  ['invalid_status', 'status'],
])
const OUT_OF_DATE = new Set(['anchor_not_found', 'anchor_moved', 'stale_order'])

const updatedSchema = z.object({
  updated: z.object({ id: z.string(), previous: bulkPatchSchema, current: bulkPatchSchema }).array(),
  failed: z.object({ id: z.string(), reason: z.string() }).array(),
})
export const taskPositionSchema = z.object({ listId: z.string(), status: z.string(), position: z.number() })
const movedSchema = z.object({
  moved: z.object({ id: z.string(), previous: taskPositionSchema, current: taskPositionSchema }).array(),
})
const partialSchema = z.object({ notPutBackIds: z.string().array() })

/** The writes that touch several tasks. Their undo is another such write, with the values that the first answered. */
export function createTaskBulk(requests: Requests) {
  return {
    bulkUpdate: (body: BulkUpdateRequest) =>
      askFields(requests, {
        route: 'tasks-bulk-update',
        request: { method: 'POST', path: tasksPath('bulk-update'), body },
        reply: updatedSchema,
        refused: mapActionRefusal(requests, missingRoute),
      }),

    bulkMove: (body: BulkMoveRequest) =>
      askFields(requests, {
        route: 'tasks-bulk-move',
        request: { method: 'POST', path: tasksPath('bulk-move'), body },
        reply: movedSchema,
        refused: mapActionRefusal(requests, moveRefusal),
      }),

    reorder: async (taskId: string, body: ReorderRequest) =>
      askFields(requests, {
        route: 'tasks-reorder',
        request: { method: 'POST', path: tasksPath(taskId, 'reorder'), body },
        reply: unreadReply,
        refused: mapActionRefusal(requests, reorderRefusal),
      }),

    ...createStatusChanges(requests),
  }
}

function moveRefusal(refused: Refused) {
  const why = refused.status === 400 ? NOT_MOVABLE.get(refused.code ?? '') : undefined
  if (why) return { status: 'not-movable', why } as const
  if (refused.status === 409 && refused.code === 'bulk_move_partial') {
    const notPutBackIds = partialSchema.safeParse(refused.body).data?.notPutBackIds ?? []
    return { status: 'partial', notPutBackIds } as const
  }
  return outOfDate(refused) ?? missingRoute(refused)
}

function reorderRefusal(refused: Refused) {
  if (refused.status === 400 && refused.code === 'invalid_status') return { status: 'invalid-status' } as const
  if (refused.status === 409 && refused.code === 'placement_blocked') return { status: 'blocked' } as const
  return outOfDate(refused) ?? missingRoute(refused)
}

function outOfDate({ status, code }: Refused) {
  return status === 409 && OUT_OF_DATE.has(code ?? '') ? ({ status: 'out-of-date' } as const) : null
}
