/*
 * Checks the pure geometry with plain rectangles and no DOM: clamping into bounds, the search for
 * a clear spot, and the choice of a side.
 */
import { expect, test } from 'vitest'
import { clampIntoBounds, fitPanelToAnchorSide, placePanelCollisionAware } from './placement'

const rect = (top: number, left: number, width: number, height: number) => ({ top, left, width, height })

test('clamping moves and shrinks a rectangle into the bounds', () => {
  // The height is cut to 100, which leaves only top 8, and 8 + 100 - 30 gives left 78.
  expect(clampIntoBounds(rect(-5, 90, 30, 500), rect(8, 8, 100, 100))).toEqual(rect(8, 78, 30, 100))
})

// The gap to an obstacle is 12: below one that ends at 140 the panel starts at 152. With no clear
// spot, the preferred one stands.
test.each([
  ['touches', rect(100, 200, 50, 50), { top: 100, left: 100 }],
  ['leaves room below', rect(90, 90, 50, 50), { top: 152, left: 100 }],
  ['leaves room above', rect(150, 0, 600, 450), { top: 38, left: 100 }],
  ['leaves room on the right', rect(0, 0, 300, 600), { top: 100, left: 312 }],
  ['leaves no room', rect(0, 0, 600, 600), { top: 100, left: 100 }],
])('places a panel by an obstacle that %s', (_name, obstacle, spot) => {
  const input = { panelSize: { width: 100, height: 100 }, safeBounds: rect(0, 0, 600, 600) }
  expect(placePanelCollisionAware({ ...input, avoid: [obstacle], preferred: { top: 100, left: 100 } })).toEqual(spot)
})

test.each([
  { above: 500, below: 200, panelHeight: 900, ceiling: 320, fit: { side: 'above', top: 180, height: 320 } },
  { above: 500, below: 200, panelHeight: 100, ceiling: 320, fit: { side: 'above', top: 400, height: 100 } },
  { above: 500, below: 200, panelHeight: 100, fit: { side: 'below', top: 528, height: 100 } },
  { above: 500, below: 200, panelHeight: 600, fit: { side: 'above', top: 0, height: 500 } },
  { above: 250, below: 250, panelHeight: 300, fit: { side: 'below', top: 278, height: 250 } },
])('fits $panelHeight px to $above above and $below below', ({ above, below, fit, ...panel }) => {
  // With the gap of 4 and the height of 20, the rooms are exactly `above` and `below`.
  const anchor = rect(above + 4, 0, 50, 20)
  expect(fitPanelToAnchorSide({ ...panel, anchor, gap: 4, safeBounds: rect(0, 0, 600, above + 28 + below) })).toEqual(
    fit,
  )
})
