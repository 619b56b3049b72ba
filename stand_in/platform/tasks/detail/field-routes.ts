/*
 * Lists the custom fields of a task list and adds new ones. Fields live on the list object itself,
 * so a push there is the whole write, and `fieldsJson` shapes them for both routes and for the
 * task detail.
 */
import { randomUUID } from 'node:crypto'
import { z } from 'zod'
import { FIELD_NAME_MAX, FIELD_TYPES } from '../../../../src/bridge/tasks/task-fields'
import { json, type ProductRoute, refuse, withBody } from '../../route'
import type { PlatformState } from '../../state'
import { hasRole, TASKS, withPlace } from '../task-access'
import type { List } from '../task-model'

/**
 * The name is trimmed before it is measured, so one made only of spaces fails the minimum of 1.
 */
const newFieldSchema = z.object({ name: z.string().trim().min(1).max(FIELD_NAME_MAX), type: z.enum(FIELD_TYPES) })

export function fieldRoutes(state: PlatformState): ProductRoute[] {
  return [
    {
      method: 'GET',
      path: `${TASKS}/lists/:id/fields`,
      answer: (request) =>
        withPlace(state, request, { kind: 'list', id: request.params.id }, (list) =>
          json({ fields: fieldsJson(list) }),
        ),
    },
    {
      method: 'POST',
      path: `${TASKS}/lists/:id/fields`,
      answer: withBody(newFieldSchema, ({ body, params, ...caller }) =>
        withPlace(state, caller, { kind: 'list', id: params.id }, (list) => {
          // `withPlace` is given no role here, so the member check is made by hand and can explain
          // itself in a message.
          if (!hasRole(caller, list, 'member')) {
            return refuse(403, 'not_allowed', { message: 'You can view this list but not add fields to it.' })
          }
          // Case doesn't count: a list with "Budget" refuses "budget".
          if (list.fields.some(({ name }) => name.toLowerCase() === body.name.toLowerCase())) {
            return refuse(400, 'name_taken', { field: 'name', message: 'This list already has a field of that name.' })
          }
          list.fields.push({ ...body, id: randomUUID(), config: {} })
          // The new field was pushed last, so `at(-1)` is the one just added.
          return json({ field: fieldsJson(list).at(-1) }, 201)
        }),
      ),
    },
  ]
}

export function fieldsJson(list: List) {
  return list.fields.map((field) => ({ ...field, listId: list.id }))
}
