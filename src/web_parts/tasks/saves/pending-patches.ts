import type { IssueRow } from './issue-row'
import { applyTaskPatch, type TaskPatch, valuesNamedIn } from './task-patch'

type RowSaves = {
  /** The row as the server is known to have it. */
  saved: IssueRow
  /** What is on its way there, oldest first. */
  readonly pending: Set<TaskPatch>
}

/**
 * The saves of rows that haven't been answered. Several of one row can be out at once, and a failed one takes back its
 * own values alone, to what the others leave there.
 */
export function createPendingPatches() {
  const byTask = new Map<string, RowSaves>()
  return {
    begin(row: IssueRow, patch: TaskPatch) {
      const saves = byTask.get(row.id) ?? { saved: row, pending: new Set() }
      byTask.set(row.id, saves)
      saves.pending.add(patch)

      function leave() {
        saves.pending.delete(patch)
        if (saves.pending.size === 0) byTask.delete(row.id)
      }
      const rowNow = () => [...saves.pending].reduce(applyTaskPatch, saves.saved)
      return {
        /** `stored` is what the server answered to have. Answers what it had before, and the row as it is now. */
        succeed(stored: TaskPatch = {}) {
          const before = valuesNamedIn(patch, saves.saved)
          saves.saved = [patch, stored].reduce(applyTaskPatch, saves.saved)
          leave()
          return { before, row: rowNow() }
        },
        /** Answers the patch that puts the row right. */
        fail(): TaskPatch {
          leave()
          return valuesNamedIn(patch, rowNow())
        },
      }
    },
  }
}
