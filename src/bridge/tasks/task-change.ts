import type { TaskPriority, TaskStatus } from './task'
import type { FieldWrite } from './task-fields'

/** In UTF-16 code units. Every title input holds it. */
export const TASK_TITLE_MAX = 200

/** What `tasks.update` takes. A field that is absent stays as it is, and null clears. */
export type TaskChange = {
  readonly title?: string
  /** A status key of the task's list. */
  readonly status?: string
  readonly priority?: TaskPriority
  /** A person or nobody. Either takes the task off an agent. */
  readonly assigneeId?: string | null
  readonly assigneeAgentId?: string | null
  readonly dueDay?: string | null
  readonly startDay?: string | null
  /** Markdown. */
  readonly description?: string
  readonly estimateMs?: number | null
  /** Only the custom fields that change, by field id. */
  readonly fields?: Readonly<Record<string, FieldWrite>>
  readonly timelineColor?: string | null
}

export type NewSubtask = {
  readonly title: string
  readonly status?: string
  readonly priority?: TaskPriority
  readonly assigneeId?: string
  readonly startDay?: string
  readonly dueDay?: string
}

export type NewTask = NewSubtask & { readonly listId: string; readonly isMilestone?: boolean }

/** Directly above or directly below another task. */
export type NeighbourPlace = { readonly beforeId: string } | { readonly afterId: string }

export type AddableList = { readonly id: string; readonly name: string; readonly statuses: readonly TaskStatus[] }

export type AddableSpace = {
  readonly id: string
  readonly name: string
  readonly folders: readonly {
    readonly id: string
    readonly name: string
    /** False when the pickers show its lists directly under the space. */
    readonly row: boolean
    readonly lists: readonly AddableList[]
  }[]
}
