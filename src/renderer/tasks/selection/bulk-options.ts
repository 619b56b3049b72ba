import type { Task } from '../../../bridge/tasks/task'
import type { TaskWork } from '../data/use-task-work'

export type BulkOptions = {
  readonly work: TaskWork
  /** In the order in which they were ticked. */
  readonly selected: readonly Task[]
  /** Without the subtasks whose task is ticked too: they move with it. */
  readonly movable: readonly Task[]
  readonly select: (taskIds: readonly string[]) => void
  /** Names the view in a message. */
  readonly surface: 'board' | 'list'
  readonly say: (text: string) => void
}

/** `now` gives the options of the newest render: an action reads them when it runs, and again after each answer. */
export type BulkDeps = { readonly now: () => BulkOptions; readonly onUnavailable: () => void }
