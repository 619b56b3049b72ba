/*
 * Lists the custom fields of a list and adds new ones. Both replies go through one field schema,
 * and `addRefusal` works out whether a refused field should be blamed on its name or its type, so
 * the form can show the message in the right place.
 */
import { z } from 'zod'
import { readableList } from '../../../bridge/readable-list'
import type { FieldType } from '../../../bridge/tasks/task-fields'
import type { Refused } from '../../backend/api/api-answer'
import { askFields } from '../../backend/api/ask-route'
import type { Requests } from '../../backend/api/create-calls-requests'
import { mapActionRefusal, mapWorkspaceRefusal, missingRoute } from '../../backend/api/refusals'
import { firstIssueOf, sentenceOf } from '../task-refusals'
import { tasksPath } from '../tasks-path'
import { sentFieldSchema, toField } from './field-records'

export const FIELD_CHANGING_ROUTES = ['tasks-field-create']

/**
 * Shared by both replies, so a field that was just added has the same shape as a listed one.
 */
const listFieldSchema = sentFieldSchema.transform(toField)
const fieldsSchema = z.object({ fields: readableList(listFieldSchema) })
const addedSchema = z.object({ field: listFieldSchema })
const blamedSchema = z.object({ field: z.string() })

/** The custom fields of a list. */
export function createTaskFields(requests: Requests) {
  return {
    listFields: async (listId: string) =>
      askFields(requests, {
        route: 'tasks-fields',
        request: { method: 'GET', path: tasksPath('lists', listId, 'fields') },
        reply: fieldsSchema,
        refused: mapWorkspaceRefusal(requests, missingRoute),
      }),

    addField: async (listId: string, { name, type }: { readonly name: string; readonly type: FieldType }) =>
      askFields(requests, {
        route: 'tasks-field-create',
        request: { method: 'POST', path: tasksPath('lists', listId, 'fields'), body: { name, type } },
        reply: addedSchema,
        refused: mapActionRefusal(requests, addRefusal),
      }),
  }
}

function addRefusal(refused: Refused) {
  const { status, code, body } = refused
  // For `invalid_config` the text comes from the first issue, for other codes from the refusal's
  // sentence.
  const message = code === 'invalid_config' ? firstIssueOf(refused) : sentenceOf(refused)
  if (message !== null && status === 403) return { status: 'view-only', message } as const
  // From here on there is a message and the status is 400.
  if (message === null || status !== 400) return missingRoute(refused)
  if (code === 'invalid_config') return { status: 'invalid', field: 'type', message } as const
  // Null leaves a 400 with any other code to `mapActionRefusal`.
  if (code !== 'name_taken' && code !== 'invalid_body') return null
  // The name is blamed when the body doesn't say. A blamed `config`, like anything else that isn't
  // `name`, is shown at the type.
  const blamed = blamedSchema.safeParse(body).data?.field ?? 'name'
  return { status: 'invalid', field: blamed === 'name' ? 'name' : 'type', message } as const
}
