/*
 * Checks the arithmetic of the pane split: clamping to the minimum widths, turning a pointer
 * position into a ratio, and rejecting unusable stored text.
 */
import { expect, test } from 'vitest'
import { clampPaneRatio, paneSplitBounds, ratioFromPointer, storedRatio } from './pane-split'

/**
 * Both minimums fit from 700 px on. At 1000 px the left pane can grow to 1000 - 20 - 320 = 660. At
 * 360 px, 340 remain, and 340 * 360 / 680 gives 180.
 */
const SIZES = { minLeftPx: 360, minRightPx: 320, dividerPx: 20 }

test.each([
  { rowWidth: 1000, wanted: 0.5, left: 500 },
  { rowWidth: 1000, wanted: 0.1, left: 360 },
  { rowWidth: 1000, wanted: 0.9, left: 660 },
  { rowWidth: 360, wanted: 0.5, left: 180 }, // Too narrow for both minimums: they shrink equally.
])('in $rowWidth px a share of $wanted leaves the left pane $left px', ({ rowWidth, wanted, left }) => {
  expect(Math.round(clampPaneRatio(wanted, paneSplitBounds(rowWidth, SIZES)) * rowWidth)).toBe(left)
})

test('the middle of the divider stays under the pointer', () => {
  // 610 - 100 - 10 is 500, half of the row.
  expect(ratioFromPointer(610, 100, 1000, 20)).toBe(0.5)
})

test.each([
  { stored: null, ratio: null },
  { stored: '0.375', ratio: 0.375 },
  { stored: '0', ratio: null },
  { stored: '1.5', ratio: null },
  { stored: 'half', ratio: null },
])('a stored share of $stored reads as $ratio', ({ stored, ratio }) => {
  if (stored !== null) localStorage.setItem('panes', stored)
  expect(storedRatio('panes')).toBe(ratio)
  localStorage.clear()
})
