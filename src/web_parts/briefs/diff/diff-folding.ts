// Which lines of a diff show while it is collapsed.
import type { DiffLine } from './line-diff'

/** A shorter run of unchanged lines takes no more room than the row that would stand for it. */
const MIN_FOLDED_RUN = 3

/** Indexes into the diff. `end` is excluded. */
type Range = { readonly start: number; readonly end: number }
export type DiffSegment = Range & { readonly kind: 'shown' | 'gap' }

const isChange = ({ kind }: DiffLine) => kind !== 'context'

/** At most `lineCount` lines, from just before the first change. */
export function collapsedDiffWindow(diff: readonly DiffLine[], lineCount: number, contextLines: number): Range {
  const wantedStart = diff.findIndex(isChange) - contextLines
  const start = Math.max(0, Math.min(wantedStart, diff.length - lineCount))
  return { start, end: Math.min(diff.length, start + lineCount) }
}

/** Every change with its context, and gaps for the long unchanged runs between them. */
export function everyChangeSegments(diff: readonly DiffLine[], contextLines: number): DiffSegment[] {
  const segments: DiffSegment[] = []
  let shownFrom = 0
  let wantedUntil = 0
  const foldUntil = (end: number) => {
    if (end - wantedUntil < MIN_FOLDED_RUN) return
    segments.push({ kind: 'shown', start: shownFrom, end: wantedUntil }, { kind: 'gap', start: wantedUntil, end })
    shownFrom = end
  }

  for (const [index, line] of diff.entries()) {
    if (!isChange(line)) continue
    foldUntil(index - contextLines)
    wantedUntil = index + 1 + contextLines
  }
  if (diff.some(isChange)) foldUntil(diff.length)
  segments.push({ kind: 'shown', start: shownFrom, end: diff.length })
  return segments.filter(({ start, end }) => start < end)
}
