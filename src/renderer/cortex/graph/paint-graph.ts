import { cutText } from '../../../bridge/cut-text'
import type { Size } from './create-graph-camera'
import type { PlacedNode } from './create-graph-layout'
import type { GraphNode, GraphNodeKind } from './graph-data'
import type { GraphLook } from './graph-look'
import type { Point } from './starting-places'

type ByKind = Readonly<Record<GraphNodeKind, number>>

/** In layout units. Everything else here is in pixels, and keeps its size at every zoom. */
const RADIUS: ByKind = { workspace: 20, space: 15, group: 8, document: 4.6 }
const LEAST_RADIUS: ByKind = { workspace: 9, space: 7, group: 2.5, document: 1.2 }
const FONT_SIZE: ByKind = { workspace: 14, space: 13, group: 11, document: 11 }
const LINK_WIDTH: ByKind = { workspace: 0, space: 2, group: 1.25, document: 0.75 }
const RING_GAP = 5
const LABEL_MAX_CHARS = 32
/** A node this far outside the box can still reach into it with its label. */
const OFFSCREEN_MARGIN = 120

/** The zoom from which every label of the kind shows. */
export const LABEL_ZOOM = { group: 0.7, document: 2 }

export type GraphPaintState = {
  readonly look: GraphLook
  /** The lit nodes, the one in focus first. Null when none has the focus. */
  readonly focus: ReadonlySet<string> | null
  readonly focusKind: GraphNodeKind | null
  readonly selected: string | null
  readonly matches: ReadonlySet<string>
}

type Lens = {
  readonly size: Size
  readonly zoom: number
  readonly toScreen: (point: Point) => Point
  readonly nodeOf: (id: string | null) => PlacedNode | undefined
}
type Disc = Point & { readonly node: PlacedNode; readonly radius: number }
type Box = { readonly left: number; readonly right: number; readonly top: number; readonly bottom: number }

/** Paints the nodes, each with the link from its parent, then their labels over all of them. */
export function paintGraph(
  context: CanvasRenderingContext2D,
  nodes: readonly PlacedNode[],
  lens: Lens,
  state: GraphPaintState,
) {
  const { size, zoom, toScreen, nodeOf } = lens
  const discs: Disc[] = []
  context.globalAlpha = linkOpacity(state)
  for (const node of nodes) {
    const disc = { ...toScreen(node), node, radius: radiusAt(node, zoom) }
    const parent = nodeOf(node.parent)
    if (parent) paintLink(context, toScreen(parent), disc, state)
    if (isNear(disc, size)) discs.push(disc)
  }
  context.globalAlpha = 1
  for (const disc of discs) paintNode(context, disc, state)
  const labelled = discs.filter(
    ({ node }) => state.matches.has(node.id) || labelShown(node, zoom, state.focus, state.focusKind),
  )
  paintLabels(context, labelled, state)
}

/** In pixels. Far out the nodes stay visible, and close up they grow more slowly than the space between them. */
export function radiusAt({ kind }: GraphNode, zoom: number): number {
  return Math.max(LEAST_RADIUS[kind], RADIUS[kind] * Math.min(zoom, Math.sqrt(zoom)))
}

export function labelShown(
  { id, kind }: GraphNode,
  zoom: number,
  lit: ReadonlySet<string> | null,
  focusKind: GraphNodeKind | null,
): boolean {
  if (kind === 'workspace' || kind === 'space' || zoom >= LABEL_ZOOM[kind]) return true
  if (!lit?.has(id)) return false
  return kind === 'group' || focusKind === 'group' || focusKind === 'document'
}

const linkOpacity = ({ focus }: GraphPaintState) => (focus ? 0.8 : 0.45)

const toneOf = ({ tone }: GraphNode, look: GraphLook) => (tone === null ? undefined : look.tones[tone]) ?? look.ink

const isNear = ({ x, y }: Point, { width, height }: Size) =>
  x > -OFFSCREEN_MARGIN && x < width + OFFSCREEN_MARGIN && y > -OFFSCREEN_MARGIN && y < height + OFFSCREEN_MARGIN

function ringColour({ id }: GraphNode, { look, selected, matches }: GraphPaintState): string | null {
  if (id === selected) return look.ink
  return matches.has(id) ? look.match : null
}

function paintLink(context: CanvasRenderingContext2D, source: Point, target: Disc, { look }: GraphPaintState) {
  context.beginPath()
  context.moveTo(source.x, source.y)
  context.lineTo(target.x, target.y)
  context.lineWidth = LINK_WIDTH[target.node.kind]
  context.strokeStyle = toneOf(target.node, look)
  context.stroke()
}

function paintNode(context: CanvasRenderingContext2D, { x, y, radius, node }: Disc, state: GraphPaintState) {
  function circle(circleRadius: number) {
    context.beginPath()
    context.arc(x, y, circleRadius, 0, 2 * Math.PI)
  }
  function ring(ringRadius: number, width: number, colour: string) {
    circle(ringRadius)
    context.lineWidth = width
    context.strokeStyle = colour
    context.stroke()
  }
  circle(radius)
  context.fillStyle = toneOf(node, state.look)
  context.fill()
  if (node.kind === 'workspace') ring(radius, 3, state.look.ground)
  const colour = ringColour(node, state)
  if (colour) ring(radius + RING_GAP, 2, colour)
}

/** The important labels go first. One that would run into another is left out until there is room for it. */
function paintLabels(context: CanvasRenderingContext2D, discs: readonly Disc[], state: GraphPaintState) {
  const { look } = state
  const [focusedId] = state.focus ?? []
  function rankOf({ node }: Disc): number {
    if (node.id === focusedId || node.id === state.selected || node.kind === 'workspace' || node.kind === 'space')
      return 0
    if (state.matches.has(node.id)) return 1
    return node.kind === 'group' ? 2 : 3
  }
  const ranked = discs.toSorted(
    (one, other) => rankOf(one) - rankOf(other) || other.node.documentCount - one.node.documentCount,
  )

  Object.assign(context, { textAlign: 'center', lineJoin: 'round', lineWidth: 3, globalAlpha: 0.95 })
  Object.assign(context, { strokeStyle: look.ground, fillStyle: look.ink })
  const taken: Box[] = []
  for (const disc of ranked) {
    const { node, x } = disc
    const fontSize = FONT_SIZE[node.kind]
    const baseline = disc.y + disc.radius + 1.15 * fontSize + (ringColour(node, state) ? RING_GAP : 0)
    const isCrowded = (box: Box) => rankOf(disc) > 0 && taken.some((other) => overlap(box, other))
    // Measuring is the dear part, and in a dense graph most labels fail at their very centre.
    const centre = { left: x, right: x, top: baseline - fontSize, bottom: baseline + fontSize / 4 }
    if (isCrowded(centre)) continue

    const text = node.name.length > LABEL_MAX_CHARS ? `${cutText(node.name, LABEL_MAX_CHARS - 1)}…` : node.name
    context.font = `${node.kind === 'workspace' || node.kind === 'space' ? 600 : 400} ${fontSize}px ${look.font}`
    const reach = context.measureText(text).width / 2 + 3
    const box = { ...centre, left: x - reach, right: x + reach }
    if (isCrowded(box)) continue
    taken.push(box)
    context.strokeText(text, x, baseline)
    context.fillText(text, x, baseline)
  }
  context.globalAlpha = 1
}

const overlap = (one: Box, other: Box) =>
  one.left <= other.right && other.left <= one.right && one.top < other.bottom && other.top < one.bottom
