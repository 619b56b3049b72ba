import { useEffect, useMemo, useState } from 'react'
import type { Task } from '../../../bridge/tasks/task'
import { dropKeptBrief } from '../../shared/kept-text/kept-briefs'
import { useLeaveGuard } from '../../shared/navigation/leave-guard'
import { beginUndoableChange } from '../../shared/undo-offers'
import { useLatest } from '../../shared/use-latest'
import { fieldNames } from '../edits/joined-failure'
import { deleteFailure, logged, undoFailure } from '../edits/save-failure'
import type { DraftField, OnSaved } from './create-edit-queue'
import type { TaskEdits } from './use-task-edits'
import { type UndoEntry, useUndoOffers } from './use-undo-offers'

/** How long leaving or signing out waits for a delete. */
const DELETE_WAIT_MS = 2_000
const NONE_HIDDEN: ReadonlySet<string> = new Set()

const changedMessage = (fields: readonly DraftField[]) => `Changed ${fieldNames(fields)}`
const deletedMessage = (title: string) => `Deleted “${title}”`

type TaskUndoOptions = {
  readonly scope: string | null
  /** Where deletes are sent. Null means the chosen workspace. */
  readonly workspaceId: string | null
  readonly edits: Pick<TaskEdits, 'restore'>
  readonly refresh: () => void
  readonly say: (text: string) => void
}

export type TaskUndo = ReturnType<typeof useTaskUndo>

/** Undo for saved changes and for deletes. A deleted task is hidden at once, and deleted when its offer ends unused. */
export function useTaskUndo(options: TaskUndoOptions) {
  const { offer, toast, closeToast, offerUndo, endIfBound } = useUndoOffers(options.scope)
  const [hidden, setHidden] = useState({ scope: options.scope, ids: NONE_HIDDEN })
  const latest = useLatest(options)

  const { finishDeletes, ...actions } = useMemo(() => {
    const deletesUnderWay = new Set<Promise<void>>()

    const saved: OnSaved = (taskId, fields, changeId) =>
      offerUndo({ message: changedMessage(fields), undo: () => void undoChange(taskId, changeId) })

    async function undoChange(taskId: string, changeId: string) {
      const answer = await vemra.tasks.undo(taskId, changeId).catch(logged('tasks.undo_failed'))
      const { edits, say, refresh } = latest.current
      if (answer.status === 'ok') edits.restore(answer.task)
      else say(undoFailure(answer))
      refresh()
    }

    function deleteTask({ id, title }: Task) {
      const { workspaceId } = latest.current
      beginUndoableChange()
      markDeleted([id])
      // Main sends it if the app quits first: a call from a closing page doesn't get out.
      vemra.tasks.deferDelete(id, workspaceId).catch(logged('tasks.delete_not_deferred'))
      offerUndo({
        message: deletedMessage(title),
        toast: true,
        undo() {
          vemra.tasks.cancelDelete(id).catch(logged('tasks.delete_not_cancelled'))
          showAgain(id)
        },
        end() {
          const sending = sendDelete(id, workspaceId).finally(() => deletesUnderWay.delete(sending))
          deletesUnderWay.add(sending)
        },
      })
    }

    /** They are hidden wherever they were read, and a panel that shows one closes. */
    function markDeleted(taskIds: readonly string[]) {
      const { scope } = latest.current
      setHidden((now) => ({ scope, ids: new Set([...(now.scope === scope ? now.ids : []), ...taskIds]) }))
    }

    async function sendDelete(taskId: string, workspaceId: string | null) {
      const answer = await vemra.tasks.deleteTask(taskId, workspaceId).catch(logged('tasks.delete_failed'))
      // Whoever deletes a task deletes what they typed into it.
      if (answer.status === 'ok') dropKeptBrief({ kind: 'task-description', placeId: taskId })
      else {
        showAgain(taskId)
        latest.current.say(deleteFailure(answer))
      }
      latest.current.refresh()
    }

    function showAgain(taskId: string) {
      setHidden(({ scope, ids }) => ({ scope, ids: new Set([...ids].filter((id) => id !== taskId)) }))
    }

    /** After a sign-out the delete would be refused, and the task would come back. */
    function finishDeletes(): true | Promise<true> {
      endIfBound()
      if (deletesUnderWay.size === 0) return true
      const timeUp = new Promise((resolve) => setTimeout(resolve, DELETE_WAIT_MS))
      return Promise.race([Promise.all(deletesUnderWay), timeUp]).then(() => true)
    }

    /** With what `beginUndoableChange` gave, a change that is no longer the newest is only told. */
    function offerChange(entry: UndoEntry, isNewest = () => true) {
      if (isNewest()) offerUndo(entry)
      else if (entry.toast) latest.current.say(entry.message)
    }

    return { saved, deleteTask, markDeleted, finishDeletes, offerChange }
  }, [offerUndo, endIfBound, latest])

  const guard = useLeaveGuard()
  useEffect(() => guard?.register(finishDeletes), [guard, finishDeletes])

  const hiddenIds = hidden.scope === options.scope ? hidden.ids : NONE_HIDDEN
  return { offer, toast, closeToast, hiddenIds, ...actions }
}
