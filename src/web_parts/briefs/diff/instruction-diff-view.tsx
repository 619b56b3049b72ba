/*
 * Shows how a proposed text differs from its base, line by line, with a count of added and removed
 * lines. `compare` works out the diff and which parts of it show while collapsed, `rowsOf` turns
 * each part into list rows, and the button switches between those parts and the whole diff.
 * Segments are index ranges into the one diff array, so expanding needs no new diff.
 */
import { useId, useMemo, useState } from 'react'
import { Button } from '../../../renderer/shared/controls/button'
import { cx } from '../../../renderer/shared/cx'
import { collapsedDiffWindow, type DiffSegment, everyChangeSegments } from './diff-folding'
import { computeLineDiffLines, type DiffLine, linesOf } from './line-diff'

/**
 * Applies to the short window only. When every change shows, the length depends on the changes.
 */
const COLLAPSED_LINE_COUNT = 16
const COLLAPSED_CONTEXT_LINES = 2
const EVERY_CHANGE_CONTEXT_LINES = 2

const linesWord = (count: number) => (count === 1 ? 'line' : 'lines')
const DIFF_COPY = {
  region: 'Changes, line by line',
  collapse: 'Show less',
  // Counts the hidden lines, not the gaps: gaps of 7 and 5 lines give "Show 12 more lines".
  expand: (count: number) => `Show ${count.toLocaleString()} more ${linesWord(count)}`,
  unchanged: (count: number) => `${count.toLocaleString()} unchanged ${linesWord(count)}`,
}

/** The marker and the strike-through tell the kinds apart without colour. */
const LINE_LOOKS = {
  context: { marker: '', spoken: null, row: 'text-secondary', text: '' },
  added: { marker: '+', spoken: 'Added: ', row: 'tone-green', text: '' },
  removed: { marker: '−', spoken: 'Removed: ', row: 'tone-red', text: 'line-through decoration-current/40' },
}

type Props = {
  readonly baseContent: string | null
  readonly proposedContent: string
  /** Folds only the unchanged runs. Otherwise a short window from the first change shows. */
  readonly showEveryChange?: boolean
}

/**
 * A null base counts as an empty text, which has no lines, so the whole proposal shows as added.
 * The short form limits the list's height, and the list is then a tab stop so that the keyboard
 * can scroll it.
 */
export function InstructionDiffView({ baseContent, proposedContent, showEveryChange = false }: Props) {
  const listId = useId()
  const [isExpanded, setExpanded] = useState(false)
  // Expanding renders again with the same inputs, so the diff, which can be costly for long texts,
  // is kept.
  const { diff, added, removed, collapsed, hiddenCount } = useMemo(
    () => compare(baseContent ?? '', proposedContent, showEveryChange),
    [baseContent, proposedContent, showEveryChange],
  )
  // One segment over everything, so both states go through the same rows.
  const segments: DiffSegment[] = isExpanded ? [{ kind: 'shown', start: 0, end: diff.length }] : collapsed

  return (
    <div className="grid grid-cols-1 gap-2">
      <p className="tabular-nums type-caption">
        <span className="text-success">+{added}</span> <span className="text-destructive">−{removed}</span>
      </p>
      <ol
        id={listId}
        aria-label={DIFF_COPY.region}
        tabIndex={showEveryChange ? undefined : 0}
        className={cx(
          'relative overflow-y-auto rounded-card border border-border py-2 font-mono text-[0.8125rem]/5',
          !showEveryChange && 'max-h-[60vh]',
        )}
      >
        {segments.flatMap((segment) => rowsOf(diff, segment))}
      </ol>
      {(hiddenCount > 0 || isExpanded) && (
        <Button
          variant="quiet"
          size="small"
          aria-expanded={isExpanded}
          aria-controls={listId}
          className="justify-self-start"
          onClick={() => setExpanded(!isExpanded)}
        >
          {isExpanded ? DIFF_COPY.collapse : DIFF_COPY.expand(hiddenCount)}
        </Button>
      )}
    </div>
  )
}

/**
 * Both forms end up as segments. For a diff of 30 lines whose first change is at index 10, the
 * window runs from 8 to 24 and 14 lines are hidden.
 */
function compare(base: string, proposed: string, showEveryChange: boolean) {
  const diff = computeLineDiffLines(linesOf(base), linesOf(proposed))
  const collapsed: DiffSegment[] = showEveryChange
    ? everyChangeSegments(diff, EVERY_CHANGE_CONTEXT_LINES)
    : [{ kind: 'shown', ...collapsedDiffWindow(diff, COLLAPSED_LINE_COUNT, COLLAPSED_CONTEXT_LINES) }]
  // Gaps are left out of the sum, so the lines they stand for count as hidden.
  const shownCount = collapsed.reduce((sum, { kind, start, end }) => (kind === 'shown' ? sum + end - start : sum), 0)
  const countOf = (kind: DiffLine['kind']) => diff.filter((line) => line.kind === kind).length
  return {
    diff,
    added: countOf('added'),
    removed: countOf('removed'),
    collapsed,
    hiddenCount: diff.length - shownCount,
  }
}

/**
 * A gap becomes one row, keyed by its first index, and a shown line is keyed by its own. Segments
 * don't overlap, so keys stay unique across the list.
 */
function rowsOf(diff: readonly DiffLine[], { kind, start, end }: DiffSegment) {
  if (kind === 'gap') {
    return (
      <li key={start} className="my-1 bg-subtle py-1 ps-8 font-sans text-muted type-caption">
        {DIFF_COPY.unchanged(end - start)}
      </li>
    )
  }
  // biome-ignore lint/suspicious/noArrayIndexKey: a line has no identity but its place.
  return diff.slice(start, end).map((line, offset) => <LineRow key={start + offset} line={line} />)
}

/**
 * The marker is hidden from screen readers, which get the spoken word instead. A context line has
 * neither.
 */
function LineRow({ line }: { line: DiffLine }) {
  const { marker, spoken, row, text } = LINE_LOOKS[line.kind]
  return (
    <li className={cx('flex min-h-5 pe-3', row)}>
      <span aria-hidden className="w-8 shrink-0 select-none text-center font-semibold">
        {marker}
      </span>
      {spoken && <span className="sr-only">{spoken}</span>}
      <span className={cx('min-w-0 whitespace-pre-wrap wrap-anywhere', text)}>{line.text}</span>
    </li>
  )
}
