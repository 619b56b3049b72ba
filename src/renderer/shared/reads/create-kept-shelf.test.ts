/*
 * Checks that a shelf passes a workspace change on to a slot it has already made, and that two
 * shelves given the same maker hold separate slots.
 */
import { expect, test } from 'vitest'
import { createKeptShelf } from './create-kept-shelf'
import { createKeptSlot } from './create-kept-slot'

const lastList = () => createKeptSlot<string>()

test('an area finds its own page again, and a change of workspace empties all, the late ones too', () => {
  const shelf = createKeptShelf()
  shelf.keepOnly('a')
  shelf.of(lastList).keep('a', 'page 2')
  expect(shelf.of(lastList).read('a')).toBe('page 2')
  shelf.keepOnly('b')
  expect(shelf.of(lastList).read('a')).toBeUndefined()
  expect(createKeptShelf().of(lastList)).not.toBe(shelf.of(lastList))
})
