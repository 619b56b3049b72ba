// The message for each way in which a change or a move of many tasks can fail.

import { NOT_KNOWN } from '../../shared/writes/settle'
import { ROW_DRAG_COPY } from '../drag/drag-copy'
import { mayBeDone, type NotDone } from '../edits/save-failure'
import { SELECTION_COPY } from './selection-copy'

export function bulkUpdateFailure(answer: NotDone<'bulkUpdate'>): string {
  const { status } = answer
  // Must come first: when the change may have been made after all, no message may say that it
  // failed.
  if (mayBeDone(answer)) return NOT_KNOWN
  if (status === 'not-available' || status === 'not-configured') return SELECTION_COPY.needsNewer
  return status === 'refused' ? SELECTION_COPY.changeRefused : SELECTION_COPY.changeFailed
}

/** `surface` names the view, as in "the board changed". */
export function bulkMoveFailure(answer: NotDone<'bulkMove'>, count: number, surface: string, undo = false): string {
  if (mayBeDone(answer)) return NOT_KNOWN
  // Two branches share this text: a task that can't be moved for a reason other than being a
  // subtask, and one that is out of date or not found. An undo of 2 tasks on the board gives
  // `undoStale(2, 'board')`.
  const stale = SELECTION_COPY[undo ? 'undoStale' : 'moveStale'](count, surface)
  switch (answer.status) {
    case 'not-available':
    case 'not-configured':
      return SELECTION_COPY.movingNeedsNewer
    case 'refused':
      return SELECTION_COPY.moveForbidden
    case 'partial':
      return SELECTION_COPY.movePartial
    case 'not-movable':
      return answer.why === 'subtask' ? SELECTION_COPY.moveSubtask : stale
    case 'out-of-date':
    case 'not-found':
      return stale
    // A status without a case of its own ends here: "unavailable" for 1 task gives
    // `moveFailed(1)`, or `undoFailed(1)` for an undo.
    default:
      return SELECTION_COPY[undo ? 'undoFailed' : 'moveFailed'](count)
  }
}

/**
 * Shares the messages for a missing feature and a refusal with the bulk move. The rest come from
 * the row drag's copy and need no count.
 */
export function reorderFailure(answer: NotDone<'reorder'>): string {
  const { status } = answer
  if (mayBeDone(answer)) return NOT_KNOWN
  switch (status) {
    case 'not-available':
    case 'not-configured':
      return SELECTION_COPY.movingNeedsNewer
    case 'refused':
      return SELECTION_COPY.moveForbidden
    case 'blocked':
      return ROW_DRAG_COPY.reorderBlocked
    case 'invalid-status':
      return ROW_DRAG_COPY.reorderStatus
    case 'out-of-date':
    case 'not-found':
      return ROW_DRAG_COPY.reorderStale
    default:
      return ROW_DRAG_COPY.reorderFailed
  }
}
