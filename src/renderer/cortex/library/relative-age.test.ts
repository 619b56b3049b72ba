/*
 * Checks relativeAge near the edges of its units; ages are counted from the epoch, so `now` is
 * simply the minutes turned into milliseconds.
 */
import { expect, test } from 'vitest'
import { relativeAge } from './relative-age'

const DAY = 24 * 60

test.each([
  [-5, 'just now'],
  [0.99, 'just now'],
  [59, '59m ago'],
  [60, '1h ago'],
  [7 * DAY - 1, '6d ago'],
  [29 * DAY, '4w ago'],
  [30 * DAY, '1mo ago'],
  [364 * DAY, '12mo ago'],
  [365 * DAY, '1y ago'],
])('%d minutes are "%s"', (minutes, age) => {
  expect(relativeAge('1970-01-01T00:00:00Z', minutes * 60_000)).toBe(age)
})

test('a time that cannot be read has no age', () => {
  expect([relativeAge('soon', 0), relativeAge(null, 0)]).toEqual([null, null])
})
