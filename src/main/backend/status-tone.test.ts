/*
 * Pins the tone that a stored colour gives a status.
 */
import { expect, test } from 'vitest'
import { statusTone } from './status-tone'

// By hue, #ec4899 lies at about 330.4 degrees and #ff0080 at 329.9, on either side of the limit
// between red and purple.
test.each([
  ['#ff0000', 'red'],
  [' #F00 ', 'red'],
  ['#ec4899', 'red'],
  ['#ff0080', 'purple'],
  ['#f59e0b', 'amber'],
  ['22c55e', 'green'],
  ['#06b6d4', 'blue'],
  ['#a855f7', 'purple'],
  ['#5f5f68', 'gray'],
  ['#4c6b52', 'leaf'],
  ['red', 'slate'],
  ['', 'slate'],
  [null, 'slate'],
])('a custom status coloured %s is %s', (color, tone) => {
  expect(statusTone('review', color)).toBe(tone)
})

test('a house status keeps its tone whatever colour is stored', () => {
  expect(statusTone('cancelled', '#ef4444')).toBe('gray')
})
