import type { StatusTone } from '../tasks/task-colors'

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

/** The person's tasks, grouped and counted by the server. */
export type MyWorkData = {
  readonly today: string
  readonly view: string
  readonly filter: string | null
  /** The headline figures, by key. */
  readonly glance: Readonly<Record<string, number>>
  /** How many tasks each view has. */
  readonly views: Readonly<Record<string, number>>
  readonly notice: string | null
  readonly empty: { readonly title: string; readonly description: string } | null
  readonly sections: readonly {
    readonly key: string
    readonly label: string
    readonly tone: string | null
    readonly tasks: readonly MyWorkTask[]
  }[]
}
