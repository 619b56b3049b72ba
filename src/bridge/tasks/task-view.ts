import type { SubtasksByParent, Task, TaskList, TaskPerson, TaskPriority, TaskStatus } from './task'
import type { FilterCondition, TaskFilterOffer } from './task-filter'
import type { TaskNarrowing } from './task-narrowing'

export const TASK_VIEWS = ['list', 'board', 'calendar', 'timeline'] as const
export type TaskViewName = (typeof TASK_VIEWS)[number]

/** The most days that one read may ask for. */
export const TIMELINE_DAYS_MAX = 4_100
export const CALENDAR_DAYS_MAX = 42

/** A place: a list if it names one, else a folder if it names one, else the space. */
export type TaskScope = { readonly spaceId: string; readonly folderId: string | null; readonly listId: string | null }

/** Both days are included. */
export type TaskDays = { readonly from: string; readonly to: string }

/** What doesn't belong to the view is not sent. */
export type TaskViewRequest = TaskScope & {
  readonly view: TaskViewName
  readonly conditions?: readonly FilterCondition[]
  readonly subtasks?: 'expanded'
  readonly days?: TaskDays
  readonly narrowing?: TaskNarrowing
}

export type ListMoreRequest = TaskScope & {
  readonly sectionListId: string
  readonly cursor: string
  readonly conditions?: readonly FilterCondition[]
  readonly subtasks?: 'expanded'
}

export type BoardMoreRequest = TaskScope & {
  /** The column's status key. */
  readonly status: string
  readonly cursors: BoardCursors
  readonly conditions?: readonly FilterCondition[]
  readonly narrowing?: TaskNarrowing
}

/** By list id. Empty when the column has no more cards. */
export type BoardCursors = Readonly<Record<string, string>>

export type ListSection = {
  readonly list: TaskList
  readonly tasks: readonly Task[]
  readonly nextCursor: string | null
  /** Of the whole section, loaded or not, by status category: `open`, `active`, `done`. */
  readonly categoryTotals?: Readonly<Record<string, number>>
  /** Only when they were asked for. */
  readonly subtasks?: SubtasksByParent
}

export type BoardColumn = {
  readonly status: TaskStatus
  readonly total: number
  readonly tasks: readonly Task[]
  readonly cursors: BoardCursors
}

/** A coming repeat of a repeating task. */
export type TaskOccurrence = {
  readonly id: string
  readonly sourceTaskId: string
  readonly title: string
  readonly dueDay: string
  readonly listId: string | null
  readonly priority: TaskPriority
}

type ViewOfPlace = {
  /** The place that the server read. */
  readonly scope: TaskScope
  readonly lists: readonly TaskList[]
  readonly members: readonly TaskPerson[]
}

type ViewOfDays = ViewOfPlace & {
  readonly window: TaskDays & { readonly today: string }
  readonly tasks: readonly Task[]
  readonly unscheduled: { readonly total: number; readonly tasks: readonly Task[] }
}

export type ListViewData = ViewOfPlace & {
  readonly view: 'list'
  readonly sections: readonly ListSection[]
  /** The list's custom fields. */
  readonly fields: readonly { readonly id: string; readonly name: string }[]
  readonly filter: TaskFilterOffer
}

export type BoardViewData = ViewOfPlace & {
  readonly view: 'board'
  readonly columns: readonly BoardColumn[]
  readonly filter: TaskFilterOffer
  /** What the server applied. Null when it takes none. */
  readonly narrowing: TaskNarrowing | null
}

export type TimelineViewData = ViewOfDays & {
  readonly view: 'timeline'
  readonly totalBars: number | null
  readonly dependencies: readonly { readonly fromId: string; readonly toId: string }[]
}

export type CalendarViewData = ViewOfDays & {
  readonly view: 'calendar'
  readonly occurrences: readonly TaskOccurrence[]
  readonly narrowing: TaskNarrowing | null
}

export type TaskViewData = ListViewData | BoardViewData | TimelineViewData | CalendarViewData
