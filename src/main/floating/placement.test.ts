/*
 * Checks where the pill and the notch land, as tables of screens and expected corners. The pill
 * rows go through placePill, and the notch rows through notchPlaceFor and then notchBounds.
 * Coordinates may be negative, for screens left of or above the primary one.
 */
import { expect, test } from 'vitest'
import { type NotchScreen, notchBounds, notchPlaceFor } from '../backend/notch-place'
import { placePill } from './place-pill'

const MAIN = { x: 0, y: 25, width: 1600, height: 975 }
/** In points: a screen of 3840 by 2160 pixels at double scale. */
const RIGHT = { x: 1600, y: -200, width: 1920, height: 1080 }
const LEFT = { x: -1280, y: 0, width: 1280, height: 720 }

// The window is 200 wide, so the default x is 1600 - 8 - 200 = 1392. With its right edge at 1750
// it spans 1550 to 1750, of which 150 lie on RIGHT, so x is pushed to 1600. At 1700 both screens
// hold 100, and the first in the list wins.
test.each([
  ['one screen, never moved', null, [MAIN], { x: 1392, y: 33 }],
  ['over the top edge', { right: 500, top: 0 }, [MAIN], { x: 300, y: 25 }],
  ['mostly on a second screen of another scale', { right: 1750, top: 100 }, [MAIN, RIGHT], { x: 1600, y: 100 }],
  ['evenly on both', { right: 1700, top: 100 }, [MAIN, RIGHT], { x: 1400, y: 100 }],
  ['on a screen left of the primary', { right: -1200, top: 700 }, [MAIN, LEFT], { x: -1280, y: 664 }],
  ['on a screen that is gone', { right: -600, top: 300 }, [MAIN], { x: 1392, y: 33 }],
])('the pill: %s', (_name, anchor, workAreas, expected) => {
  expect(placePill(anchor, 184, workAreas, MAIN)).toEqual({ ...expected, width: 200, height: 56 })
})

/**
 * `menuBar` is the height taken off the top of the work area; 0 stands for a hidden menu bar.
 */
function screenOf(width: number, height: number, menuBar: number, internal = true): NotchScreen {
  const workArea = { x: 0, y: menuBar, width, height: height - menuBar }
  return { id: 1, internal, bounds: { x: 0, y: 0, width, height }, workArea }
}
const NOTCHED = screenOf(1512, 982, 37)

test.each([
  ['a notch', 'auto', NOTCHED, 'darwin', { notched: true, x: 496, y: 0 }],
  ['a notch that is not wanted', 'floating', NOTCHED, 'darwin', null],
  ['the same screen on Windows', 'notch', NOTCHED, 'win32', null],
  ['a notch with a hidden menu bar', 'auto', screenOf(1512, 982, 0), 'darwin', { notched: true, x: 496, y: 0 }],
  ['16:10 with a hidden menu bar', 'auto', screenOf(1440, 900, 0), 'darwin', null],
  ['a low menu bar', 'auto', screenOf(1512, 982, 24), 'darwin', null],
  ['an external screen', 'auto', screenOf(1512, 982, 37, false), 'darwin', null],
  ['a capsule on request', 'notch', screenOf(1440, 900, 24), 'darwin', { notched: false, x: 460, y: 30 }],
] as const)('the notch: %s', (_name, choice, screen, platform, expected) => {
  // The notched screen with id 2 comes first as a decoy: picking by position instead of by id
  // would break the rows that expect null.
  const place = notchPlaceFor(choice, [{ ...NOTCHED, id: 2 }, screen], 1, platform)
  expect(place && { notched: place.notched, x: notchBounds(place).x, y: notchBounds(place).y }).toEqual(expected)
})
