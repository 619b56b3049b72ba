/*
 * Applies a batch of task patches in one request and reports for each whether it went through.
 * Every update runs through `update`, which checks access, expected values and rules before it
 * writes with `changeTask`. The results are then split by whether they carry a reason.
 */
import { z } from 'zod'
import { TASK_BULK_MAX } from '../../../../src/bridge/tasks/task-bulk'
import { type Caller, json, type ProductRoute, withBody } from '../../route'
import type { PlatformState } from '../../state'
import { canSee, hasRole, TASKS } from '../task-access'
import type { TaskValues } from '../task-model'
import { taskStore } from '../task-store'
import { changeTask, hasValues, valuesOf } from './task-changes'
import { patchSchema, refusalOf, valuesOfPatch } from './task-rules'

const updateSchema = z.object({ id: z.string(), patch: patchSchema, expected: patchSchema.optional() })
const bodySchema = z.object({ updates: updateSchema.array().max(TASK_BULK_MAX), undo: z.boolean().optional() })

/** Each task is changed or left by itself, and the answer says which. */
export function bulkUpdateRoutes(state: PlatformState): ProductRoute[] {
  function update(caller: Caller, { id, patch, expected = {} }: z.infer<typeof updateSchema>) {
    const store = taskStore(state, caller.workspace)
    const task = store.tasks.get(id)
    // A task that the caller can't see looks the same as a missing one. Only those who can see it
    // learn that they may not change it.
    if (!task || !canSee(caller, task.list, store)) return { id, reason: 'not_found' }
    if (!hasRole(caller, task.list, 'member')) return { id, reason: 'forbidden' }
    // `expected` holds what the caller last saw. If one of those values has changed since, the
    // task is left alone, so newer work isn't overwritten.
    if (!hasValues(task, valuesOfPatch(expected, task.list))) return { id, reason: 'changed' }
    const values = valuesOfPatch(patch, task.list)
    if (refusalOf(state, caller, task, values)) return { id, reason: 'invalid' }
    // Must come before `changeTask`, which alters the task in place. Afterwards the old values
    // could no longer be read from it.
    const previous = patchOf(valuesOf(task, values))
    changeTask(state, caller, task, values)
    return { id, previous, current: patchOf(values) }
  }

  return [
    {
      method: 'POST',
      path: `${TASKS}/bulk-update`,
      answer: withBody(bodySchema, (request) => {
        // Runs in the order given, so a second update of the same task meets the result of the
        // first. One forbidden task among three gives two updated and one failed.
        const results = request.body.updates.map((one) => update(request, one))
        return json({
          updated: results.filter(({ reason }) => !reason),
          failed: results.filter(({ reason }) => reason),
        })
      }),
    },
  ]
}

/** JSON leaves out what is undefined here. */
function patchOf({ status, priority, assignee, dueDay, startDay }: TaskValues) {
  // Null and undefined differ here: a cleared assignee is sent as `assigneeUserId: null`, while
  // one that the patch didn't touch is dropped. The same holds for the two dates.
  return {
    status,
    priority,
    [assignee?.type === 'agent' ? 'assigneeAgentId' : 'assigneeUserId']: assignee === null ? null : assignee?.id,
    dueDate: dueDay && `${dueDay}T00:00:00.000Z`,
    plannedStartAt: startDay && `${startDay}T00:00:00.000Z`,
  }
}
