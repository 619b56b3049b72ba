/*
 * Checks how definitions are shared between pieces of one text, and how footnotes are numbered
 * across them.
 */
import { expect, test } from 'vitest'
import { footnoteNumbers, withSharedDefinitions } from './shared-definitions'

test('each piece gets the definitions that it uses', () => {
  // The indented second line must travel with its note.
  const note = '[^1]: In the hall.\n    By night.'
  expect(withSharedDefinitions(['Measured[^1], see [Page].', 'No notes', `${note}\n[page]: https://a.test`])).toEqual([
    `Measured[^1], see [Page].\n\n${note}\n\n[page]: https://a.test`,
    'No notes',
    `${note}\n[page]: https://a.test`,
  ])
})

test('a definition counts if another piece can only mean a link', () => {
  expect(withSharedDefinitions(['See [the plan][1].', '[1]: Plan.PDF'])[0]).toBe('See [the plan][1].\n\n[1]: Plan.PDF')
})

test('a point that only looks like a definition stays in its own piece', () => {
  const pieces = ['At [4:05] they agreed.', '[4:05]: Budget']
  expect(withSharedDefinitions(pieces)).toEqual(pieces)
})

test('footnotes count through all pieces, in the order of their first use', () => {
  // "[^none]" has no definition and takes no number. "[^b]: again" stands mid-line, so it is a
  // use, not a definition.
  const pieces = ['One[^b], [^none].', 'Two[^A], one[^b]: again', 'Three[^c]\n\n[^a]: A\n[^b]: B\n[^c]: C']
  expect([...footnoteNumbers(pieces)]).toEqual([
    ['^b', 1],
    ['^a', 2],
    ['^c', 3],
  ])
})
