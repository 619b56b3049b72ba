import { useMemo, useSyncExternalStore } from 'react'
import type { Task } from '../../../bridge/tasks/task'
import { useLatest } from '../../shared/use-latest'
import { createEditQueue, type OnFailed, type OnSaved, shownDrafts } from './create-edit-queue'
import type { TaskViewRead } from './use-task-view'

export type TaskEdits = ReturnType<typeof useTaskEdits>

/**
 * The edit queue of a screen. A new `scope` starts afresh. `onSaved` hears of a change that can be undone, `onStored`
 * of every task that the server sent back, and `onFailed` of a failed save, also when the screen is gone by then. The
 * functions that it returns keep their identity within a scope.
 */
export function useTaskEdits(
  scope: string | null,
  reads: Pick<TaskViewRead, 'startedReads' | 'shownRead' | 'refresh'>,
  onSaved?: OnSaved,
  onStored?: (task: Task) => void,
  onFailed?: OnFailed,
  titleOf?: (taskId: string) => string | undefined,
) {
  const latest = useLatest({ scope, reads, onSaved, onStored, onFailed, titleOf })
  const queue = useMemo(
    () =>
      createEditQueue({
        tasks: vemra.tasks,
        isCurrent: () => latest.current.scope === scope,
        startedReads: () => latest.current.reads.startedReads(),
        refresh: () => latest.current.reads.refresh(),
        onSaved: (...change) => latest.current.onSaved?.(...change),
        onStored: (task) => latest.current.onStored?.(task),
        onFailed: (...failure) => latest.current.onFailed?.(...failure),
        titleOf: (taskId) => latest.current.titleOf?.(taskId),
      }),
    [scope, latest],
  )
  const { state, ...actions } = queue
  const { pending, saved, moves, failures } = useSyncExternalStore(state.subscribe, state.get)
  const drafts = useMemo(() => shownDrafts(pending, saved, reads.shownRead), [pending, saved, reads.shownRead])
  const cardMoves = useMemo(
    () => moves.filter(({ afterRead }) => afterRead >= reads.shownRead),
    [moves, reads.shownRead],
  )
  return { drafts, cardMoves, failures, ...actions }
}
