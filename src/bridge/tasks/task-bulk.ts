import { z } from 'zod'
import { collapseWhiteSpace } from '../collapse-white-space'
import { cutText } from '../cut-text'
import { TASK_PRIORITIES } from './task'
import type { StatusColor } from './task-colors'

/** The most tasks that one bulk write may carry. */
export const TASK_BULK_MAX = 200
export const STATUS_NAME_MAX = 40

/** Under the API's own names, because an undo sends back what the API answered. Dates are midnight in UTC. */
export const bulkPatchSchema = z
  .object({
    status: z.string(),
    priority: z.enum(TASK_PRIORITIES),
    assigneeUserId: z.string().nullable(),
    assigneeAgentId: z.string().nullable(),
    dueDate: z.string().nullable(),
    plannedStartAt: z.string().nullable(),
  })
  .partial()
export type BulkPatch = Readonly<z.infer<typeof bulkPatchSchema>>

export type BulkUpdateRequest = {
  /** With `expected`, a task changes only while it still has those values. */
  readonly updates: readonly { readonly id: string; readonly patch: BulkPatch; readonly expected?: BulkPatch }[]
  readonly undo?: boolean
}

export type TaskPosition = { readonly listId: string; readonly status: string; readonly position: number }
type Anchor = { readonly beforeId?: string; readonly afterId?: string }

export type BulkMoveRequest =
  | (Anchor & {
      readonly ids: readonly string[]
      readonly target: { readonly listId?: string; readonly status?: string }
    })
  | { readonly restore: readonly (TaskPosition & { readonly id: string })[] }

export type ReorderRequest =
  | (Anchor & { readonly listId: string; readonly status: string })
  | { readonly listId: string; readonly placement: 'flat'; readonly aboveId?: string; readonly belowId?: string }

/** A null `key` is a new status. A null `label` or `color` keeps the present one. */
export type StatusEntry = {
  readonly key: string | null
  readonly label: string | null
  readonly color: StatusColor | null
}

export type StatusChange =
  | {
      readonly columns: readonly StatusEntry[]
      /** The keys that the list had when the person began. Statuses that were added since stay. */
      readonly shown?: readonly string[]
      /** For each removed status, the status that takes its tasks. */
      readonly reassign?: Readonly<Record<string, string>>
    }
  | { readonly order: readonly string[] }
  | { readonly add: { readonly label: string; readonly color: StatusColor } }
  | { readonly update: { readonly key: string; readonly label?: string; readonly color?: StatusColor } }
  | { readonly remove: { readonly key: string; readonly moveTo?: string } }

export function cleanStatusName(name: string): string {
  return cutText(collapseWhiteSpace(name), STATUS_NAME_MAX).trimEnd()
}
