/*
 * Checks where a card 200 px high goes when another window or a tiny screen limits its place.
 */
import { expect, test } from 'vitest'
import { placeCard } from './card-window'

const SCREEN = { x: 0, y: 24, width: 1000, height: 700 }

// The corner is at 1000 - 376 = 624. Below the window is 40 + 300 + 8 = 348. Under the tall one
// the card would end at 848, past 724, so it goes left: 700 - 8 - 376 = 316.
test.each([
  ['a free corner', SCREEN, { x: 0, y: 0, width: 300, height: 300 }, { x: 624, y: 24 }],
  ['below a window', SCREEN, { x: 700, y: 40, width: 300, height: 300 }, { x: 624, y: 348 }],
  ['left of a tall window', SCREEN, { x: 700, y: 40, width: 300, height: 600 }, { x: 316, y: 24 }],
  ['the corner when neither fits', SCREEN, { x: 100, y: 40, width: 900, height: 600 }, { x: 624, y: 24 }],
  ['cut to a tiny screen', { x: 10, y: 0, width: 300, height: 150 }, null, { x: 10, width: 300, height: 150 }],
])('%s', (_name, workArea, obstacle, expected) => {
  expect(placeCard(workArea, 200, obstacle)).toMatchObject(expected)
})
