// The graph in motion. It asks for frames only while something changes:
//
//   warming  the layout runs unseen, a few ticks a frame, so that the page never freezes
//   moving   one tick a frame, until the layout has cooled or its time is up; skipped under reduced motion
//   still    frames only for the camera and for repaints
//
// It paints two canvases. The lower one holds the whole graph and is faded by CSS while a node has the focus. The upper
// one holds only the lit nodes, so a hover costs the same in a graph of any size.
import { createGraphCamera, type Size } from './create-graph-camera'
import { createGraphLayout, type PlacedNode } from './create-graph-layout'
import { type GraphData, type GraphFilter, type GraphNodeKind, isShown } from './graph-data'
import { type GraphPaintState, LABEL_ZOOM, paintGraph, radiusAt } from './paint-graph'
import type { Point } from './starting-places'

const WARM_UP_TICKS = 120
const WARM_UP_MS_PER_FRAME = 10
const COOL_DOWN_MS = 5_000
const MOVE_MS = 600
const ZOOM_MS = 250
/** After a rearrange, the layout has found its shape by then. */
const SETTLE_MS = 1_500
/** In pixels: even the smallest dot can be hit. */
const LEAST_HIT_RADIUS = 8
const CHOSEN_ZOOM: Readonly<Record<GraphNodeKind, number>> = {
  workspace: 0,
  space: LABEL_ZOOM.group,
  group: 1.9,
  document: LABEL_ZOOM.document,
}

export type GraphScene = ReturnType<typeof createGraphScene>
export type GraphCamera = Pick<GraphScene, 'zoomBy' | 'fit' | 'rearrange'>

export type SceneHost = {
  readonly whole: CanvasRenderingContext2D
  readonly lit: CanvasRenderingContext2D
  readonly now: () => number
  /** Returns the function that cancels the request. */
  readonly requestFrame: (onFrame: () => void) => () => void
  readonly pixelRatio: () => number
  readonly reducedMotion: () => boolean
  readonly onZoom: (zoom: number) => void
  /** The first picture has been painted. */
  readonly onReady: () => void
}

