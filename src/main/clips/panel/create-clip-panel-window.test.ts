/*
 * Checks where `panelBounds` puts a panel of the setup's size: centred, left of the calls' notch,
 * or held at the screen's left edge.
 */
import { expect, test } from 'vitest'
import type { NotchPlace } from '../../backend/notch-place'
import { panelBounds } from './create-clip-panel-window'

const SETUP = { width: 420, height: 600 }

function macScreen(id: number, width: number, height: number) {
  const bounds = { x: 100, y: 0, width, height }
  return { id, internal: true, bounds, workArea: { ...bounds, y: 37, height: height - 37 } }
}
const SCREEN = macScreen(1, 1440, 900)
const SMALL = macScreen(1, 1280, 800)

// Without a notch, x is (100 + 1540 - 420) / 2 = 610. In every case y is 37 + 8 = 45.
test.each<[string, typeof SCREEN, NotchPlace | null, number]>([
  ['in the middle of a screen without a notch', SCREEN, null, 610],
  ['in the middle while calls show on another screen', SCREEN, { screen: macScreen(2, 1440, 900), notched: true }, 610],
  ['to the left of the notch', SCREEN, { screen: SCREEN, notched: true }, 120],
  ['to the left of the capsule, and on the screen', SMALL, { screen: SMALL, notched: false }, 100],
])('the clip panel stands %s', (_where, screen, notch, x) => {
  expect(panelBounds(screen, notch, SETUP)).toEqual({ x, y: 45, ...SETUP })
})
