/** Between a popup and its anchor, and between a popup and the window's edges. */
export const GAP_PX = 4
const MENU_MAX_HEIGHT_PX = 320

/** "start" takes the anchor's width and left edge, "end" its right edge, "left" its left edge alone. */
export type MenuAlign = 'start' | 'end' | 'left' | 'center'

/** Puts a popup with fixed position under its anchor, or above it when it only fits there. */
export function placePopupMenu(menu: HTMLElement, anchor: Element, align: MenuAlign, tallest = MENU_MAX_HEIGHT_PX) {
  const box = anchor.getBoundingClientRect()
  const { scrollTop } = menu // Resets when the max height is lifted below.
  menu.style.maxHeight = ''
  menu.style.left = '0' // Measured at the left edge, where the window can't squeeze it.
  menu.style.width = align === 'start' ? `${box.width}px` : ''

  const height = Math.min(menu.offsetHeight, tallest)
  const roomBelow = window.innerHeight - box.bottom - 2 * GAP_PX
  const roomAbove = box.top - 2 * GAP_PX
  const above = height > roomBelow && roomAbove > roomBelow
  menu.style.top = above ? 'auto' : `${box.bottom + GAP_PX}px`
  menu.style.bottom = above ? `${window.innerHeight - box.top + GAP_PX}px` : 'auto'
  menu.style.maxHeight = `${Math.max(0, Math.min(tallest, above ? roomAbove : roomBelow))}px`
  menu.style.setProperty('--from-anchor', above ? `${GAP_PX}px` : `${-GAP_PX}px`)

  const width = menu.offsetWidth
  const leftOver = box.width - width
  const wanted = box.left + (align === 'end' ? leftOver : align === 'center' ? leftOver / 2 : 0)
  menu.style.left = `${Math.max(GAP_PX, Math.min(wanted, window.innerWidth - width - GAP_PX))}px`
  menu.scrollTop = scrollTop
}

/** A point in the window, in pixels. */
export type Point = { readonly x: number; readonly y: number }

/** Puts a menu's top left corner at a point, such as the pointer's, and shifts it as needed to stay in the window. */
export function placeMenuAt(menu: HTMLElement, { x, y }: Point) {
  menu.style.bottom = 'auto'
  menu.style.maxHeight = `${window.innerHeight - 2 * GAP_PX}px` // First, so that the height measured below is capped.
  menu.style.left = `${Math.max(GAP_PX, Math.min(x, window.innerWidth - menu.offsetWidth - GAP_PX))}px`
  menu.style.top = `${Math.max(GAP_PX, Math.min(y, window.innerHeight - menu.offsetHeight - GAP_PX))}px`
}
