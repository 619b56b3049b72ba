import type { TaskPriority } from '../../bridge/tasks/task'
import type { FailureKind } from '../runtime/failures/describe-failure'

export const DEFAULT_ISSUE_PRIORITY: TaskPriority = 'none'

/** For a change that got no answer, but may have arrived. */
export const TASK_EDIT_MAYBE_SAVED =
  "Vemra couldn't be reached, so the task may or may not have been saved. Check your connection."

/** Why a change of a task wasn't saved. The sentences stand alone. */
export const TASK_EDIT_FAILURE_COPY: Readonly<Partial<Record<FailureKind, string>>> = {
  permission: "You don't have permission to change this task.",
  not_found: 'The task no longer exists. Someone may have moved or deleted it.',
  conflict: 'Someone else changed the task in the meantime. Look at it again, then try once more.',
  server: "Vemra had a problem on its side, so the task wasn't saved. Try again in a moment.",
  unexpected: "The task wasn't saved. Try again.",
}
