/*
 * Checks how a stored width is read and how much of the room the column may take.
 */
import { expect, test } from 'vitest'
import { columnWidthMax, parseColumnWidth } from './column-width'

// Numbers out of range are clamped, but a sign, an exponent or a fifth digit makes the text
// unreadable.
test.each([
  { text: null, width: null },
  { text: ' 300.4 ', width: 300 },
  { text: '1000', width: 400 },
  { text: '150', width: 200 },
  { text: '-300', width: null },
  { text: '3e2', width: null },
  { text: '30000', width: null },
])('a stored width of $text reads as $width', ({ text, width }) => {
  expect(parseColumnWidth(text)).toBe(width)
})

// 450 − 320 leaves 130, which is raised to 200; 900 − 320 leaves 580, which is cut to 400.
test.each([
  { room: null, max: 400 },
  { room: 450, max: 200 },
  { room: 640, max: 320 },
  { room: 900, max: 400 },
])('with $room px to share with the page, the column takes at most $max', ({ room, max }) => {
  expect(columnWidthMax(room)).toBe(max)
})
