import { MEETING, type Portrait, paint, rgb } from './draw-portrait'
import { paintOnce, paintPng } from './paint-png'

/** The number of different shared screens. */
export const SHARED_SCREENS = 4

const PAPER = rgb('#fbfbf8')
const GRID = rgb('#e6e9e4')
const INK = rgb('#26382e')
const GREEN = rgb('#3f8f78')
const AMBER = rgb('#d8a13c')

/** Somebody shows a measured curve or a floor plan; up to three faces look on from the side. */
export const drawSharedScreen = paintOnce((portraits: readonly Portrait[], which: number) => {
  const faces = portraits.slice(0, 3).map(paint)
  const slide = which % 2 === 0 ? curves(which) : floorPlan(which)
  const slideWidth = faces.length === 0 ? 1 : 0.8
  const tileShape = ((1 - slideWidth) * MEETING.width * faces.length) / MEETING.height
  return paintPng(MEETING.width, MEETING.height, (x, y) => {
    if (x < slideWidth) return slide(x / slideWidth, y)
    const face = faces[Math.floor(y * faces.length)]
    const across = (x - slideWidth) / (1 - slideWidth)
    return face ? face(0.5 + (across - 0.5) * Math.min(1, tileShape), (y * faces.length) % 1) : INK
  })
})

/** Two curves over a grid: the room as it is, and as it will be. */
function curves(which: number) {
  const wave = (x: number, shift: number) =>
    0.52 + 0.13 * Math.sin(x * (5 + which) + shift) + 0.07 * Math.sin(x * 17 + shift * 3) - 0.12 * x
  return (x: number, y: number) => {
    const isInside = x > 0.1 && x < 0.93 && y > 0.14 && y < 0.86
    if (!isInside) return PAPER
    if (Math.abs(y - wave(x, 1)) < 0.014) return GREEN
    if (Math.abs(y - wave(x, 2.4)) < 0.009) return AMBER
    return (y * 6) % 1 < 0.04 || (x * 8) % 1 < 0.03 ? GRID : PAPER
  }
}

/** Rooms along a corridor, with one of them marked. */
function floorPlan(which: number) {
  const walls = [0.14, 0.36, which === 1 ? 0.52 : 0.6, 0.88]
  return (x: number, y: number) => {
    const isInside = x > 0.13 && x < 0.89 && y > 0.16 && y < 0.84
    if (!isInside) return PAPER
    const isOuterWall = x < 0.142 || x > 0.878 || y < 0.182 || y > 0.818
    const isCorridor = y > 0.46 && y < 0.58
    const isWall =
      Math.abs(y - 0.46) < 0.01 || Math.abs(y - 0.58) < 0.01 || walls.some((at) => Math.abs(x - at) < 0.006)
    const isDoor = isWall && (x * 6.3) % 1 < 0.16
    if (isOuterWall || (isWall && !isDoor && !(isCorridor && walls.some((at) => Math.abs(x - at) < 0.006)))) return INK
    return x > 0.36 && x < (walls[2] ?? 0) && y < 0.46 ? GRID : PAPER
  }
}
