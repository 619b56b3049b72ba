/*
 * Tests the diff from the bare algorithm up to the rendered list. Random texts check that both
 * sides can be rebuilt, with the `diff` package as the reference for small ones. Fixed cases then
 * cover large texts, the collapsed window, the folding and the expand button.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { diffArrays } from 'diff'
import { expect, test } from 'vitest'
import { FIRST_SEED } from '../../../../tests/first-seed'
import { seededRandom } from '../../../../tests/seeded-random'
import { collapsedDiffWindow, everyChangeSegments } from './diff-folding'
import { InstructionDiffView } from './instruction-diff-view'
import { computeLineDiffLines, type DiffLine, MAX_LCS_CELLS } from './line-diff'

/**
 * With a limit of 1,000,000 cells this is 1,100 lines. Two such sides need 1,210,000, too many for
 * the table.
 */
const OVER_LIMIT = Math.sqrt(MAX_LCS_CELLS) + 100
const SIGNS = { context: ' ', added: '+', removed: '-' }

const written = (diff: readonly DiffLine[]) => diff.map(({ kind, text }) => SIGNS[kind] + text)
/**
 * Leaving out the added lines gives the old side, and leaving out the removed ones the new side.
 */
const without = (diff: readonly DiffLine[], left: DiffLine['kind']) =>
  diff.filter(({ kind }) => kind !== left).map(({ text }) => text)
const numbered = (count: number) => Array.from({ length: count }, (_, at) => `line ${at}`)
/** "..x." is a diff whose third line changed. */
const diffLike = (pattern: string) =>
  [...pattern].map((sign): DiffLine => ({ kind: sign === 'x' ? 'added' : 'context', text: '' }))

test('random diffs give back both sides, and small ones keep as many lines as the reference', () => {
  for (let seed = FIRST_SEED; seed < FIRST_SEED + 200; seed++) {
    const random = seededRandom(seed)
    const isLarge = seed % 40 === 0
    // Six possible lines make many repeats in small texts. With 3,000, large ones also have lines
    // that occur once.
    const line = () => String(Math.floor(random() * (isLarge ? 3_000 : 6)))
    const a = Array.from({ length: isLarge ? 2 * OVER_LIMIT : random() * 40 }, line)
    // Keeps about 70% of the lines and puts none, one or two new ones in place of each other line.
    const b = a.flatMap((kept) => (random() < 0.7 ? [kept] : Array.from({ length: random() * 3 }, line)))
    const diff = computeLineDiffLines(a, b)
    expect([without(diff, 'added'), without(diff, 'removed')], `seed ${seed}`).toEqual([a, b])
    // Splitting around unique lines may keep fewer than the longest common subsequence, so large
    // texts are checked only for both sides.
    if (isLarge) continue
    const common = diffArrays(a, b).flatMap(({ added, removed, value }) => (added || removed ? [] : value))
    expect(
      diff.filter(({ kind }) => kind === 'context'),
      `seed ${seed}`,
    ).toHaveLength(common.length)
  }
})

test('a large text is split around its unique lines, or else replaced whole', () => {
  const lines = numbered(OVER_LIMIT)
  // "moved" is unique too, but crosses all the numbered lines. The longest chain leaves it out, so
  // it shows as removed and added.
  const moved = computeLineDiffLines(['moved', ...lines, 'old'], [...lines, 'moved'])
  expect(written(moved).filter((line) => !line.startsWith(' '))).toEqual(['-moved', '-old', '+moved'])

  // The differing first and last lines keep the repeated ones from being trimmed as a common start
  // or end.
  const alike = lines.map(() => 'same')
  const kinds = computeLineDiffLines(['a', ...alike, 'a'], ['b', ...alike, 'b']).map(({ kind }) => kind)
  expect([kinds.includes('context'), kinds.lastIndexOf('removed') < kinds.indexOf('added')]).toEqual([false, true])
})

test.each([
  ['.x.', 0, 3],
  ['........', 0, 4],
  ['...x...x', 2, 6],
  ['.......x', 4, 8],
])('the window of %s is %i to %i', (pattern, start, end) => {
  // In "...x...x" the first change is at 3, so one context line starts the window at 2. In
  // ".......x" the start is held at 4 to fill four lines.
  expect(collapsedDiffWindow(diffLike(pattern), 4, 1)).toEqual({ start, end })
})

test.each([
  ['......', 'shown 0-6'],
  ['x...', 'shown 0-4'],
  ['x....', 'shown 0-2, gap 2-5'],
  ['....x....x.....x', 'gap 0-3, shown 3-11, gap 11-14, shown 14-16'],
])('%s folds into %s', (pattern, expected) => {
  // In the last case two lines lie between the first two contexts, too few to fold, while the
  // three at 11 to 14 become a gap.
  const segments = everyChangeSegments(diffLike(pattern), 1)
  expect(segments.map(({ kind, start, end }) => `${kind} ${start}-${end}`).join(', ')).toBe(expected)
})

test('a folded diff expands to all its lines', async () => {
  const base = numbered(30).join('\n')
  render(<InstructionDiffView baseContent={base} proposedContent={`New\n${base}`} showEveryChange />)
  const rows = () => screen.getAllByRole('listitem').map(({ textContent }) => textContent)
  // The added line and its two context lines take 3 of the 31, which leaves 28 to fold.
  expect(rows()).toEqual(['+Added: New', 'line 0', 'line 1', '28 unchanged lines'])
  await userEvent.click(screen.getByRole('button', { name: 'Show 28 more lines', expanded: false }))
  expect(rows()).toHaveLength(31)
})
