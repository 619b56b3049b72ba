import type { Task, TaskList, TaskPerson } from '../../../bridge/tasks/task'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import type { SaveFailure } from '../edits/save-failure'
import type { TaskDraft } from '../edits/task-draft'
import type { PlacedScope } from '../screen/placed-scope'
import type { TaskDetailRead } from './use-task-detail'

export type TaskPanelProps = {
  /** The `labelledBy` of the drawer around it. */
  readonly titleId: string
  readonly userId: string
  /** With the host's pending and saved edits laid over it. The panel keeps no copy. */
  readonly task: Task
  /** `useTaskDetail` of the task. The host holds it, because it is also the row of a task that no view has loaded. */
  readonly detail: TaskDetailRead
  /** Of a subtask, the outermost first. */
  readonly parents: readonly Task[]
  readonly list: TaskList | null
  /** Null shows no trail. */
  readonly placed: PlacedScope | null
  readonly people: readonly TaskPerson[]
  readonly today: string
  /** The last failed save of the task's own fields. */
  readonly failure: SaveFailure | null
  readonly onChange: (draft: TaskDraft) => void
  readonly onRetry: () => void
  readonly onDismiss: () => void
  readonly onDelete: (task: Task) => void
  readonly onClose: () => void
  readonly onCopyLink: (task: Task) => void
  readonly onOpenOnWeb: (task: Task) => void
  readonly onOpenPlace: (scope: TaskScope) => void
  /** Shows a subtask or a parent in the panel. */
  readonly onOpenTask: (task: Task) => void
  readonly onMove: (task: Task, anchor: HTMLElement) => void
  /** A change was undone from the history. */
  readonly onUndone: () => void
  /** After each save that the panel made itself. */
  readonly onSaved?: () => void
}
