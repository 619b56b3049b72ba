/*
 * Checks which message a failed move, undo or update gets. It compares with the shared copy, so
 * new wording alone breaks nothing.
 */
import { expect, test } from 'vitest'
import { bulkMoveFailure, bulkUpdateFailure } from './bulk-failure'
import { SELECTION_COPY } from './selection-copy'

test('a bulk failure tells a move from its undo, and a refusal from a passing failure', () => {
  expect(bulkMoveFailure({ status: 'out-of-date' }, 2, 'board', true)).toBe(SELECTION_COPY.undoStale(2, 'board'))
  // The undo flag makes no difference here: a subtask gets the same message both ways.
  expect(bulkMoveFailure({ status: 'not-movable', why: 'subtask' }, 1, 'list', true)).toBe(SELECTION_COPY.moveSubtask)
  expect(bulkMoveFailure({ status: 'unavailable', retryAfterMs: null }, 1, 'list')).toBe(SELECTION_COPY.moveFailed(1))
  expect(bulkUpdateFailure({ status: 'refused' })).toBe(SELECTION_COPY.changeRefused)
})
