import { RAYS } from '../../src/renderer/shared/icons/vemra-logo'
import { paintPng } from '../../stand_in/platform/storage/paint-png'

const SIZE = 1024
const TRAY_SIZE = 16
/** At this size the mark must be larger on its plate than in the icon. */
const TRAY_MARK_MARGIN = 0.19
const BACKGROUND = [14, 82, 65] // The accent colour.
const FOREGROUND = [245, 246, 245] // The light theme's background.
const LIVE = [220, 50, 38] // The colour of recording.
// The plate and its corners, as macOS draws them; Windows uses the same.
const PLATE = { edge: 0.098, corner: 0.181 }
const MARK = { left: 0.305, top: 0.25, perUnit: 0.0106 }

type Point = readonly [x: number, y: number]
type Triangle = readonly [Point, Point, Point]

const RAY_TRIANGLES = [...RAYS.matchAll(/M([^Mz]+)z/g)].map(([, corners = '']) => trianglePoints(corners))

/** The app's icon: the rays of the logo on a plate. */
export function drawIcon(): Buffer {
  return paintPng(SIZE, SIZE, (x, y) => {
    if (!isOnPlate(x, y)) return [...BACKGROUND, 0]
    return [...(isOnMark(x, y) ? FOREGROUND : BACKGROUND), 255]
  })
}

/** The tray's pictures by file name, at single and double resolution. They fill their square, with no margin. */
export function drawTrayPictures(): (readonly [name: string, png: Buffer])[] {
  const within = (margin: number, at: number) => margin + at * (1 - 2 * margin)
  const filledPlate = (plate: readonly number[]) => (x: number, y: number) => {
    if (!isOnPlate(within(PLATE.edge, x), within(PLATE.edge, y))) return [...plate, 0]
    return [...(isOnMark(within(TRAY_MARK_MARGIN, x), within(TRAY_MARK_MARGIN, y)) ? FOREGROUND : plate), 255]
  }
  const pictures = {
    idle: filledPlate(BACKGROUND),
    recording: filledPlate(LIVE),
    // A Mac uses only the opacity of a template.
    idleTemplate: (x: number, y: number) => [0, 0, 0, isOnMark(within(MARK.top, x), within(MARK.top, y)) ? 255 : 0],
  }
  return Object.entries(pictures).flatMap(([name, colourAt]) => [
    [`${name}.png`, paintPng(TRAY_SIZE, TRAY_SIZE, colourAt)] as const,
    [`${name}@2x.png`, paintPng(2 * TRAY_SIZE, 2 * TRAY_SIZE, colourAt)] as const,
  ])
}

function isOnMark(x: number, y: number): boolean {
  const point = [(x - MARK.left) / MARK.perUnit, (y - MARK.top) / MARK.perUnit] as const
  return RAY_TRIANGLES.some((ray) => isInside(ray, point))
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
