/*
 * Answers with everything the detail view of one task needs, and with the subtasks of several
 * parents in one list. Both routes pass an access helper before they read anything, then build
 * their rows with a task writer made for that request. The repeat rule comes from the extras
 * store, not from the task.
 */
import { ruleText } from '../../../../src/bridge/tasks/rule-text'
import { json, type ProductRoute } from '../../route'
import type { PlatformState } from '../../state'
import { extrasStore } from '../conversation/task-extras'
import { TASKS, withPlace, withTask } from '../task-access'
import { createTaskWriter, listJson } from '../task-json'
import { fieldsJson } from './field-routes'

export function detailRoutes(state: PlatformState): ProductRoute[] {
  return [
    {
      method: 'GET',
      path: `${TASKS}/:id`,
      answer: (request) =>
        withTask(state, request, { id: request.params.id }, (task) => {
          const writer = createTaskWriter(state, request)
          const row = writer.json(task)
          // Null for a task that doesn't repeat, and then `recurrence` is null too, without a call
          // to `ruleText`.
          const { repeat } = extrasStore(state).of(task)
          return json({
            task: row,
            description: task.description,
            list: listJson(request, task.list),
            pictures: row.pictures.images,
            fields: fieldsJson(task.list),
            timeEntries: task.timeEntries,
            totalDurationMs: task.timeEntries.reduce((sum, { durationMs }) => sum + durationMs, 0),
            subtasksByParentId: writer.subtasksByParentId([task]),
            subtasksComplete: true,
            recurrence: repeat && { rule: repeat, summary: ruleText(repeat) },
            unread: [],
          })
        }),
    },
    {
      method: 'GET',
      path: `${TASKS}/lists/:id/subtasks`,
      answer: (request) =>
        withPlace(state, request, { kind: 'list', id: request.params.id }, (list, store) => {
          const writer = createTaskWriter(state, request)
          // Each id in `parents` gets an entry. A parent that is unknown or lies in another list
          // gets an empty array instead of an error, because access was checked for this list
          // alone.
          const levels = (request.query.get('parents') ?? '').split(',').map((id) => {
            const parent = store.tasks.get(id)
            return [id, parent?.list === list ? writer.subtasksOf(parent).map(writer.json) : []]
          })
          return json({ subtasksByParentId: Object.fromEntries(levels) })
        }),
    },
  ]
}
