import { useCallback, useMemo, useState } from 'react'
import type { Task } from '../../../bridge/tasks/task'
import { useSayAfterLeaving, withSubject } from '../../shared/navigation/late-notes'
import { withEntry } from '../../shared/reads/create-snapshot'
import { useLatest } from '../../shared/use-latest'
import type { InboxScope } from '../../shared/workspace/use-inbox-scope'
import { findTask } from '../common/find-task'
import { placed as withPlacement } from '../edits/placed'
import type { TaskDrafts } from '../edits/task-draft'
import { withEdits } from '../edits/with-edits'
import { withoutTasks } from '../edits/without-tasks'
import { useAddedTasks } from './use-added-tasks'
import { useTaskEdits } from './use-task-edits'
import { useTaskMore } from './use-task-more'
import { type TaskUndo, useTaskUndo } from './use-task-undo'
import type { TaskViewRead } from './use-task-view'
import { useUnseenFailures } from './use-unseen-failures'
import { useHiddenUntilRead, usePlacedUntilRead } from './use-until-read'

export type TaskWork = ReturnType<typeof useTaskWork>

/** What a view tells the screen about the tasks that it adds. */
export type TaskAdding = {
  readonly onAdded: (task: Task, listName: string) => void
  /** An add may or may not have been made. */
  readonly onUnconfirmed: () => void
}

/** What to lay over tasks that were read apart from the view, such as a level of subtasks. */
export type TaskOverlay = {
  readonly drafts: TaskDrafts
  /** By id, the task as its last save or undo brought it back. */
  readonly stored: ReadonlyMap<string, Task>
  readonly hiddenIds: ReadonlySet<string>
  readonly shownRead: number
}

/**
 * Joins a view's read with all that the person does to it. The `read` that it returns carries, in this order, the held
 * pages, the edits and added tasks, the placements, and the hidden tasks. Edits and undo belong to the person and the workspace, so a
 * change of place drops no unsent save.
 */
export function useTaskWork(readScope: InboxScope, viewRead: TaskViewRead, say: (text: string) => void) {
  const { state, refresh } = viewRead
  const workspaceId = readScope.workspace || null
  const more = useTaskMore({
    place: viewRead.key,
    read: state.status === 'ready' ? state.data : null,
    shownRead: viewRead.shownRead,
    settled: state.status === 'ready' && !state.pending,
    filter: viewRead.request ?? {},
    onStale: refresh,
  })
  const latest = useLatest({ refresh, outdate: more.outdate })
  const reload = useCallback(() => {
    latest.current.outdate()
    latest.current.refresh()
  }, [latest])

  const { shownRead } = more
  const reads = { ...viewRead, shownRead }
  const added = useAddedTasks(reads, more.data)
  const hidden = useHiddenUntilRead(viewRead.key, reads)
  const placed = usePlacedUntilRead(viewRead.key, reads)
  const [stored, setStored] = useState<TaskOverlay['stored']>(new Map())

  function onStored(task: Task) {
    more.patch(task)
    added.patch(task)
    setStored((now) => withEntry(now, task.id, task))
    if (!viewRead.request) refresh() // There is no view to lay the task over.
  }
  const sayAfterLeaving = useSayAfterLeaving()
  const titleOf = (taskId: string) => (more.data ? findTask(more.data, taskId)?.title : undefined)
  const onFailed = (taskId: string, message: string) => sayAfterLeaving(withSubject(message, titleOf(taskId)))
  // A card may have been moved across the end of a page.
  const editReads = viewRead.request?.view === 'board' ? { ...reads, refresh: reload } : reads
  const edits = useTaskEdits(
    readScope.key,
    editReads,
    (...change) => undo.saved(...change),
    onStored,
    onFailed,
    titleOf,
  )
  const undo: TaskUndo = useTaskUndo({
    scope: readScope.key,
    workspaceId,
    edits,
    refresh,
    say,
  })

  useUnseenFailures(edits.failures, say)

  const { drafts, cardMoves } = edits
  const { placements } = placed
  const hiddenIds = useMemo(() => new Set([...undo.hiddenIds, ...hidden.ids]), [undo.hiddenIds, hidden.ids])
  const data = useMemo(() => {
    const edited = more.data && withEdits(more.data, drafts, added.tasks, cardMoves)
    return edited && withoutTasks(placements.reduce(withPlacement, edited), hiddenIds)
  }, [more.data, drafts, added.tasks, cardMoves, placements, hiddenIds])

  const { add } = added
  const adding = useMemo<TaskAdding>(
    () => ({
      onAdded(task) {
        add(task)
        latest.current.refresh()
      },
      onUnconfirmed: reload,
    }),
    [add, reload, latest],
  )

  return {
    read: state.status === 'ready' && data ? { ...reads, state: { ...state, data } } : viewRead,
    data,
    more,
    edits,
    undo,
    adding,
    hidden,
    placed,
    /** Where deletes are sent. */
    workspaceId,
    overlay: useMemo<TaskOverlay>(
      () => ({ drafts, stored, hiddenIds, shownRead }),
      [drafts, stored, hiddenIds, shownRead],
    ),
    /** Reads the view again, and the pages held behind it: for a change that may lie on any page. */
    reload,
    /** For a task that was saved outside the edit queue. */
    onStored,
    /** For tasks that have left their list. Call `reload` too. */
    drop(ids: readonly string[]) {
      more.drop(ids)
      added.drop(ids)
    },
  }
}
