import type { StatusTone } from '../tasks/task-colors'

export const MY_WORK_VIEWS = ['open', 'today', 'upcoming', 'overdue', 'done'] as const
export const MY_WORK_GLANCE_KEYS = ['overdue', 'dueToday', 'inProgress', 'highPriority', 'recentlyDone'] as const

export type MyWorkView = (typeof MY_WORK_VIEWS)[number]
export type MyWorkGlanceKey = (typeof MY_WORK_GLANCE_KEYS)[number]
/** A filter narrows the view to the tasks behind one of the headline figures. */
export type MyWorkQuery = { readonly view: MyWorkView; readonly filter: MyWorkGlanceKey | null }

/** The view that holds the tasks behind each figure. */
export const MY_WORK_GLANCE_VIEW: Readonly<Record<MyWorkGlanceKey, MyWorkView>> = {
  overdue: 'overdue',
  dueToday: 'today',
  inProgress: 'open',
  highPriority: 'open',
  recentlyDone: 'done',
}

export type MyWorkTask = {
  readonly id: string
  readonly title: string
  readonly priority: string | null
  /** "overdue" is one of the tones. */
  readonly due: { readonly text: string; readonly tone: string } | null
  readonly contextLabel: string | null
  readonly parentTaskId: string | null
  readonly status: { readonly key: string; readonly label: string; readonly tone: StatusTone }
  readonly spaceId: string
  readonly folderId: string | null
  readonly listId: string
  readonly assigneeName: string | null
  readonly done: boolean
  /** Done or cancelled. */
  readonly closed: boolean
}

export type MyWorkSection = {
  readonly key: string
  /** Null for a group without a heading. */
  readonly label: string | null
  readonly tone: string | null
  readonly tasks: readonly MyWorkTask[]
}

/** The person's tasks, grouped and counted by the server. */
export type MyWorkData = {
  readonly today: string
  readonly view: string
  readonly filter: string | null
  /** The headline figures, by key, and `nextSevenDays`. */
  readonly glance: Readonly<Record<string, number>> | null
  /** How many tasks each view has. */
  readonly views: Readonly<Record<string, number>> | null
  readonly notice: string | null
  readonly empty: { readonly title: string; readonly description: string } | null
  readonly sections: readonly MyWorkSection[]
}
