/*
 * Changes the set of statuses of a list and moves the tasks whose status disappears. A request
 * carries one kind of change, which `columnsAfter` turns into the complete new set. `save` checks
 * that set, finds a new status for every displaced task, and writes only when all checks have
 * passed.
 */
import { z } from 'zod'
import { STATUS_NAME_MAX } from '../../../../src/bridge/tasks/task-bulk'
import { newStatusKey } from '../../../../src/main/tasks/writes/create-status-changes'
import { type Answer, type Caller, json, type ProductRoute, refuse, withBody } from '../../route'
import type { PlatformState } from '../../state'
import { TASKS, withPlace } from '../task-access'
import type { List, Status } from '../task-model'
import { taskStore } from '../task-store'
import { changeTask } from './task-changes'

const key = z.string()
/**
 * Trimming comes first, so a name of blanks alone is refused and the maximum counts the trimmed
 * text.
 */
const label = z.string().trim().min(1).max(STATUS_NAME_MAX)
const color = z.string()
const category = z.enum(['open', 'active', 'done', 'cancelled']).default('active')
/**
 * The first shape that fits is taken and its unknown keys are dropped, so a body with both valid
 * `columns` and `order` counts as `columns`.
 */
const changeSchema = z.union([
  z.object({ columns: z.object({ key, label, color, category }).array(), reassign: z.record(key, key).optional() }),
  z.object({ order: key.array() }),
  z.object({ add: z.object({ label, color }) }),
  z.object({ update: z.object({ key, label: label.optional(), color: color.optional() }) }),
  z.object({ remove: z.object({ key, moveTo: key.optional() }) }),
])
type StatusChange = z.infer<typeof changeSchema>

export function statusRoutes(state: PlatformState): ProductRoute[] {
  function save(caller: Caller, list: List, change: StatusChange): Answer {
    const columns = columnsAfter(list.statuses, change)
    if (!columns) return refuse(409, 'column_gone')
    if (columns.length === 0) return refuse(400, 'last_status', { message: 'A list needs at least one status.' })
    // Names are compared without regard to case: "Done" and "done" make a set of 1 for 2 columns
    // and are refused.
    if (new Set(columns.map((column) => column.label.toLowerCase())).size < columns.length) {
      return refuse(409, 'name_taken', { message: 'Another status already has that name.' })
    }

    const keys = new Set(columns.map((column) => column.key))
    const movedTo = 'remove' in change ? (change.remove.moveTo ?? null) : null
    // A removal sends all its tasks to `moveTo`, whereas a full replacement looks up each old
    // status in `reassign`.
    const targetOf = (status: string) => movedTo ?? ('columns' in change ? change.reassign?.[status] : null) ?? ''
    const tasks = [...taskStore(state, caller.workspace).tasks.values()]
    const displaced = tasks.filter((task) => task.list === list && !keys.has(task.status))
    // The target must be among the statuses that remain, so moving tasks to the very status being
    // removed is refused too. A single task without a valid target stops the whole change. The
    // answer then counts the displaced tasks by status, those with a valid target included.
    if (displaced.some(({ status }) => !keys.has(targetOf(status)))) {
      const affected = [...new Set(displaced.map(({ status }) => status))].map((key) => ({
        key,
        count: displaced.filter(({ status }) => status === key).length,
      }))
      return refuse(409, 'status_in_use', { affected })
    }

    // The tasks move while the list still has its old statuses, because `changeTask` looks up
    // labels there for the history. With the new set in place first, the label of the status they
    // leave would be lost.
    for (const task of displaced) changeTask(state, caller, task, { status: targetOf(task.status) })
    list.statuses = columns
    return json({ columns, moved: displaced.length, movedTo, movedIds: displaced.map(({ id }) => id) })
  }

  return [
    {
      method: 'PUT',
      path: `${TASKS}/lists/:id/statuses`,
      answer: withBody(changeSchema, ({ body, params, ...caller }) =>
        withPlace(state, caller, { kind: 'list', id: params.id, needs: 'member' }, (list) => save(caller, list, body)),
      ),
    },
  ]
}

/** Null when the change names a status that isn't there. */
function columnsAfter(statuses: readonly Status[], change: StatusChange): Status[] | null {
  if ('columns' in change) return change.columns
  if ('order' in change) {
    // The named statuses swap places among themselves. The others stay where they stand.
    const named = [...new Set(change.order)].flatMap((key) => statuses.find((status) => status.key === key) ?? [])
    const waiting = [...named]
    // With a, b, c, d and the order d, b, the places of b and d are filled in turn: a, d, c, b.
    return statuses.map((status) => (named.includes(status) && waiting.shift()) || status)
  }
  if ('add' in change) {
    const taken = new Set(statuses.map((status) => status.key))
    // The key must differ from the present ones, since tasks refer to their status by key.
    const key = newStatusKey(change.add.label, statuses.length + 1, taken)
    return [...statuses, { ...change.add, key, category: 'active' }]
  }
  const { key } = 'update' in change ? change.update : change.remove
  // Only an update or a removal gets this far, and both need a status that exists.
  if (!statuses.some((status) => status.key === key)) return null
  return 'update' in change
    ? statuses.map((status) => (status.key === key ? { ...status, ...change.update } : status))
    : statuses.filter((status) => status.key !== key)
}
