/*
 * Adds, changes and deletes the time entries of a task, for members only. `withEntry` guards the
 * two routes that touch an existing entry, and `record` writes each of the three actions into the
 * task's history as a change of the field "Time". Entries are kept on the task, so the totals
 * elsewhere follow from the same array.
 */
import { randomUUID } from 'node:crypto'
import { z } from 'zod'
import { TIME_NOTE_MAX } from '../../../../src/bridge/tasks/task-detail'
import { type Answer, type Caller, json, type ProductRequest, type ProductRoute, refuse, withBody } from '../../route'
import type { PlatformState } from '../../state'
import { TASKS, withTask } from '../task-access'
import type { StoredTask, TimeEntry } from '../task-model'
import { durationText, recordChange } from '../writes/task-changes'

const durationMs = z.int().positive()
const description = z.string().max(TIME_NOTE_MAX).nullable()
const newEntrySchema = z.object({
  durationMs,
  startedAt: z.iso.datetime().optional(),
  description: description.default(null),
})
/**
 * Uses the bare `description`, without the default of new entries, so a key left out stays out and
 * its stored value is kept. An explicit null clears the note.
 */
const changeSchema = z.object({ durationMs, description }).partial()

export function timeRoutes(state: PlatformState): ProductRoute[] {
  // Null stands for no entry: a null before means it was added, a null after that it was deleted.
  function record(caller: Caller, task: StoredTask, beforeMs: number | null, afterMs: number | null) {
    const textOf = (ms: number | null) => (ms === null ? null : durationText(ms))
    recordChange(state, caller, task, { text: { field: 'Time', before: textOf(beforeMs), after: textOf(afterMs) } })
  }

  // Checks run from the outside in: the task and the member role, then the entry (404), then
  // whether it is synced (409). Synced entries can therefore be neither changed nor deleted here.
  function withEntry(request: ProductRequest, answer: (entry: TimeEntry, task: StoredTask) => Answer) {
    return withTask(state, request, { id: request.params.id, needs: 'member' }, (task) => {
      const entry = task.timeEntries.find(({ id }) => id === request.params.entryId)
      if (!entry) return refuse(404, 'entry_not_found')
      return entry.synced ? refuse(409, 'synced_entry') : answer(entry, task)
    })
  }

  return [
    {
      method: 'POST',
      path: `${TASKS}/:id/time-entries`,
      answer: withBody(newEntrySchema, ({ body, params, ...caller }) =>
        withTask(state, caller, { id: params.id, needs: 'member' }, (task) => {
          const startedAt = body.startedAt ?? new Date(state.now()).toISOString()
          // The fields after the spread win over the body, and an entry made here is never marked
          // as synced.
          const entry = { ...body, id: randomUUID(), startedAt, userName: caller.person.name, synced: false }
          // Goes to the front, so the entry added last is listed first.
          task.timeEntries.unshift(entry)
          record(caller, task, null, entry.durationMs)
          return json({ entry }, 201)
        }),
      ),
    },
    {
      method: 'PATCH',
      path: `${TASKS}/:id/time-entries/:entryId`,
      answer: withBody(changeSchema, (request) =>
        withEntry(request, (entry, task) => {
          // Must run before `Object.assign`, which overwrites the entry in place. The other way
          // round, a change from 600000 to 900000 ms would be recorded as 900000 to 900000.
          record(request, task, entry.durationMs, request.body.durationMs ?? entry.durationMs)
          return json({ entry: Object.assign(entry, request.body) })
        }),
      ),
    },
    {
      method: 'DELETE',
      path: `${TASKS}/:id/time-entries/:entryId`,
      answer: (request) =>
        withEntry(request, (entry, task) => {
          // Compares by identity, and `entry` stays readable afterwards for the history line
          // below.
          task.timeEntries = task.timeEntries.filter((other) => other !== entry)
          record(request, task, entry.durationMs, null)
          return json({ ok: true })
        }),
    },
  ]
}