export function createGraphScene(graph: GraphData, host: SceneHost) {
  const layout = createGraphLayout(graph)
  const camera = createGraphCamera()
  let shown = layout.nodes
  let filter: GraphFilter = { groups: true, documents: true }
  let state: GraphPaintState | null = null

  let warmUpTicks = WARM_UP_TICKS
  let movingUntil: number | null = null
  let fitAt: number | null = null
  let isReady = false
  /** The camera keeps the whole graph in view until the person points it elsewhere. */
  let isFitted = true
  let stale: 'all' | 'lit' | null = 'all'
  let cancelFrame: (() => void) | null = null

  const moveMs = (ms: number) => (host.reducedMotion() || !isReady ? 0 : ms)

  function repaint(what: 'all' | 'lit' = 'all') {
    if (stale !== 'all') stale = what
    cancelFrame ??= host.requestFrame(frame)
  }

  function frame() {
    cancelFrame = null
    const now = host.now()
    if (warmUpTicks > 0) warmUp(now)
    else if (movingUntil !== null) move(now, movingUntil)
    if (warmUpTicks > 0) return repaint()

    if (fitAt !== null && now >= fitAt) fitGraph()
    if (camera.advance(now)) repaint()
    paint()
    if (movingUntil !== null || fitAt !== null) cancelFrame ??= host.requestFrame(frame)
  }

  function warmUp(startedAt: number) {
    do {
      layout.tick()
      warmUpTicks -= 1
    } while (warmUpTicks > 0 && host.now() - startedAt < WARM_UP_MS_PER_FRAME)
    if (warmUpTicks > 0) return
    if (isFitted) camera.fitTo(shown, 0)
    else if (!isReady) centreOn(state?.selected ?? null)
    if (!host.reducedMotion()) movingUntil = host.now() + COOL_DOWN_MS
  }

  function move(now: number, until: number) {
    layout.tick()
    repaint()
    if (now < until && !layout.isCool()) return
    movingUntil = null
    if (isFitted && fitAt === null) camera.fitTo(shown, moveMs(MOVE_MS))
  }

  function restartLayout() {
    if (host.reducedMotion()) warmUpTicks = WARM_UP_TICKS
    else movingUntil = host.now() + COOL_DOWN_MS
    repaint()
  }

  function paint() {
    if (!state || !stale) return
    const { zoom } = camera.view()
    const lens = { size: camera.size(), zoom, toScreen: camera.toScreen, nodeOf: layout.nodeOf }
    if (stale === 'all') paintGraph(cleared(host.whole), shown, lens, { ...state, focus: null, focusKind: null })
    const litNodes = [...(state.focus ?? [])].flatMap((id) => layout.nodeOf(id) ?? [])
    paintGraph(
      cleared(host.lit),
      litNodes.filter((node) => isShown(node, filter)),
      lens,
      state,
    )
    stale = null
    host.onZoom(zoom)
    if (!isReady) host.onReady()
    isReady = true
  }

  function cleared(context: CanvasRenderingContext2D): CanvasRenderingContext2D {
    const { width, height } = camera.size()
    const ratio = host.pixelRatio()
    const pixels = { width: Math.round(width * ratio), height: Math.round(height * ratio) }
    const { canvas } = context
    if (canvas.width !== pixels.width || canvas.height !== pixels.height) Object.assign(canvas, pixels)
    context.setTransform(ratio, 0, 0, ratio, 0, 0)
    context.clearRect(0, 0, width, height)
    return context
  }

  function fitGraph() {
    isFitted = true
    fitAt = null
    camera.fitTo(shown, moveMs(MOVE_MS))
    repaint()
  }

  /** Every move of the camera that the person asks for. */
  function point(moveCamera: () => void) {
    isFitted = false
    fitAt = null
    moveCamera()
    repaint()
  }

  function centreOn(id: string | null) {
    const node = layout.nodeOf(id)
    if (!node) return
    const zoom = zoomToChoose(node.kind, camera.destination().zoom)
    point(() => camera.moveTo({ x: node.x, y: node.y, zoom }, moveMs(MOVE_MS)))
  }

  return {
    fit: fitGraph,
    centreOn,
    panBy: (pixels: Point) => point(() => camera.panBy(pixels)),
    zoomAt: (pixel: Point, factor: number) => point(() => camera.zoomAt(pixel, factor)),
    zoomBy(factor: number) {
      const view = camera.destination()
      point(() => camera.moveTo({ ...view, zoom: view.zoom * factor }, moveMs(ZOOM_MS)))
    },
    rearrange() {
      layout.shake()
      isFitted = true
      fitAt = host.reducedMotion() ? null : host.now() + SETTLE_MS
      restartLayout()
    },

    resize(size: Size) {
      camera.resize(size)
      if (isFitted) camera.fitTo(shown, 0)
      repaint()
    },
    setFilter(next: GraphFilter) {
      filter = next
      shown = layout.nodes.filter((node) => isShown(node, next))
      repaint()
    },
    setPaintState(next: GraphPaintState) {
      const onlyFocus = state?.look === next.look && state.selected === next.selected && state.matches === next.matches
      state = next
      repaint(onlyFocus ? 'lit' : 'all')
    },

    /** The nearest node under a pixel. */
    nodeAt(pixel: Point): PlacedNode | null {
      const { x, y } = camera.toGraph(pixel)
      const { zoom } = camera.view()
      let nearest: PlacedNode | null = null
      let leastDistance = Number.POSITIVE_INFINITY
      for (const node of isReady ? shown : []) {
        const distance = Math.sqrt((node.x - x) ** 2 + (node.y - y) ** 2) * zoom
        if (distance >= leastDistance || distance > Math.max(LEAST_HIT_RADIUS, radiusAt(node, zoom))) continue
        nearest = node
        leastDistance = distance
      }
      return nearest
    },
    drag(node: PlacedNode, pixel: Point) {
      point(() => layout.hold(node, camera.toGraph(pixel)))
      if (!host.reducedMotion()) restartLayout()
    },
    drop(node: PlacedNode) {
      layout.release(node)
      restartLayout()
    },

    stop: () => cancelFrame?.(),
  }
}

/** Close enough to read what the node holds, and never further out than before. */
const zoomToChoose = (kind: GraphNodeKind, zoom: number) => Math.max(zoom, CHOSEN_ZOOM[kind])
