/*
 * Sends every status change through `change`, which waits its turn, reads the list again where it
 * may have changed, and then reports the result or offers an undo. The answer also goes back to
 * the caller, who needs it for 'in-use', the one failure not announced here. `groupStatusEdits`
 * builds on it the rename, add and edit actions of a single group.
 */
import { useMemo, useState } from 'react'
import type { TaskList } from '../../../bridge/tasks/task'
import type { StatusChange } from '../../../bridge/tasks/task-bulk'
import { beginUndoableChange } from '../../shared/undo-offers'
import { useLatest } from '../../shared/use-latest'
import { NOT_KNOWN } from '../../shared/writes/settle'
import { useRequestInTurn } from '../common/use-in-turn'
import type { TaskUndo } from '../data/use-task-undo'
import { logged, mayBeDone, type NotDone } from '../edits/save-failure'
import type { SayNote } from '../tree/use-tree-changes'
import { STATUS_EDIT_COPY } from './status-copy'

/** What to say once a change has landed, and the change that puts it back. */
type FollowUp = {
  readonly say: string
  readonly undo?: StatusChange
  readonly onUndo?: () => void
  readonly onUndoFailed?: () => void
}

/** The one way in which all views change a list's statuses. `edit` opens the dialog for a list. */
export type StatusEditing = ReturnType<typeof useStatusEdits> & { readonly edit: (listId: string) => void }

export type GroupStatusEdits = ReturnType<typeof groupStatusEdits>

export type StatusEditsOptions = {
  readonly refresh: () => void
  readonly say: SayNote
  readonly sayFailure: SayNote
  /** Names a list in a failure that comes once it isn't open any more. */
  readonly lists?: readonly Pick<TaskList, 'id' | 'name'>[]
  readonly offerChange: TaskUndo['offerChange']
}

/** Every failure is said here, except "in-use", which the caller must resolve. */
export function useStatusEdits(options: StatusEditsOptions) {
  // Stays true once set, for as long as the hook is mounted.
  const [unavailable, setUnavailable] = useState(false)
  // Lets an answer that comes late use the callbacks of the newest render, without `change` being
  // rebuilt whenever the options change.
  const latest = useLatest(options)
  const inTurn = useRequestInTurn()

  return useMemo(() => {
    async function change(listId: string, statusChange: StatusChange, followUp?: FollowUp) {
      // Taken before the wait, so that changes rank by when they were begun and not by when their
      // answers arrive.
      const isNewest = beginUndoableChange()
      // Also read before the wait, as the list may have left `lists` by the time a failure is
      // announced.
      const listName = latest.current.lists?.find(({ id }) => id === listId)?.name
      const answer = await inTurn((workspaceId) => vemra.tasks.changeStatuses(listId, statusChange, workspaceId)).catch(
        logged('tasks.statuses_failed'),
      )
      const { refresh, sayFailure } = latest.current
      // Two failures need a new read as well: a column that is gone means the list on screen is
      // out of date, and an unknown outcome may have been saved.
      if (answer.status === 'ok' || isColumnGone(answer) || mayBeDone(answer)) refresh()
      if (answer.status === 'not-available') setUnavailable(true)
      // Without a `followUp` success is silent. An undo relies on this, or putting a change back
      // would offer another undo.
      if (answer.status === 'ok') followUp && tell(listId, followUp, isNewest)
      else if (answer.status !== 'in-use') sayFailure(statusesFailure(answer), listName)
      return answer
    }

    function tell(listId: string, { say: message, undo, onUndo, onUndoFailed }: FollowUp, isNewest: () => boolean) {
      if (!undo) return latest.current.say(message)
      // `onUndo` runs before the request, so the caller can adjust its view at once, and
      // `onUndoFailed` lets it take that back. The failure itself is announced by `change`.
      async function putBack(before: StatusChange) {
        onUndo?.()
        const { status } = await change(listId, before)
        if (status !== 'ok') onUndoFailed?.()
      }
      latest.current.offerChange({ message, toast: true, undo: () => putBack(undo) }, isNewest)
    }

    return { change, unavailable }
  }, [unavailable, latest, inTurn])
}

/**
 * `label` is the name before the edit, which the undo needs: renaming 'Doing' to 'Active' offers a
 * change back to 'Doing'. Adding a status offers no undo. The answers can be dropped, because
 * neither action removes a status and `change` announces failures.
 */
export function groupStatusEdits({ change, edit }: StatusEditing, listId: string, key: string, label: string) {
  return {
    onRename: (name: string) =>
      void change(
        listId,
        { update: { key, label: name } },
        { say: STATUS_EDIT_COPY.renamed, undo: { update: { key, label } } },
      ),
    onNew: (name: string) =>
      void change(listId, { add: { label: name, color: 'default' } }, { say: STATUS_EDIT_COPY.added(name) }),
    onEdit: () => edit(listId),
  }
}

function isColumnGone(answer: NotDone<'changeStatuses'>): boolean {
  return answer.status === 'not-saved' && answer.code === 'column_gone'
}

function statusesFailure(answer: NotDone<'changeStatuses'>): string {
  // Comes first, so that a change which may have been saved isn't reported as failed.
  if (mayBeDone(answer)) return NOT_KNOWN
  switch (answer.status) {
    case 'not-saved':
      // A message that came with the answer takes precedence over the texts here.
      return answer.message ?? (isColumnGone(answer) ? STATUS_EDIT_COPY.columnGone : STATUS_EDIT_COPY.failed)
    case 'not-available':
    case 'not-configured':
      return STATUS_EDIT_COPY.needsNewer
    case 'refused':
      return STATUS_EDIT_COPY.refused
    case 'not-found':
      return STATUS_EDIT_COPY.listGone
    default:
      return STATUS_EDIT_COPY.failed
  }
}
