/*
 * Runs `nextRovingIndex` through its wrapping at both ends and the cases that move nothing.
 */
import { expect, test } from 'vitest'
import { nextRovingIndex } from './next-roving-index'

// From -1, where no item is current, ArrowDown gives (-1 + 1) % 3 = 0 and ArrowUp the last index,
// 2.
test.each([
  { key: 'ArrowDown', from: 2, count: 3, to: 0 },
  { key: 'ArrowRight', from: 0, count: 3, to: 1 },
  { key: 'ArrowUp', from: 0, count: 3, to: 2 },
  { key: 'ArrowDown', from: -1, count: 3, to: 0 },
  { key: 'ArrowUp', from: -1, count: 3, to: 2 },
  { key: 'Home', from: 2, count: 3, to: 0 },
  { key: 'End', from: 0, count: 3, to: 2 },
  { key: 'Enter', from: 0, count: 3, to: null },
  { key: 'ArrowDown', from: 0, count: 0, to: null },
])('$key from $from of $count goes to $to', ({ key, from, count, to }) => {
  expect(nextRovingIndex(key, from, count)).toBe(to)
})
