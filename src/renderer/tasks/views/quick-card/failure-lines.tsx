/*
 * Draws an alert for a failed task edit, with its message, a dismiss button and, where the failure
 * allows it, a retry button. `FailureLines` takes the task ids from `actions.failures` and looks
 * up their titles in the view data. `FailureLine` reads the failure from that same map, so it also
 * works alone where the title is already on show.
 */
import type { TaskViewData } from '../../../../bridge/tasks/task-view'
import { IconButton } from '../../../shared/controls/icon-button'
import { RetryButton } from '../../../shared/controls/retry-button'
import { findTask } from '../../common/find-task'
import { TaskIcon } from '../../common/task-icon'
import { TASKS_COPY } from '../../common/tasks-copy'
import type { TaskViewActions } from '../../data/use-view-actions'

/** A line for every failed edit, for a view whose marks have no room for one. */
export function FailureLines({ data, actions }: { data: TaskViewData; actions: TaskViewActions }) {
  return [...actions.failures.keys()].map((taskId) => (
    <FailureLine key={taskId} taskId={taskId} title={findTask(data, taskId)?.title} actions={actions} />
  ))
}

export function FailureLine({ taskId, title, actions }: { taskId: string; title?: string; actions: TaskViewActions }) {
  const failure = actions.failures.get(taskId)
  // Callers may render this without checking first, as a task with no failure shows nothing.
  if (!failure) return null
  return (
    <div role="alert" className="tone-red flex items-center gap-2 py-1 pr-2 pl-4 type-caption">
      <p className="grow">{title ? `${title}: ${failure.message}` : failure.message}</p>
      {failure.canRetry && <RetryButton size="small" onClick={() => actions.onRetry(taskId)} />}
      <IconButton label={TASKS_COPY.dismiss} size="icon-small" onClick={() => actions.onDismiss(taskId)}>
        <TaskIcon name="close" />
      </IconButton>
    </div>
  )
}
