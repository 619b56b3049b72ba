import type { StatusColor, StatusTone } from './task-colors'

export const TASK_PRIORITIES = ['urgent', 'high', 'medium', 'low', 'none'] as const
export type TaskPriority = (typeof TASK_PRIORITIES)[number]

export type TaskStatus = {
  readonly key: string
  readonly label: string
  readonly tone: StatusTone
  /** Done or cancelled. */
  readonly closed: boolean
  readonly done: boolean
  readonly color: StatusColor | null
}

/** A person, or with `agent` an agent. */
export type TaskPerson = {
  readonly id: string
  readonly name: string
  readonly agent?: { readonly picture: string | null }
}

export type TaskFieldValue = string | number | boolean | readonly string[]

/** A task as every view shows it. Days are "YYYY-MM-DD" and belong to no time zone. */
export type Task = {
  readonly id: string
  /** The short reference that people quote. */
  readonly key: string
  readonly title: string
  /** The home list. Null when the person may see the task but not its list. */
  readonly listId: string | null
  readonly parentId: string | null
  readonly status: TaskStatus
  readonly priority: TaskPriority
  readonly canDelete: boolean
  readonly canEdit: boolean
  readonly assignee: TaskPerson | null
  readonly dueDay: string | null
  readonly startDay: string | null
  readonly estimateMs: number | null
  readonly subtasks: { readonly count: number; readonly done: number } | null
  readonly pictureCount: number
  /** The first picture as a data address. Only the rows of a list view carry it. */
  readonly picture: string | null
  readonly position: number
  /** By field id. An empty value is left out. */
  readonly fields: Readonly<Record<string, TaskFieldValue>>
  readonly milestone: boolean
  readonly timelineColor: string | null
}

export type SubtasksByParent = Readonly<Record<string, readonly Task[]>>

export type TaskList = {
  readonly id: string
  readonly name: string
  /** Empty for a list that lies directly in its space. */
  readonly folderId: string
  readonly folderName: string
  readonly statuses: readonly TaskStatus[]
  readonly canAdd: boolean
}
