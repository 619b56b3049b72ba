import { z } from 'zod'
import { orNull } from '../or-null'
import { filterConditionSchema } from './task-filter'
import type { NarrowingFilters } from './task-narrowing'

/**
 * The layout of a place's list view. The web app writes it too, so the column keys are the web app's, and a grouping or
 * density that isn't known here reads as the default.
 */
export const storedListViewSchema = z.object({
  v: z.literal(1),
  sort: orNull(z.object({ field: z.string(), dir: z.enum(['asc', 'desc']) })),
  conditions: filterConditionSchema.array().readonly(),
  group: z.enum(['none', 'status', 'priority', 'assignee']).catch('status'),
  subtasks: z.enum(['collapsed', 'expanded']),
  density: z.enum(['comfortable', 'compact']).catch('comfortable'),
  hiddenColumns: z.string().array().readonly(),
  columnOrder: z.string().array().readonly(),
  /** Set by the web app, and carried over unchanged. */
  members: z.unknown().optional(),
})
export type StoredListView = Readonly<z.infer<typeof storedListViewSchema>>

/** `updatedAt` is only ever compared for equality. */
export type SavedListView = { readonly view: StoredListView; readonly updatedAt: string }

export const TASK_SAVED_FILTER_NAME_MAX = 100
/** The types of the views that the web app saves. All but the last also have a tab of their own. */
export const SAVED_VIEW_TYPES = ['list', 'board', 'calendar', 'timeline', 'workload', 'table'] as const

export const SAVED_FILTER_VIEWS = ['board', 'calendar'] as const
export type SavedFilterView = (typeof SAVED_FILTER_VIEWS)[number]

export type SavedFilter = { readonly id: string; readonly name: string; readonly filters: NarrowingFilters }

export type TimelineVersion = {
  readonly id: string
  readonly name: string | null
  /** The last change that it includes. */
  readonly lastSeq: number
  readonly at: string
  readonly people: readonly string[]
  readonly restoredFromAt: string | null
}

export type TimelineChange = {
  readonly seq: number
  readonly taskId: string
  /** "start" for the start day, anything else for the due day. */
  readonly field: string
  /** The day that the change replaced. */
  readonly before: string | null
}
