/*
 * Turns a task change, or a new task seen as one, into a request body by renaming keys and turning
 * days into UTC midnights.
 */
import type { NewSubtask, TaskChange } from '../../../bridge/tasks/task-change'
import { midnightUtc } from '../records/task-days'

/** A change under the API's names. What the change doesn't hold isn't sent. */
export function changeBody({ assigneeId, dueDay, startDay, estimateMs, fields, ...sameNames }: TaskChange) {
  // Spreading `false` adds no key, and only undefined is left out: `{ estimateMs: null }` becomes
  // `{ timeEstimateMs: null }`.
  return {
    ...sameNames,
    ...(assigneeId !== undefined && { assigneeUserId: assigneeId }),
    ...(startDay !== undefined && { plannedStartAt: midnightUtc(startDay) }),
    ...(dueDay !== undefined && { dueDate: midnightUtc(dueDay) }),
    ...(estimateMs !== undefined && { timeEstimateMs: estimateMs }),
    ...(fields !== undefined && { customFieldsPatch: fields }),
  }
}

export function newTaskBody({ title, status, priority, assigneeId, startDay, dueDay }: NewSubtask) {
  return changeBody({ title, ...(status && { status }), ...(priority && { priority }), assigneeId, startDay, dueDay })
}
