/*
 * Checks when `dueDayOf` shows the year, and that impossible or badly shaped dates give no result.
 */
import { expect, test } from 'vitest'
import { dueDayOf } from './due-day'

test.each([
  ['2025-03-05', 2025, 'Mar 5'],
  ['2026-01-10', 2025, 'Jan 10, 2026'],
  ['2026-01-10', null, 'Jan 10'],
  ['2000-02-29', 2000, 'Feb 29'],
  ['1900-02-29', 1900, undefined],
  ['2025-04-31', 2025, undefined],
  ['2025-13-01', 2025, undefined],
  ['2025-03-05T10:00:00Z', 2025, undefined],
])('due %s in a call of %s shows %s', (dueDate, callUtcYear, shown) => {
  // A null result reads as undefined here because of the optional chaining.
  expect(dueDayOf({ dueDate }, callUtcYear)?.shown).toBe(shown)
})
