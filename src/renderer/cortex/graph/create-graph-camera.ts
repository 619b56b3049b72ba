import { clamp } from '../../../bridge/clamp'
import type { Point } from './starting-places'

export const ZOOM_RANGE = { min: 0.05, max: 6 }
/** A graph of a few nodes isn't blown up to fill the box. */
const MAX_FIT_ZOOM = 1.6
/** In pixels, around a fitted graph: room for its labels, and for the controls below it. */
const FIT_PADDING = { x: 32, y: 56 }

export type Size = { readonly width: number; readonly height: number }
/** The point of the graph at the centre of the box, and the pixels per layout unit. */
export type View = Point & { readonly zoom: number }

type Move = { readonly from: View; readonly to: View; readonly ms: number; startedAt: number | null }

/** Which part of the graph is seen. A move takes time, and goes on with each call of `advance`. */
export function createGraphCamera() {
  let view: View = { x: 0, y: 0, zoom: 1 }
  let size: Size = { width: 0, height: 0 }
  let move: Move | null = null

  function moveTo(target: View, ms = 0) {
    const to = { x: target.x, y: target.y, zoom: withinRange(target.zoom) }
    move = ms > 0 ? { from: view, to, ms, startedAt: null } : null
    if (!move) view = to
  }

  const toGraph = ({ x, y }: Point): Point => ({
    x: view.x + (x - size.width / 2) / view.zoom,
    y: view.y + (y - size.height / 2) / view.zoom,
  })

  return {
    view: () => view,
    /** Where the camera is heading, so that quick presses add up. */
    destination: () => move?.to ?? view,
    size: () => size,
    resize(next: Size) {
      size = next
    },
    moveTo,
    toGraph,
    toScreen: ({ x, y }: Point): Point => ({
      x: size.width / 2 + (x - view.x) * view.zoom,
      y: size.height / 2 + (y - view.y) * view.zoom,
    }),

    /** Whether the view has changed. */
    advance(now: number): boolean {
      if (!move) return false
      move.startedAt ??= now
      const { from, to, ms, startedAt } = move
      const eased = 1 - (1 - Math.min(1, (now - startedAt) / ms)) ** 3
      const between = (start: number, end: number) => start + (end - start) * eased
      view =
        eased === 1 ? to : { x: between(from.x, to.x), y: between(from.y, to.y), zoom: between(from.zoom, to.zoom) }
      if (eased === 1) move = null
      return true
    },

    /** By pixels. */
    panBy({ x, y }: Point) {
      moveTo({ x: view.x - x / view.zoom, y: view.y - y / view.zoom, zoom: view.zoom })
    },
    /** What is under the given pixel stays there. */
    zoomAt(pixel: Point, factor: number) {
      const anchor = toGraph(pixel)
      const zoom = withinRange(view.zoom * factor)
      const kept = view.zoom / zoom
      moveTo({ x: anchor.x + (view.x - anchor.x) * kept, y: anchor.y + (view.y - anchor.y) * kept, zoom })
    },
    fitTo(points: readonly Point[], ms: number) {
      const across = extent(points.map(({ x }) => x))
      const down = extent(points.map(({ y }) => y))
      const zoom = Math.min(
        (size.width - 2 * FIT_PADDING.x) / across.length,
        (size.height - 2 * FIT_PADDING.y) / down.length,
        MAX_FIT_ZOOM,
      )
      moveTo({ x: across.middle, y: down.middle, zoom }, ms)
    },
  }
}

const withinRange = (zoom: number) => clamp(zoom, ZOOM_RANGE.min, ZOOM_RANGE.max)

function extent(values: readonly number[]) {
  const least = values.reduce((one, other) => Math.min(one, other), Number.POSITIVE_INFINITY)
  const most = values.reduce((one, other) => Math.max(one, other), Number.NEGATIVE_INFINITY)
  return { middle: (least + most) / 2, length: Math.max(1, most - least) }
}
