/*
 * Checks rules of the screen as plain functions, without rendering: the age of a sheet, a margin's
 * change in points, the reasons for a read-only board, the reading of typed text, and the focus
 * after a removal.
 */
import { expect, test } from 'vitest'
import { figure } from '../view/board-figures'
import type { BoardKpiTile } from '../view/leadership-board-view'
import { groupShownFigure, groupThousands, readDraft, withoutEmptyText } from './cells/typed-drafts'
import { sheetReadAgo } from './header/sheet-read-line'
import { LEADERSHIP_OVERRIDES_UNREADABLE_NOTICE, readOnlyReason } from './page/read-only-reason'
import { inPoints } from './panels/in-points'
import { focusKeyAfter, sharedKeys } from './rows/row-keys'

const MINUTE = 60_000
const HOUR = 60 * MINUTE

// Ages are cut down to whole units: a millisecond short of two hours is still 1 hour. A read time
// ahead of the clock counts as just now, and days are the largest unit.
test.each([
  [-5 * MINUTE, 'Sheet read just now'],
  [59_999, 'Sheet read just now'],
  [MINUTE, 'Sheet read 1 min ago'],
  [HOUR - 1, 'Sheet read 59 min ago'],
  [2 * HOUR - 1, 'Sheet read 1 hour ago'],
  [24 * HOUR - 1, 'Sheet read 23 hours ago'],
  [24 * HOUR, 'Sheet read 1 day ago'],
  [400 * 24 * HOUR, 'Sheet read 400 days ago'],
])('%d ms later: %s', (later, text) => {
  const at = '2026-03-09T10:00:00.000Z'
  expect(sheetReadAgo(at, Date.parse(at) + later)).toBe(text)
  expect(sheetReadAgo('soon', later)).toBe('Sheet read time unknown')
})

/**
 * Starts with a change in percent, so a case that still reads `↓ 5.0%` was left as it was.
 */
const marginTile = (value: number | null, title: string): BoardKpiTile => ({
  ...{ key: 'gross_margin', label: 'Gross margin', changePrefix: '', tipLines: [], sourceTip: '' },
  figure: figure('', value, 'plain', { text: '↓ 5.0%', tone: 'bad', title }),
})

// The earlier margin stands in the title. From -10 to -4 is up 6.0 points, and good although still
// a loss. At 30.05 the text rounds to 0.1, yet the arrow stays flat. Without a figure on either
// side the change in percent remains.
test.each([
  { value: 30.04, title: 'February 2026: 30%', text: '→ 0.0 pts', tone: 'none' },
  { value: 30.05, title: 'February 2026: 30%', text: '→ 0.1 pts', tone: 'none' },
  { value: 28.5, title: 'February 2026: 30%', text: '↓ 1.5 pts', tone: 'bad' },
  { value: -4, title: 'February 2026: -10% · loss narrowed', text: '↑ 6.0 pts', tone: 'good' },
  { value: 30, title: 'February 2026: n/a', text: '↓ 5.0%', tone: 'bad' },
  { value: null, title: 'February 2026: 30%', text: '↓ 5.0%', tone: 'bad' },
])('a margin of $value after "$title" reads $text', ({ value, title, text, tone }) => {
  expect(inPoints(marginTile(value, title)).figure.change).toEqual({ text, tone, title })
})

test('the reason why a board can’t be changed', () => {
  const unreadable = [LEADERSHIP_OVERRIDES_UNREADABLE_NOTICE]
  const reasons = [
    readOnlyReason(null, unreadable, true, '2026-02'),
    readOnlyReason('d1', unreadable, true, '2026-02'),
    readOnlyReason('d1', [], true, '2026-02'),
    readOnlyReason('d1', unreadable, true, undefined),
    readOnlyReason('d1', [], true, undefined),
  ]
  expect(new Set(reasons).size).toBe(5)
  // A `false` as third argument outweighs both the notice and the month.
  expect(readOnlyReason('d1', unreadable, false, '2026-02')).toBe(reasons[4])
})

test('a typed text becomes the value that its writer meant, or a sentence', () => {
  expect(readDraft(' 1,250.5 ', true)).toEqual({ value: 1250.5 })
  // `1,5` is refused, not read as 15 or 1.5, while the comma in `1,250.5` is accepted as grouping.
  for (const text of ['1,5', '', 'ten']) expect(readDraft(text, true)).toHaveProperty('error')
  expect(readDraft(' Noor ', false)).toEqual({ value: 'Noor' })
  for (const text of [' ', 'x'.repeat(201)]) expect(readDraft(text, false)).toHaveProperty('error')
  expect([groupThousands('1234567.25'), groupThousands('-1000'), groupThousands('n/a')]).toEqual([
    ...['1,234,567.25', '-1,000', 'n/a'],
  ])
  expect(groupShownFigure('$12500.0')).toBe('12,500')
  expect(withoutEmptyText('n/a5', 'n/a')).toBe('5')
})

test('the focus goes past rows that share the key of the removed one', () => {
  // Removing `b` skips the second `b` and lands on `c`. After `c` no row follows, so the button is
  // next.
  const keys = ['a', 'b', 'b', 'c']
  expect([...sharedKeys(keys)]).toEqual(['b'])
  expect([focusKeyAfter(keys, 'b', '#add'), focusKeyAfter(keys, 'c', '#add')]).toEqual(['c', '#add'])
})
