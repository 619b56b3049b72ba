/*
 * Checks that matches ignore case, never overlap, take punctuation literally and keep their
 * indexes after "İ", and that a blank query finds nothing.
 */
import { expect, test } from 'vitest'
import { matchStarts, normalizeQuery } from './match-starts'

test.each([
  { text: 'Banana plan', query: 'AN', starts: [1, 3, 9] },
  { text: 'aaaa', query: 'aa', starts: [0, 2] },
  { text: 'Is it (40 m²)?', query: '(40', starts: [6] },
  { text: 'İzmir, İstanbul', query: 'İs', starts: [7] },
  { text: 'anything', query: '  ', starts: [] },
])('"$query" in "$text"', ({ text, query, starts }) => {
  expect(matchStarts(text, normalizeQuery(query))).toEqual(starts)
})
