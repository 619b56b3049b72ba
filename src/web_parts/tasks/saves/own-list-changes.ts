import { z } from 'zod'
import { applyOwnChanges } from '../../../bridge/apply-own-changes'
import { networkFailure } from '../../../renderer/shared/web/web-response'
import { RequestFailure } from '../../runtime/failures/request-failure'
import { sendJson } from '../../runtime/relay/request-ok'
import type { IssueRow } from './issue-row'
import type { TaskPatch } from './task-patch'

const taskSchema = z.object({ customFields: z.record(z.string(), z.unknown()).nullish() })

const isList = (row: IssueRow, id: string, value: unknown) =>
  Array.isArray(value) || Array.isArray(row.customFieldsJson[id])

export const changesList = (row: IssueRow, { customFieldsPatch = {} }: TaskPatch) =>
  Object.entries(customFieldsPatch).some(([id, value]) => isList(row, id, value))

/**
 * A custom field's list, such as its tags, is stored as a whole. So the patch gets what the person changed of the list
 * as it is stored now: the row may have been read before a colleague's change. Throws where the task can't be read.
 */
export async function withOwnListChanges(row: IssueRow, patch: TaskPatch, workspaceId: string): Promise<TaskPatch> {
  const { customFieldsPatch = {} } = patch
  const lists = Object.entries(customFieldsPatch).filter(([id, value]) => isList(row, id, value))
  const path = `/api/issues/${encodeURIComponent(row.id)}`
  const response = await sendJson('GET', path, undefined, workspaceId).catch(() => {
    throw networkFailure(true) // Only the read was sent, not the change.
  })
  if (!response.ok) throw await RequestFailure.fromResponse(response)
  const { customFields } = taskSchema.parse(await response.json())
  const merged = lists.map(([id, value]) => {
    const [opened, edited, stored] = [row.customFieldsJson[id], value, customFields?.[id]].map(listOf)
    const own = applyOwnChanges(opened, edited, stored) ?? []
    return [id, own.length > 0 ? own : null]
  })
  return { ...patch, customFieldsPatch: { ...customFieldsPatch, ...Object.fromEntries(merged) } }
}

const listOf = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : [])
