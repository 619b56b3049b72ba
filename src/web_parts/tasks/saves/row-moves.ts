// Moves of rows within a list that is shown as one sequence.
import type { IssueRow } from './issue-row'

export type MoveAnchor =
  { readonly kind: 'append' } | { readonly kind: 'before' | 'after'; readonly targetTaskId: string }

/** As they are without the anchor row. */
export function withMovedRow(
  rows: readonly IssueRow[],
  movedId: string,
  anchor: MoveAnchor,
  status: string,
): readonly IssueRow[] {
  const moved = rows.find(({ id }) => id === movedId)
  const others = rows.filter(({ id }) => id !== movedId)
  if (!moved) return rows
  if (anchor.kind === 'append') return [...others, { ...moved, status }]
  const at = others.findIndex(({ id }) => id === anchor.targetTaskId)
  if (at < 0) return rows
  return others.toSpliced(anchor.kind === 'before' ? at : at + 1, 0, { ...moved, status })
}

/**
 * Puts moved rows back where the snapshot has them: before the next row that has kept its status and list since, or at
 * the end. All other rows keep their present order.
 */
export function restoreMovedTasks(
  rows: readonly IssueRow[],
  snapshot: readonly IssueRow[],
  movedIds: ReadonlySet<string>,
  placementOf: (row: IssueRow) => Partial<IssueRow> = ({ status, listId, position }) => ({ status, listId, position }),
): readonly IssueRow[] {
  const present = new Map(rows.map((row) => [row.id, row]))
  const heldBefore = new Map<string, IssueRow[]>()
  let held: IssueRow[] = []
  for (const before of snapshot) {
    const row = present.get(before.id)
    if (!row) continue
    if (movedIds.has(row.id)) held.push({ ...row, ...placementOf(before) })
    else if (row.status === before.status && row.listId === before.listId) {
      heldBefore.set(row.id, held)
      held = []
    }
  }
  const staying = rows.filter(({ id }) => !movedIds.has(id))
  return [...staying.flatMap((row) => [...(heldBefore.get(row.id) ?? []), row]), ...held]
}
