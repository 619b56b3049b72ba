import type { TaskPriority } from '../tasks/task'
import type { StatusTone } from '../tasks/task-colors'
import type { InboxRefusal } from './inbox-answers'
import type { InboxAssignee, InboxAvatars, InboxNamed } from './inbox-list'

export const INBOX_PRIORITIES = ['urgent', 'high', 'medium', 'low'] as const satisfies readonly TaskPriority[]
export type InboxPriority = (typeof INBOX_PRIORITIES)[number]

/** One of the person's open tasks. */
export type InboxTaskEntry = {
  readonly id: string
  readonly title: string
  readonly spaceName: string
  readonly list: InboxNamed | null
  readonly project: InboxNamed | null
  /** Absent when the server says nothing of it, null when nobody is assigned. */
  readonly assignee?: InboxAssignee | null
  readonly dueDay: string | null
  readonly canEdit: boolean
  readonly status: { readonly label: string; readonly tone: StatusTone } | null
  readonly priority: InboxPriority | null
}

export type InboxTaskList = {
  readonly tasks: readonly InboxTaskEntry[]
  readonly avatars: InboxAvatars
  readonly totalCount: number
  readonly truncated: boolean
}

export type InboxTaskResult =
  | { readonly status: 'ok' }
  | { readonly status: 'conflict'; readonly code: 'no_done_status' | 'no_open_status'; readonly message: string | null }
  | InboxRefusal

/** The server lists tasks by this key: by due day, those without one last. */
export function taskOrderKey({ dueDay, id }: Pick<InboxTaskEntry, 'dueDay' | 'id'>): string {
  return `${dueDay ?? 'none'} ${id}`
}
