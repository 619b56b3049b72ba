import { RAYS } from '../../src/renderer/shared/icons/vemra-logo'
import { paintPng } from '../../stand_in/platform/storage/paint-png'

const SIZE = 1024
const BACKGROUND = [14, 82, 65] // The accent colour.
const FOREGROUND = [245, 246, 245] // The light theme's background.
// The plate and its corners, as macOS draws them; Windows uses the same.
const PLATE = { edge: 0.098, corner: 0.181 }
const MARK = { left: 0.305, top: 0.25, perUnit: 0.0106 }

type Point = readonly [x: number, y: number]
type Triangle = readonly [Point, Point, Point]

/** The app's icon: the rays of the logo on a plate. */
export function drawIcon(): Buffer {
  const rays = [...RAYS.matchAll(/M([^Mz]+)z/g)].map(([, corners = '']) => trianglePoints(corners))
  return paintPng(SIZE, SIZE, (x, y) => {
    if (!isOnPlate(x, y)) return [...BACKGROUND, 0]
    const point = [(x - MARK.left) / MARK.perUnit, (y - MARK.top) / MARK.perUnit] as const
    return [...(rays.some((ray) => isInside(ray, point)) ? FOREGROUND : BACKGROUND), 255]
  })
}

/** "2.3 19.6L7.7 1 4.7 .4" */
function trianglePoints(corners: string): Triangle {
  const [ax = 0, ay = 0, bx = 0, by = 0, cx = 0, cy = 0] = corners.split(/[L ]/).map(Number)
  return [
    [ax, ay],
    [bx, by],
    [cx, cy],
  ]
}

function isOnPlate(x: number, y: number): boolean {
  const { edge, corner } = PLATE
  const outside = (at: number) => Math.max(Math.abs(at - 0.5) - (0.5 - edge - corner), 0)
  return Math.hypot(outside(x), outside(y)) < corner
}

/** A point lies in a triangle if it lies on the same side of all three edges. */
function isInside([a, b, c]: Triangle, point: Point): boolean {
  const sides = [sideOf(a, b, point), sideOf(b, c, point), sideOf(c, a, point)]
  return sides.every((side) => side > 0) || sides.every((side) => side < 0)
}

function sideOf([ax, ay]: Point, [bx, by]: Point, [x, y]: Point): number {
  return (bx - ax) * (y - ay) - (by - ay) * (x - ax)
}
