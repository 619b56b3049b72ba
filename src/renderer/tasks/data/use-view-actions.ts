import { useMemo } from 'react'
import type { SpaceTree } from '../../../bridge/tasks/space-tree'
import type { Task } from '../../../bridge/tasks/task'
import { copyWebLink, openOnWeb } from '../common/task-web-links'
import type { TaskSaveFailure } from '../edits/save-failure'
import type { TaskDraft } from '../edits/task-draft'
import { placeOfList } from '../screen/placed-scope'
import type { TaskWork } from './use-task-work'

/** What every view can do with one task. */
export type TaskViewActions = {
  readonly onEdit: (taskId: string, draft: TaskDraft) => void
  /** By task id. */
  readonly failures: ReadonlyMap<string, TaskSaveFailure>
  readonly onRetry: (taskId: string) => void
  readonly onDismiss: (taskId: string) => void
  readonly onDelete: (task: Task) => void
  /** Opens the picker of another list beside `anchor`. */
  readonly onMove: (task: Task, anchor: HTMLElement) => void
  readonly copyLink: (task: Task) => void
  readonly openOnWeb: (task: Task) => void
  /** Shows a note. */
  readonly say: (text: string) => void
}

/** The record changes only with the failures and the tree, as long as `onMove` and `say` keep their identity. */
export function useViewActions(
  { edits, undo }: TaskWork,
  spaces: SpaceTree,
  openSpaceId: string,
  { onMove, say }: Pick<TaskViewActions, 'onMove' | 'say'>,
): TaskViewActions {
  const { save, failures, retry, dismiss } = edits
  const { deleteTask } = undo
  return useMemo(() => {
    const spaceOf = ({ listId }: Task) => placeOfList(spaces, listId)?.space.id ?? openSpaceId
    const targetOf = (task: Task) =>
      ({ kind: 'task', spaceId: spaceOf(task), listId: task.listId, taskId: task.id }) as const
    return {
      ...{ onEdit: save, failures, onRetry: retry, onDismiss: dismiss, onDelete: deleteTask, onMove, say },
      copyLink: (task) => void copyWebLink(targetOf(task), say),
      openOnWeb: (task) => void openOnWeb(targetOf(task), say),
    }
  }, [save, failures, retry, dismiss, deleteTask, onMove, say, spaces, openSpaceId])
}
