import { expect, test } from 'vitest'
import { mergeLiveLines } from './merge-live-lines'

const line = (order: number) => ({ id: `line ${order}`, order, speaker: null, startMs: null, text: '' })

test('merges lines in order without duplicates, and returns the same array when nothing is new', () => {
  const held = [line(1), line(3)]
  expect(mergeLiveLines(held, [line(4), line(2), line(3), line(4)])).toEqual([1, 2, 3, 4].map(line))
  expect(mergeLiveLines(held, [line(3)])).toBe(held)
})
