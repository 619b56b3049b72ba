import type { RepeatRule } from '../../../bridge/tasks/task-detail'
import { webFetch } from '../../runtime/relay/web-fetch'
import type { IssueRow } from './issue-row'

const ROW_MEMBERS = [
  'title',
  'status',
  'priority',
  'dueDate',
  'plannedStartAt',
  'timeEstimateMs',
  'assigneeUserId',
  'assigneeAgentId',
] as const

/**
 * What a save changes of a task, in the form of an `IssueRow`. The app doesn't carry a description or a repeat rule, so
 * a save with one of them is refused.
 */
export type TaskPatch = Partial<Pick<IssueRow, (typeof ROW_MEMBERS)[number]>> & {
  readonly description?: string
  readonly recurrenceRule?: RepeatRule | null
  /** New stored values by field id. Null removes one. */
  readonly customFieldsPatch?: Readonly<Record<string, unknown>>
}

type SendOptions = {
  /** The values that the caller believes the task has. The app's server ignores them. */
  readonly expect?: Readonly<Record<string, unknown>>
  /** Names the view that made the change. */
  readonly origin?: string
  readonly signal?: AbortSignal
  /** Of the `beginWork()` at the press. */
  readonly workspaceId: string
  /** Of a caller that offers an undo: its `beginUndoableChange` came before this. */
  readonly hasBegun?: boolean
}

/**
 * Saves fields of a task. Answers the response as it came, also a refusal. The screens around hear of every accepted
 * save through `webRefresh`.
 */
export function sendTaskPatch(taskId: string, patch: TaskPatch, options: SendOptions): Promise<Response> {
  const { expect, origin, signal, workspaceId, hasBegun } = options
  const body = JSON.stringify({ ...patch, ...(expect && { expect }), ...(origin !== undefined && { origin }) })
  const headers = { 'content-type': 'application/json' }
  const init = { method: 'PATCH', headers, body, hasBegun, ...(signal && { signal }) }
  return webFetch(`/api/issues/${encodeURIComponent(taskId)}`, init, workspaceId)
}

/** The row as it will be once the patch is saved. */
export function applyTaskPatch(row: IssueRow, patch: TaskPatch): IssueRow {
  const changed = Object.fromEntries(
    ROW_MEMBERS.flatMap((member) => (patch[member] === undefined ? [] : [[member, patch[member]]])),
  )
  if (!patch.customFieldsPatch) return { ...row, ...changed }
  const values = Object.entries({ ...row.customFieldsJson, ...patch.customFieldsPatch })
  return { ...row, ...changed, customFieldsJson: Object.fromEntries(values.filter(([, value]) => value !== null)) }
}

/** The values of the patch that the row doesn't have yet. Null when it has them all. */
export function changesTo(row: IssueRow, patch: TaskPatch): TaskPatch | null {
  const changed = ROW_MEMBERS.filter((member) => patch[member] !== undefined && patch[member] !== row[member])
  return changed.length > 0 ? Object.fromEntries(changed.map((member) => [member, patch[member]])) : null
}

/** What the row has for everything that the patch names. */
export function valuesNamedIn({ customFieldsPatch, ...patch }: TaskPatch, row: IssueRow): TaskPatch {
  const values = Object.fromEntries(
    ROW_MEMBERS.flatMap((member) => (patch[member] === undefined ? [] : [[member, row[member]]])),
  )
  if (!customFieldsPatch) return values
  const fields = Object.keys(customFieldsPatch).map((id) => [id, row.customFieldsJson[id] ?? null])
  return { ...values, customFieldsPatch: Object.fromEntries(fields) }
}
