/*
 * Draws the graph on two stacked canvases and keeps a scene in step with the props. One effect
 * creates the scene and its pointer handling once the box has an area; later effects hand it the
 * size, the filter, the paint state and the choice, and do nothing while the scene is still null.
 * Hovering, choosing and zooming travel back through the callbacks. The lower canvas fades while a
 * node is in focus, and the upper one takes the pointer.
 */
import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useMemo, useRef, useState } from 'react'
import { cx } from '../../shared/cx'
import { Spinner } from '../../shared/states/spinner'
import { CORTEX_COPY } from '../cortex-copy'
import type { Size } from './create-graph-camera'
import { createGraphScene, type GraphCamera, type GraphScene } from './create-graph-scene'
import { followGraphPointer } from './follow-graph-pointer'
import { focusOf, type GraphData, type GraphFilter, type GraphIndex } from './graph-data'
import type { GraphLook } from './graph-look'

const FADED = 'opacity-20'

type GraphCanvasProps = {
  graph: GraphData
  index: GraphIndex
  look: GraphLook
  selected: string | null
  /** Grows with every choice, so that choosing the same node again moves the camera again. */
  choice: number
  filter: GraphFilter
  matches: ReadonlySet<string>
  hovered: string | null
  hintId: string
  cameraRef: Ref<GraphCamera | null>
  onHover: (id: string | null) => void
  onChoose: (id: string | null) => void
  onZoom: (zoom: number) => void
}

/** Binds the scene to two canvases. A new graph starts a new scene; everything else only repaints. */
export function GraphCanvas(props: GraphCanvasProps) {
  const { graph, index, look, selected, choice, filter, matches, hovered, hintId, cameraRef } = props
  const { boxRef, size } = useBoxSize()
  const wholeRef = useRef<HTMLCanvasElement>(null)
  const litRef = useRef<HTMLCanvasElement>(null)
  const [scene, setScene] = useState<GraphScene | null>(null)
  const [isReady, setIsReady] = useState(false)
  // A plain yes or no, so that the effect below doesn't depend on the size itself: growing from
  // 800 to 900 pixels keeps the scene, and only gaining or losing the area restarts it.
  const isDrawable = size.width > 0 && size.height > 0

  // Effect events call the latest callbacks without being dependencies, so new functions from the
  // parent don't restart the scene.
  const onHover = useEffectEvent(props.onHover)
  const onChoose = useEffectEvent(props.onChoose)
  const onZoom = useEffectEvent(props.onZoom)
  useEffect(() => {
    if (!isDrawable) return
    const [whole, lit] = [wholeRef, litRef].map(({ current }) => current?.getContext('2d'))
    if (!whole || !lit) return
    const stillness = matchMedia('(prefers-reduced-motion: reduce)')
    const next = createGraphScene(graph, {
      whole,
      lit,
      requestFrame,
      now: () => performance.now(),
      pixelRatio: () => devicePixelRatio,
      // Asked anew at each call, so a change of the system setting counts without a new scene.
      reducedMotion: () => stillness.matches,
      onZoom,
      onReady: () => setIsReady(true),
    })
    const stopPointer = followGraphPointer(lit.canvas, next, { onHover, onChoose })
    setScene(next)
    return () => {
      // The pointer is let go first, so that no event reaches a stopped scene.
      stopPointer()
      next.stop()
    }
  }, [graph, isDrawable])

  // Hovering wins over the selection. A hovered id that the index doesn't hold, as after a change
  // of graph, falls back to the selected one.
  const focusId = index.has(hovered ?? '') ? hovered : selected
  // Kept between renders, because focusOf builds a new set each time and a new set would run the
  // paint effect again.
  const focus = useMemo(() => focusOf(index, focusId), [index, focusId])
  const focusKind = index.get(focusId ?? '')?.kind ?? null
  useImperativeHandle<GraphCamera | null, GraphCamera | null>(cameraRef, () => scene, [scene])
  // Effects run in the order they are written, so a new scene has its size, filter and look before
  // it is asked to centre.
  useEffect(() => scene?.resize(size), [scene, size])
  useEffect(() => scene?.setFilter(filter), [scene, filter])
  useEffect(
    () => scene?.setPaintState({ look, focus, focusKind, selected, matches }),
    [scene, look, focus, focusKind, selected, matches],
  )
  // biome-ignore lint/correctness/useExhaustiveDependencies: each new choice centres again, also of the same node.
  useEffect(() => scene?.centreOn(selected), [scene, selected, choice])

  return (
    <>
      <div
        ref={boxRef}
        role="img"
        aria-label={CORTEX_COPY.graphLabel}
        aria-describedby={hintId}
        aria-busy={!isReady}
        className="absolute inset-0"
      >
        <canvas ref={wholeRef} className={cx('absolute size-full transition-opacity duration-120', focus && FADED)} />
        <canvas ref={litRef} className={cx('absolute size-full touch-none', hovered && 'cursor-pointer')} />
      </div>
      {isDrawable && !isReady && (
        <p role="status" className="bone absolute inset-0 flex items-center justify-center gap-2 text-secondary">
          <Spinner />
          {CORTEX_COPY.graphLoading}
        </p>
      )}
    </>
  )
}

/**
 * Hands back the way to cancel, so the caller needs no request id.
 */
function requestFrame(onFrame: () => void) {
  const request = requestAnimationFrame(onFrame)
  return () => cancelAnimationFrame(request)
}

/** In whole pixels. 0 by 0 until it is measured, and for good where sizes can't be watched. */
function useBoxSize() {
  const boxRef = useRef<HTMLDivElement>(null)
  const [size, setSize] = useState<Size>({ width: 0, height: 0 })
  useEffect(() => {
    if (!boxRef.current || typeof ResizeObserver === 'undefined') return
    const observer = new ResizeObserver(([entry]) => {
      if (entry) setSize({ width: Math.floor(entry.contentRect.width), height: Math.floor(entry.contentRect.height) })
    })
    // Observing reports the present size once by itself, so the first measure needs no resize.
    observer.observe(boxRef.current)
    return () => observer.disconnect()
  }, [])
  return { boxRef, size }
}
