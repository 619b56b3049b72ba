import { expect, test } from 'vitest'
import { mergeLiveLines } from './merge-live-lines'

const line = (order: number) => ({ id: `line ${order}`, order, speaker: null, startMs: null, text: '' })

test('each line is held once and in order, and the list stays the same when nothing is new', () => {
  const held = [line(1), line(3)]
  expect(mergeLiveLines(held, [line(4), line(2), line(3), line(4)])).toEqual([1, 2, 3, 4].map(line))
  expect(mergeLiveLines(held, [line(3)])).toBe(held)
})
