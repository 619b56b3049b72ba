/*
 * Checks the placement arithmetic in a window of 1000 by 800 with faked measurements, since
 * nothing is laid out here. `placed` runs `placePopupMenu` on detached elements and returns the
 * styles it wrote, which the table compares.
 */
import { expect, test } from 'vitest'
import { type MenuAlign, placeMenuAt, placePopupMenu } from './place-popup-menu'

const WINDOW = { width: 1000, height: 800 }

/** Places a menu of the given size at an anchor of 40 by 30 pixels. */
function placed({ top, left, menu, align = 'left' }: { top: number; left: number; menu: number[]; align?: MenuAlign }) {
  Object.assign(window, { innerWidth: WINDOW.width, innerHeight: WINDOW.height })
  const anchor = document.createElement('button')
  // The anchor's bottom is `top + 30` and its right edge `left + 40`.
  anchor.getBoundingClientRect = () => new DOMRect(left, top, 40, 30)
  const element = document.createElement('div')
  const [offsetWidth, offsetHeight] = menu
  // Fixed sizes: they don't react to the width or max height that the placement sets.
  Object.defineProperties(element, { offsetWidth: { value: offsetWidth }, offsetHeight: { value: offsetHeight } })
  placePopupMenu(element, anchor, align)
  const { style } = element
  return { top: style.top, bottom: style.bottom, left: style.left, maxHeight: style.maxHeight }
}

// For `top: 700` the anchor ends at 730, leaving 800 - 730 - 8 = 62 below and 692 above. A height
// of 300 goes above, with `bottom` at 800 - 700 + 4 = 104.
test.each([
  { name: 'under its button', at: { top: 100, left: 50, menu: [200, 300] }, is: { top: '134px', left: '50px' } },
  {
    name: 'above it only when it fits no better below',
    at: { top: 700, left: 50, menu: [200, 300] },
    is: { bottom: '104px' },
  },
  { name: 'below when both rooms are equal', at: { top: 385, left: 50, menu: [200, 900] }, is: { top: '419px' } },
  { name: 'no higher than menus are', at: { top: 100, left: 50, menu: [200, 900] }, is: { maxHeight: '320px' } },
  {
    name: 'right edges together',
    at: { top: 0, left: 500, menu: [200, 90], align: 'end' as const },
    is: { left: '340px' },
  },
  { name: 'inside the window', at: { top: 0, left: 950, menu: [200, 90] }, is: { left: '796px' } },
  { name: 'the left gap wins when it is too wide', at: { top: 0, left: 50, menu: [1200, 90] }, is: { left: '4px' } },
])('$name', ({ at, is }) => {
  // Compares just the styles a row lists.
  expect(placed(at)).toMatchObject(is)
})

test('a menu at a point near the corner is shifted into the window', () => {
  Object.assign(window, { innerWidth: WINDOW.width, innerHeight: WINDOW.height })
  const menu = document.createElement('div')
  Object.defineProperties(menu, { offsetWidth: { value: 200 }, offsetHeight: { value: 300 } })
  // The limits are 1000 - 200 - 4 = 796 and 800 - 300 - 4 = 496, both less than the point.
  placeMenuAt(menu, { x: 990, y: 790 })
  expect(menu.style).toMatchObject({ left: '796px', top: '496px', bottom: 'auto', maxHeight: '792px' })
})
