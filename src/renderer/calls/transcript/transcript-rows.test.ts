import { expect, test } from 'vitest'
import { highlightRowIndex, stillOn } from './transcript-rows'

/** The first speaks before the recording begins, and the fourth while the third does. */
const ROWS = [-1_500, 0, 20_000, 18_000, 30_000].map((startMs, index) => {
  return { index, startMs, timestampLabel: null, speaker: null, text: '' }
})

test.each([
  { momentMs: 20_000, place: 2 },
  { momentMs: 21_000, place: 3 },
  { momentMs: -5_000, place: 0 },
])('the moment $momentMs points to line $place', ({ momentMs, place }) => {
  expect(highlightRowIndex(ROWS, momentMs)).toBe(place)
})

test('a line from before the recording ends where the next one starts', () => {
  expect(stillOn(ROWS, 0, 6_000)).toBe(false)
})
