/*
 * Checks the time labels of the chat list at their day, week and year boundaries, and the
 * flattening of Markdown into a preview.
 */
import { expect, test } from 'vitest'
import { chatListTime, chatPreviewLine } from './chat-names'

// Times without a zone are read as local, so the labels hold in whatever zone the tests run.
test.each([
  ['2026-03-07T09:05:00', '09:05'],
  ['2026-03-08T00:10:00', '00:10'],
  ['2026-03-06T23:59:00', 'Yesterday'],
  ['2026-03-01T12:00:00', 'Sunday'],
  ['2026-02-28T12:00:00', 'Feb 28'],
  ['2025-12-31T12:00:00', 'Dec 31, 2025'],
  ['soon', ''],
  [null, ''],
])('on Saturday 7 March, %s reads "%s"', (time, label) => {
  expect(chatListTime(time, new Date('2026-03-07T12:00:00'))).toBe(label)
})

test('a preview is one line without markup', () => {
  const markdown =
    '### Panels\n\n- use **oak**, see [the guide](https://example.com)\n\n| A | B |\n| --- | --- |\n| 1 | 2 |'
  expect(chatPreviewLine(markdown)).toBe('Panels use oak, see the guide A B 1 2')
})
