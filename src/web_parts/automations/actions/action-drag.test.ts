/*
 * Checks that the row is chosen by the middle of the dragged card, while the pointer only decides
 * whether the card is over the list at all.
 */
import { expect, test } from 'vitest'
import { actionCollisionAt } from './action-drag'

const boxAt = (top: number, height: number) => ({ left: 0, right: 300, top, height })
const rows = [
  { id: 'tall', box: boxAt(0, 200) },
  { id: 'short', box: boxAt(200, 40) },
]

test('a dragged action goes by its middle wherever it is held, and stays when the pointer leaves the list', () => {
  const placeAt = (top: number, pointer: { x: number; y: number }) =>
    actionCollisionAt({ seat: null, pointer, card: boxAt(top, 200), rows })
  // The card's middle is at 70 + 100 = 170, which is 50 from the short row's middle at 220 and 70
  // from the tall row's at 100, though the pointer is over the tall row.
  expect(placeAt(70, { x: 10, y: 75 })).toBe('short')
  expect(placeAt(20, { x: 10, y: 215 })).toBe('tall')
  expect(placeAt(70, { x: 301, y: 170 })).toBeNull()
})
