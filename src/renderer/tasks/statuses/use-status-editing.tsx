import { useMemo, useState } from 'react'
import type { TaskList } from '../../../bridge/tasks/task'
import { EditStatusesDialog } from './edit-statuses-dialog'
import { type StatusEditing, type StatusEditsOptions, useStatusEdits } from './use-status-edits'

/** The record through which the views change statuses, and the dialog that its `edit` opens. */
export function useStatusEditing(lists: readonly TaskList[], options: StatusEditsOptions) {
  const edits = useStatusEdits({ ...options, lists })
  const [listId, setListId] = useState<string | null>(null)
  const list = lists.find(({ id }) => id === listId)
  if (listId !== null && !list) setListId(null) // Or it would open again when the list comes back.
  return {
    editing: useMemo<StatusEditing>(() => ({ ...edits, edit: setListId }), [edits]),
    dialog: list && (
      <EditStatusesDialog key={list.id} list={list} change={edits.change} onClose={() => setListId(null)} />
    ),
  }
}
