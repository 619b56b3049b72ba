/*
 * Turns pointer and wheel events on one element into calls on the scene and into two callbacks.
 * While nothing is pressed, a move reports the node under the pointer. A press remembers its node,
 * or null for the background, and becomes a drag once it has moved far enough; its end then drops
 * the node or reports a choice. The down, move and end handlers share the one press variable.
 */
import type { PlacedNode } from './create-graph-layout'
import type { GraphScene } from './create-graph-scene'
import type { Point } from './starting-places'

/** In pixels: a press that moves less is a click. */
const DRAG_THRESHOLD = 4
const ZOOM_PER_WHEEL_PIXEL = 0.002
/** A pinch on a trackpad arrives as a wheel with Control held, in much smaller steps. */
const ZOOM_PER_PINCH_PIXEL = 0.012

type Listeners = { readonly onHover: (id: string | null) => void; readonly onChoose: (id: string | null) => void }

/** Hovering, choosing, dragging a node or the background, and zooming by wheel. Returns the function that stops it. */
export function followGraphPointer(element: HTMLElement, scene: GraphScene, { onHover, onChoose }: Listeners) {
  // The field "at" stays where the press began until the drag starts, so slow small steps still
  // add up to the threshold. From then on it follows the pointer, and each pan covers only the
  // last step.
  let press: { readonly node: PlacedNode | null; at: Point; isDrag: boolean } | null = null

  function pixelOf({ clientX, clientY }: MouseEvent): Point {
    const { left, top } = element.getBoundingClientRect()
    return { x: clientX - left, y: clientY - top }
  }

  function onDown(event: PointerEvent) {
    if (event.button !== 0 || !event.isPrimary) return
    const at = pixelOf(event)
    press = { node: scene.nodeAt(at), at, isDrag: false }
    element.setPointerCapture(event.pointerId)
  }

  function onMove(event: PointerEvent) {
    if (!event.isPrimary) return
    const at = pixelOf(event)
    if (!press) return onHover(scene.nodeAt(at)?.id ?? null)
    const moved = { x: at.x - press.at.x, y: at.y - press.at.y }
    press.isDrag ||= Math.hypot(moved.x, moved.y) >= DRAG_THRESHOLD
    if (!press.isDrag) return
    press.at = at
    if (press.node) scene.drag(press.node, at)
    else scene.panBy(moved)
  }

  function onEnd(event: PointerEvent) {
    if (!press || !event.isPrimary) return
    const { node, isDrag } = press
    press = null
    if (isDrag && node) scene.drop(node)
    // A cancelled press chooses nothing, though a dragged node is still dropped. A click on the
    // background chooses null.
    if (!isDrag && event.type === 'pointerup') onChoose(node?.id ?? null)
  }

  function onWheel(event: WheelEvent) {
    event.preventDefault()
    const perPixel = event.ctrlKey ? ZOOM_PER_PINCH_PIXEL : ZOOM_PER_WHEEL_PIXEL
    scene.zoomAt(pixelOf(event), Math.exp(-event.deltaY * perPixel))
  }

  const listening = new AbortController()
  const { signal } = listening
  element.addEventListener('pointerdown', onDown, { signal })
  element.addEventListener('pointermove', onMove, { signal })
  element.addEventListener('pointerup', onEnd, { signal })
  element.addEventListener('pointercancel', onEnd, { signal })
  element.addEventListener('pointerleave', () => onHover(null), { signal })
  // Not passive, because onWheel must be able to keep the page from scrolling or zooming.
  element.addEventListener('wheel', onWheel, { signal, passive: false })
  return () => listening.abort()
}
