/*
 * Draws portraits and video-call pictures by asking for the colour at each point. `paint` turns a
 * portrait into a function from a point to a colour, and the two drawing functions map picture
 * points into that portrait's square before handing the result to `paintPng`. Positions are
 * fractions of a width or height, so pixel sizes matter only for the output and for tile
 * proportions.
 */
import { paintOnce, paintPng } from './paint-png'

export type Portrait = {
  readonly backdrop: string
  readonly skin: string
  readonly hair: string
  readonly clothes: string
  readonly cut: 'short' | 'bob' | 'long' | 'bun'
}

type Shape = { readonly colour: string; readonly covers: (x: number, y: number) => boolean }

const SIZE = 128
export const MEETING = { width: 480, height: 270 }
const GAP = 0.01
const WALL = [24, 32, 28]

/** A calm paper-cut portrait, so that a list of people looks like one. */
export const drawPortrait = paintOnce((portrait: Portrait) => {
  const colourAt = paint(portrait)
  // Shows 0.12 to 0.86 of the square instead of 0 to 1, which enlarges the face.
  const nearer = (at: number) => 0.12 + 0.74 * at
  return paintPng(SIZE, SIZE, (x, y) => colourAt(nearer(x), nearer(y)))
})

/** Up to four people in a video call, each in a tile of their own. */
export const drawMeeting = paintOnce((portraits: readonly Portrait[]) => {
  // Three people share one row; four make two rows of two.
  const rows = portraits.length > 3 ? 2 : 1
  const columns = Math.ceil(portraits.length / rows)
  const tiles = portraits.map(paint)
  // Width of a tile divided by its height: 480 / 540 = 0.89 for two people, 1.78 for one.
  const shape = (MEETING.width * rows) / (MEETING.height * columns)
  return paintPng(MEETING.width, MEETING.height, (x, y) => {
    const tile = tiles[Math.floor(y * rows) * columns + Math.floor(x * columns)]
    const [across, down] = [(x * columns) % 1, (y * rows) % 1]
    // `across` is scaled by the shape so that gaps are equally thick in both directions.
    const isGap = Math.min(across, 1 - across) * shape < GAP || Math.min(down, 1 - down) < GAP
    // The same scaling keeps faces from being stretched; a wide tile reaches outside the square
    // and shows backdrop there.
    return !tile || isGap ? WALL : tile(0.5 + (across - 0.5) * shape, 0.06 + 0.94 * down)
  })
})

/** The colour at each point of a square from 0 to 1, with the backdrop outside it. */
export function paint({ backdrop, skin, hair, clothes, cut }: Portrait) {
  // From front to back, in a square from 0 to 1.
  const front: readonly Shape[] = [
    { colour: hair, covers: (x, y) => oval(x, y, 0.5, 0.3, 0.175, 0.13) && y < 0.335 - (x - 0.36) * 0.18 },
    { colour: skin, covers: (x, y) => oval(x, y, 0.5, 0.42, 0.155, 0.2) },
    { colour: skin, covers: (x, y) => Math.abs(x - 0.5) < 0.062 && y > 0.5 && y < 0.76 },
    { colour: clothes, covers: (x, y) => oval(x, y, 0.5, 1.04, 0.37, 0.34) },
    { colour: hair, covers: HAIR_BEHIND[cut] },
  ]
  // Colours are parsed once here, not again for each pixel.
  const shapes = front.map(({ colour, covers }) => ({ colour: rgb(colour), covers }))
  const behind = rgb(backdrop)
  // The first shape that covers the point wins, so the order of `front` decides what hides what.
  return (x: number, y: number) => shapes.find(({ covers }) => covers(x, y))?.colour ?? behind
}

const HAIR_BEHIND: Record<Portrait['cut'], Shape['covers']> = {
  short: (x, y) => oval(x, y, 0.5, 0.36, 0.175, 0.19),
  bob: (x, y) => oval(x, y, 0.5, 0.42, 0.215, 0.25),
  long: (x, y) => oval(x, y, 0.5, 0.38, 0.205, 0.22) || (Math.abs(x - 0.5) < 0.205 && y > 0.38 && y < 0.78),
  bun: (x, y) => oval(x, y, 0.5, 0.37, 0.18, 0.2) || oval(x, y, 0.5, 0.145, 0.08, 0.075),
}

function oval(x: number, y: number, centreX: number, centreY: number, width: number, height: number) {
  // `width` and `height` are half-axes, measured from the centre.
  return ((x - centreX) / width) ** 2 + ((y - centreY) / height) ** 2 < 1
}

export function rgb(colour: string) {
  // Expects `#rrggbb`: `#26382e` gives 38, 56, 46.
  return [1, 3, 5].map((at) => Number.parseInt(colour.slice(at, at + 2), 16))
}
