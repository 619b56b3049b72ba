import { type PointerEvent, useRef, useState } from 'react'
import { clamp } from '../../../../bridge/clamp'
import { cx } from '../../../../renderer/shared/cx'
import { type SlideRect, slideRectStyle } from '../../slide-rect'
import { SLIDE_OVERLAY_GLOW } from '../overlay-glow'
import { type ImageRegion, resolveDrawnRegion } from './drawn-region'
import { HIGHLIGHT_COPY } from './highlight-copy'
import type { HighlightTarget } from './highlight-target'

const MARQUEE_DRAG_THRESHOLD_PX = 6

interface HighlightMarqueeLayerProps {
  readonly targets: readonly HighlightTarget[]
  readonly imageRegions?: readonly ImageRegion[]
  readonly slideIndex: number
  readonly onCapture: (target: HighlightTarget) => void
  readonly onChoices: (targets: readonly HighlightTarget[]) => void
  readonly onImageRefusal: (message: string) => void
}

/** Pixels of the window, which a zoomed slide doesn't change. */
interface DragGesture {
  readonly pointerId: number
  readonly clientX: number
  readonly clientY: number
  isDragging: boolean
}

/** Lets somebody draw around a value that the review missed. A press without a drag goes to what lies below. */
export function HighlightMarqueeLayer(props: HighlightMarqueeLayerProps) {
  const { targets, imageRegions, slideIndex, onCapture, onChoices, onImageRefusal } = props
  const gestureRef = useRef<DragGesture | null>(null)
  const [painted, setPainted] = useState<SlideRect | null>(null)

  function onPointerDown({ button, pointerId, clientX, clientY, currentTarget }: PointerEvent) {
    if (button !== 0) return
    gestureRef.current = { pointerId, clientX, clientY, isDragging: false }
    setPainted(null)
    ignoringRefusal(() => currentTarget.setPointerCapture(pointerId))
  }
  /** The gesture of this pointer, which becomes a drag once it has gone far enough, and stays one. */
  function followedGesture({ pointerId, clientX, clientY }: PointerEvent): DragGesture | null {
    const gesture = gestureRef.current
    if (gesture?.pointerId !== pointerId) return null
    const distance = Math.hypot(clientX - gesture.clientX, clientY - gesture.clientY)
    gesture.isDragging ||= distance >= MARQUEE_DRAG_THRESHOLD_PX
    return gesture
  }
  function onPointerMove(event: PointerEvent) {
    const gesture = followedGesture(event)
    if (gesture?.isDragging) setPainted(drawnRect(gesture, event))
  }
  function onPointerUp(event: PointerEvent<HTMLElement>) {
    const gesture = followedGesture(event)
    if (!gesture) return
    const layer = event.currentTarget
    forget()
    if (!layer.isConnected) return
    if (gesture.isDragging) finish(drawnRect(gesture, event))
    else forwardClickThroughMarquee(gesture.clientX, gesture.clientY, layer)
    ignoringRefusal(() => layer.releasePointerCapture(event.pointerId))
  }
  function forget() {
    gestureRef.current = null
    setPainted(null)
  }
  function finish(rect: SlideRect | null) {
    if (!rect) return
    const outcome = resolveDrawnRegion({ rect, slideIndex, targets, imageRegions })
    if (outcome.kind === 'capture') onCapture(outcome.target)
    if (outcome.kind === 'choices') onChoices(outcome.targets)
    if (outcome.kind === 'image_refusal') onImageRefusal(outcome.message)
  }

  return (
    <section
      aria-label={HIGHLIGHT_COPY.marqueeRegionLabel}
      className="absolute inset-0 z-10 cursor-crosshair touch-none"
      {...{ onPointerDown, onPointerMove, onPointerUp }}
      onPointerCancel={({ pointerId }) => gestureRef.current?.pointerId === pointerId && forget()}
    >
      {painted && (
        <span
          aria-hidden
          style={slideRectStyle(painted)}
          className={cx(
            'pointer-events-none absolute',
            SLIDE_OVERLAY_GLOW.restBorder,
            SLIDE_OVERLAY_GLOW.restFill,
            SLIDE_OVERLAY_GLOW.halo,
          )}
        />
      )}
    </section>
  )
}

/** Clicks the first enabled button below the layer. Disabled ones let the click through. */
function forwardClickThroughMarquee(clientX: number, clientY: number, marqueeEl: HTMLElement) {
  const { pointerEvents } = marqueeEl.style
  marqueeEl.style.pointerEvents = 'none'
  try {
    const elements = document.elementsFromPoint?.(clientX, clientY) ?? [document.elementFromPoint?.(clientX, clientY)]
    const buttons = elements.map((element) => element?.closest<HTMLElement>('button'))
    buttons.find((button) => button && !button.matches(':disabled, [aria-disabled="true"]'))?.click()
  } finally {
    marqueeEl.style.pointerEvents = pointerEvents
  }
}

/** The part of the slide between the press and this event, or null for less than a pixel. */
function drawnRect(from: DragGesture, { clientX, clientY, currentTarget }: PointerEvent): SlideRect | null {
  const width = Math.abs(clientX - from.clientX)
  const height = Math.abs(clientY - from.clientY)
  const layer = currentTarget.getBoundingClientRect()
  if ((width < 1 && height < 1) || layer.width <= 0 || layer.height <= 0) return null
  // A captured pointer can leave the slide.
  const across = (x: number) => clamp((x - layer.left) / layer.width, 0, 1)
  const down = (y: number) => clamp((y - layer.top) / layer.height, 0, 1)
  const [left, right] = [across(Math.min(clientX, from.clientX)), across(Math.max(clientX, from.clientX))]
  const [top, bottom] = [down(Math.min(clientY, from.clientY)), down(Math.max(clientY, from.clientY))]
  return { x: left, y: top, width: right - left, height: bottom - top }
}

/** The browser may refuse to capture a pointer that is gone already. The gesture goes on without. */
function ignoringRefusal(act: () => void) {
  try {
    act()
  } catch (error) {
    if (!(error instanceof DOMException)) throw error
  }
}
