/*
 * Checks the sentence for up to 3 names. Blank, null and missing names aren't read out but still
 * count: one name among three entries gives "2 more".
 */
import { expect, test } from 'vitest'
import { guestsSpoken } from './guests-spoken'

test.each([
  { names: ['Ann', 'Jean', 'Mara'], spoken: 'With Ann, Jean and Mara' },
  { names: ['Ann', 'Jean', 'Mara', 'Ida'], spoken: 'With Ann, Jean, Mara and 1 more' },
  { names: ['Ann', ' ', null], spoken: 'With Ann and 2 more' },
  { names: ['Ann'], spoken: 'With Ann' },
  { names: [null, undefined, ''], spoken: 'With 3 guests' },
  { names: [null], spoken: 'With 1 guest' },
])('$spoken', ({ names, spoken }) => {
  expect(guestsSpoken(names, 3)).toBe(spoken)
})
