import type { RowDisposition } from './review-proposal'
import type { ReviewSessionPatch } from './session-patch'
import { MAX_JOURNAL_SPOTS_PER_ENTRY, type ReviewSessionPayload, type SpotOpJournalEntry } from './session-payload'

/** What one decision covers: a whole find with its spots, or a single spot. */
export interface DecidedRow {
  readonly find: string
  readonly spotIds: readonly string[]
  readonly isWholeFind: boolean
  /** What is held now, if anything. */
  readonly held: RowDisposition | undefined
}

interface Operation {
  readonly id: string
  readonly at: Date
  readonly kind: string
}

/** The patch for one decision on these rows, with the entry that undoes it. */
export function decisionPatch(
  rows: readonly DecidedRow[],
  disposition: RowDisposition,
  { id, at, kind }: Operation,
): ReviewSessionPatch {
  const before = rows.flatMap(({ spotIds, held }) => spotIds.map((spotId) => ({ spotId, prior: held ?? null })))
  return {
    ...rowsPatch(rows.map((row) => [row, disposition.kind === 'unresolved' ? null : disposition])),
    // One spot is enough to find its row again, so a find with more spots can be undone, too.
    opLog: [
      { id, at: at.toISOString(), kind, decidedBy: 'person', before: before.slice(0, MAX_JOURNAL_SPOTS_PER_ENTRY) },
    ],
  }
}

/** The newest operation that hasn't been undone. */
export function lastOperation({ opLog = [] }: ReviewSessionPayload): SpotOpJournalEntry | undefined {
  return opLog.findLast(({ undone }) => !undone)
}

/** The patch that takes an operation back. Spots that have left the deck are skipped. */
export function undoPatch(
  entry: SpotOpJournalEntry,
  rowOfSpot: (spotId: string) => DecidedRow | undefined,
): ReviewSessionPatch {
  const rows = entry.before.flatMap(({ spotId, prior }) => {
    const row = rowOfSpot(spotId)
    return row ? [[row, prior] as const] : []
  })
  return { ...rowsPatch(rows), opLog: [{ ...entry, undone: true }] }
}

function rowsPatch(rows: readonly (readonly [DecidedRow, RowDisposition | null])[]) {
  const byFind = new Map<string, RowDisposition | null>()
  const spotsByFind = new Map<string, Record<string, RowDisposition | null>>()
  for (const [{ find, spotIds, isWholeFind }, disposition] of rows) {
    if (isWholeFind) byFind.set(find, disposition)
    else {
      const spots = Object.fromEntries(spotIds.map((id) => [id, disposition]))
      spotsByFind.set(find, { ...spotsByFind.get(find), ...spots })
    }
  }
  return { byFind: Object.fromEntries(byFind), spotsByFind: Object.fromEntries(spotsByFind) }
}
