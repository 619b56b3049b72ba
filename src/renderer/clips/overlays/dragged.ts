import { clamp } from '../../../bridge/clamp'
import { type Corner, isLeft, isTop, type Point, type Rect, type Size } from '../../../bridge/clips/clip-area'

/** `from` is where the pointer was pressed, and `start` the rectangle at that moment. */
export type Drag =
  | { readonly kind: 'draw'; readonly from: Point }
  | { readonly kind: 'move'; readonly from: Point; readonly start: Rect }
  | { readonly kind: 'corner'; readonly corner: Corner; readonly start: Rect }

/** The rectangle that a drag shows with the pointer at `at`. It never leaves the screen. */
export function dragged(drag: Drag, at: Point, screen: Size): Rect {
  if (drag.kind === 'draw') return rectBetween(drag.from, clampPoint(at, screen))
  const { x, y, width, height } = drag.start
  if (drag.kind === 'move') {
    return {
      x: clamp(x + at.x - drag.from.x, 0, screen.width - width),
      y: clamp(y + at.y - drag.from.y, 0, screen.height - height),
      width,
      height,
    }
  }
  const opposite = { x: isLeft(drag.corner) ? x + width : x, y: isTop(drag.corner) ? y + height : y }
  return rectBetween(opposite, clampPoint(at, screen))
}

function clampPoint({ x, y }: Point, { width, height }: Size): Point {
  return { x: clamp(x, 0, width), y: clamp(y, 0, height) }
}

function rectBetween(a: Point, b: Point): Rect {
  return { x: Math.min(a.x, b.x), y: Math.min(a.y, b.y), width: Math.abs(a.x - b.x), height: Math.abs(a.y - b.y) }
}
