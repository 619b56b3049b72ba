/*
 * Simulates the connected displays and the mouse pointer behind Electron's `screen`. The state is
 * a list of displays, its primary one and a point. Replacing the list moves windows off the
 * removed displays first and then emits the events, so listeners already see the new arrangement.
 */
import { EventEmitter } from 'node:events'
import { isDeepStrictEqual } from 'node:util'
import type { Display, Point, Rectangle } from 'electron'
import { BrowserWindow } from './browser-window'

/** `menuBar` is its height. `internal` marks a laptop's own screen. */
export type HostDisplay = Pick<Display, 'id' | 'bounds'> &
  Partial<Pick<Display, 'scaleFactor' | 'internal'>> & { readonly menuBar?: number }

let primary = displayOf({ id: 1, bounds: { x: 0, y: 0, width: 1600, height: 1000 } })
let displays = [primary]
let pointer: Point = { x: 0, y: 0 }

export const screen = Object.assign(new EventEmitter(), {
  getPrimaryDisplay: () => primary,
  getAllDisplays: () => displays,
  getDisplayMatching: (bounds: Rectangle) => nearestDisplay(centreOf(bounds)),
  getDisplayNearestPoint: nearestDisplay,
  getCursorScreenPoint: () => pointer,
})

/** Replaces the connected displays; the first is the primary one. The windows of a removed display move there. */
export function setDisplays(first: HostDisplay, ...others: HostDisplay[]) {
  // The old list and each window's display must be taken before the list is replaced, because
  // `getDisplayMatching` looks at the current one.
  const before = displays
  const homes = BrowserWindow.getAllWindows().map((window) => ({
    window,
    home: screen.getDisplayMatching(window.getBounds()),
  }))
  primary = displayOf(first)
  displays = [primary, ...others.map(displayOf)]

  // Displays are matched by id, so one that returns with other bounds counts as changed and not as
  // removed.
  const removed = before.filter((old) => !displays.some(({ id }) => id === old.id))
  for (const { window, home } of homes) {
    // Comparing by identity works, since `home` came from the same old list.
    if (removed.includes(home)) window.setBounds(moveToPrimary(window.getBounds(), home))
  }
  for (const display of removed) screen.emit('display-removed', {}, display)
  for (const display of displays) {
    const old = before.find(({ id }) => id === display.id)
    if (!old) screen.emit('display-added', {}, display)
    else if (!isDeepStrictEqual(old, display))
      screen.emit('display-metrics-changed', {}, display, ['bounds', 'workArea'])
  }
}

export function movePointer(point: Point) {
  pointer = point
}

function displayOf({ id, bounds, scaleFactor = 1, internal = false, menuBar = 0 }: HostDisplay) {
  // A menu bar of 25 on a display 1000 high leaves a work area that starts 25 lower and is 975
  // high.
  const workArea = { ...bounds, y: bounds.y + menuBar, height: bounds.height - menuBar }
  const sizeOf = ({ width, height }: Rectangle) => ({ width, height })
  return { id, bounds, scaleFactor, internal, workArea, size: sizeOf(bounds), workAreaSize: sizeOf(workArea) }
}

/**
 * The distance is 0 inside a display. The right and bottom edges lie outside it: at width 1600 the
 * last column is 1599, so x = 1600 is 1 away. On a tie the earlier display wins.
 */
function nearestDisplay({ x, y }: Point) {
  const distance = ({ bounds }: { bounds: Rectangle }) =>
    Math.hypot(
      Math.max(bounds.x - x, 0, x - bounds.x - bounds.width + 1),
      Math.max(bounds.y - y, 0, y - bounds.y - bounds.height + 1),
    )
  return displays.reduce((nearest, display) => (distance(display) < distance(nearest) ? display : nearest))
}

function centreOf({ x, y, width, height }: Rectangle): Point {
  return { x: x + width / 2, y: y + height / 2 }
}

/**
 * Keeps the window's offset within its old display, limited to the new work area. A window 800
 * wide at offset 1000 lands at 800 in an area 1600 wide. One that is wider than the area starts at
 * its left edge.
 */
function moveToPrimary({ x, y, width, height }: Rectangle, from: { bounds: Rectangle }): Point {
  const area = primary.workArea
  return {
    x: area.x + Math.max(0, Math.min(x - from.bounds.x, area.width - width)),
    y: area.y + Math.max(0, Math.min(y - from.bounds.y, area.height - height)),
  }
}
