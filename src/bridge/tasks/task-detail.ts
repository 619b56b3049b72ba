import { z } from 'zod'
import type { SubtasksByParent, Task, TaskList } from './task'
import type { PanelField } from './task-fields'

export const TIME_NOTE_MAX = 500

export const REPEAT_FREQS = ['daily', 'weekly', 'monthly'] as const

export const repeatRuleSchema = z.object({
  freq: z.enum(REPEAT_FREQS),
  interval: z.int().min(1),
  /** From 0 for Sunday. Only in a weekly rule. */
  weekday: z.int().min(0).max(6).optional(),
  /** Only in a monthly rule. */
  monthday: z.int().min(1).max(31).optional(),
})
export type RepeatRule = Readonly<z.infer<typeof repeatRuleSchema>>

export type TimeEntry = {
  readonly id: string
  readonly durationMs: number
  /** Its first ten characters are the entry's day. */
  readonly startedAt: string | null
  readonly description: string | null
  readonly userName: string | null
  /** It came from another tool, and can only be changed there. */
  readonly synced: boolean
}

export type TaskTime = { readonly entries: readonly TimeEntry[]; readonly totalMs: number }

/** The whole task, as the panel shows it. A part that couldn't be read is null or empty, and named in `unread`. */
export type TaskDetail = {
  readonly task: Task
  /** Markdown. */
  readonly description: string
  readonly list: TaskList | null
  /** Ids for `tasks.picture`. */
  readonly pictures: readonly string[] | null
  readonly fields: readonly PanelField[] | null
  readonly time: TaskTime | null
  readonly subtasks: SubtasksByParent
  readonly subtasksComplete: boolean
  /** Absent when the server says nothing about repeating. A rule that this app doesn't have leaves only its summary. */
  readonly recurrence?: { readonly rule?: RepeatRule; readonly summary: string } | null
  readonly unread: readonly string[]
}

export const CHANGE_ORIGINS = ['web', 'desktop', 'agent', 'automation', 'api', 'import'] as const
export type ChangeOrigin = (typeof CHANGE_ORIGINS)[number]

export type HistoryEntry = {
  readonly id: string
  readonly fieldName: string
  readonly before: string | null
  readonly after: string | null
  readonly actorName: string | null
  readonly origin: ChangeOrigin | null
  readonly at: string
  readonly isUndo: boolean
  readonly undoneBy: { readonly changeId: string; readonly actorName: string | null } | null
  readonly canUndo: boolean
}
