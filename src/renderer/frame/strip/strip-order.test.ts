/*
 * Checks how a stored order is read, how it arranges a list and how an entry moves. It calls the
 * plain functions directly, so neither rendering nor storage is involved.
 */
import { expect, test } from 'vitest'
import { arrangeStrip, moveStripEntry, readStripOrder } from './strip-order'

/**
 * Six more than the 64 ids that readStripOrder keeps, so the last six must go.
 */
const SEVENTY = Array.from({ length: 70 }, (_, index) => `id-${index}`)

test.each([
  { stored: 'nothing', text: null, order: [] },
  { stored: 'broken text', text: '["calls"', order: [] },
  { stored: 'a record', text: '{"calls":1}', order: [] },
  { stored: 'repeats and strangers', text: '["calls",7,"calls","","chat"]', order: ['calls', 'chat'] },
  { stored: 'an endless id', text: JSON.stringify(['x'.repeat(65), 'chat']), order: ['chat'] },
  { stored: 'too many', text: JSON.stringify(SEVENTY), order: SEVENTY.slice(0, 64) },
])('$stored reads as a sound order', ({ text, order }) => {
  expect(readStripOrder(text)).toEqual(order)
})

test('new entries follow the ordered ones, and entries of another list are skipped', () => {
  // 'agents' isn't in this list and is skipped, while 'inbox' has no stored place and comes last.
  expect(arrangeStrip(['agents', 'calls', 'chat'], ['chat', 'inbox', 'calls'])).toEqual(['calls', 'chat', 'inbox'])
})

test.each([
  { id: 'c', target: 0, moved: ['c', 'a', 'b'] },
  { id: 'a', target: 99, moved: ['b', 'c', 'a'] },
  { id: 'stranger', target: 0, moved: ['a', 'b', 'c'] },
])('$id to place $target', ({ id, target, moved }) => {
  // Target 99 is clamped to 2, the length once 'a' is taken out. An unknown id leaves the list as
  // it was.
  expect(moveStripEntry(['a', 'b', 'c'], id, target)).toEqual(moved)
})
