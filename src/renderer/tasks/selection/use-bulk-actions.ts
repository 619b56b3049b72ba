/*
 * Joins the bulk changes, the moves and the delete into one set of actions. They are made once and
 * read the newest options through a ref-like holder, so an action that is still waiting for an
 * answer sees later renders.
 */
import { useMemo, useState } from 'react'
import { dropKeptBrief } from '../../shared/kept-text/kept-briefs'
import { beginUndoableChange } from '../../shared/undo-offers'
import { useLatest } from '../../shared/use-latest'
import { NOT_KNOWN } from '../../shared/writes/settle'
import { logged, mayBeDone } from '../edits/save-failure'
import type { BulkDeps, BulkOptions } from './bulk-options'
import { createBulkChanges } from './create-bulk-changes'
import { createBulkMoves } from './create-bulk-moves'
import { SELECTION_COPY } from './selection-copy'

export type BulkActions = ReturnType<typeof useBulkActions>

/** Changes, moves and deletes of many tasks. Each shows at once, and tells its outcome. */
export function useBulkActions(options: BulkOptions) {
  // Nothing here sets it back to false, so it lasts as long as the component does.
  const [unavailable, setUnavailable] = useState(false)
  const latest = useLatest(options)
  const actions = useMemo(() => {
    const deps: BulkDeps = { now: () => latest.current, onUnavailable: () => setUnavailable(true) }
    return { ...createBulkChanges(deps), ...createBulkMoves(deps), deleteSelected: () => deleteSelected(deps) }
  }, [latest])
  return { ...actions, unavailable }
}

/**
 * Sends one request per task, so some can fail while others succeed.
 */
async function deleteSelected({ now }: BulkDeps) {
  const { selected, work } = now()
  const ids = selected.map(({ id }) => id)
  if (ids.length === 0) return
  beginUndoableChange()
  const settle = work.hidden.hide(ids)
  const answers = await Promise.all(
    ids.map((id) => vemra.tasks.deleteTask(id, work.workspaceId).catch(logged('tasks.delete_failed'))),
  )
  // `Promise.all` keeps the order of `ids`, so the index pairs each answer with its task.
  const gone = ids.filter((_, index) => answers[index]?.status === 'ok')
  for (const id of gone) dropKeptBrief({ kind: 'task-description', placeId: id })
  settle(gone)
  now().work.undo.markDeleted(gone)
  now().work.drop(gone)
  now().work.reload()
  // Comes before the failure count, which can't be exact while an outcome is unknown.
  const isUnconfirmed = answers.some((answer) => answer.status !== 'ok' && mayBeDone(answer))
  if (isUnconfirmed) now().say(NOT_KNOWN)
  else if (gone.length < ids.length) now().say(SELECTION_COPY.deleteFailed(ids.length - gone.length, ids.length))
}
