// The three sensors of every drag: mouse and pen, touch, and keyboard. While a drag is on, Escape cancels it and
// does nothing else, and the click that ends it reaches nobody.
import {
  type Activators,
  type Announcements,
  type CollisionDetection,
  type KeyboardCoordinateGetter,
  PointerSensor,
  type PointerSensorOptions,
  type SensorContext,
  type SensorProps,
  TouchSensor,
  type UniqueIdentifier,
} from '@dnd-kit/core'
import { type KeyboardEvent as ReactKeyboardEvent, type PointerEvent as ReactPointerEvent, useMemo } from 'react'
import { flushSync } from 'react-dom'
import { useLatest } from '../use-latest'
import { useHoldOffDragClick } from './use-hold-off-drag-click'

export const DRAG_START_PX = 5
const TOUCH_ACTIVATION = { delay: 250, tolerance: 8 }
const KEYBOARD_CODES = { start: ['Space'], end: ['Space', 'Enter', 'NumpadEnter'], cancel: ['Escape', 'Tab'] }

/** The kit's own zone, a fifth of the box, would scroll while somebody aims at a visible target. */
export const AUTO_SCROLL = { threshold: { x: 0.08, y: 0.1 }, layoutShiftCompensation: false }

/** For a drag that speaks for itself, or that screen readers never begin. */
export const NO_ANNOUNCEMENTS: Announcements = {
  onDragStart: () => undefined,
  onDragOver: () => undefined,
  onDragEnd: () => undefined,
  onDragCancel: () => undefined,
}

export type Point = { readonly x: number; readonly y: number }
type PointerOptions = PointerSensorOptions & {
  readonly onPoint: (point: Point | null) => void
  readonly holdOffDragClick: () => void
}
type KeyOptions = { readonly step: KeyboardCoordinateGetter }

/**
 * `step` gets every other key of a keyboard drag, and answers where the moving copy goes, in window coordinates. It
 * scrolls by itself: see `revealTarget`. `pointer()` is the real pointer, which the kit's `delta` is not once something
 * has scrolled. It is null in a keyboard drag.
 */
export function useDragSensors(step: KeyboardCoordinateGetter, startDistancePx = DRAG_START_PX) {
  const latestStep = useLatest(step)
  const holdOffDragClick = useHoldOffDragClick()
  return useMemo(() => {
    let point: Point | null = null
    function onPoint(next: Point | null) {
      point = next
    }
    const pointing = { onPoint, holdOffDragClick }
    const keys: KeyOptions = { step: (...args) => latestStep.current(...args) }
    const sensors = [
      { sensor: MousePenSensor, options: { activationConstraint: { distance: startDistancePx }, ...pointing } },
      { sensor: FingerSensor, options: { activationConstraint: TOUCH_ACTIVATION, ...pointing } },
      { sensor: KeySensor, options: keys },
    ]
    return { sensors, pointer: () => point }
  }, [latestStep, holdOffDragClick, startDistancePx])
}

/** The drop zones that show under the pointer. Unlike the kit's `pointerWithin`, it skips what is scrolled out of sight. */
export const underPointer: CollisionDetection = ({ droppableContainers, pointerCoordinates: point }) => {
  const elements = new Set(point ? document.elementsFromPoint(point.x, point.y) : [])
  return droppableContainers
    .filter(({ node }) => node.current && elements.has(node.current))
    .map((droppableContainer) => ({ id: droppableContainer.id, data: { droppableContainer } }))
}

/** Scrolls a drop zone into view and gives its box. Undefined when it isn't rendered. */
export function revealTarget({ droppableContainers, droppableRects }: SensorContext, id: UniqueIdentifier) {
  // Unit tests run without layout.
  droppableContainers.getNodeFor(id)?.scrollIntoView?.({ block: 'nearest', inline: 'nearest' })
  return droppableRects.get(id)
}

let cancelLive: (() => void) | null = null

/** Cancels the drag that is going on anywhere on the page, as Escape does. Does nothing without one. */
export function cancelLiveDrag() {
  cancelLive?.()
}

function markLive(cancel: () => void, untilEnd: AbortSignal) {
  cancelLive = cancel
  untilEnd.addEventListener('abort', () => {
    if (cancelLive === cancel) cancelLive = null
  })
}

class MousePenSensor extends PointerSensor {
  static override activators = [
    {
      eventName: 'onPointerDown' as const,
      handler: ({ isPrimary, button, pointerType }: ReactPointerEvent) =>
        isPrimary && button === 0 && pointerType !== 'touch',
    },
  ]
  constructor(props: SensorProps<PointerOptions>) {
    super(followingPointer(props))
  }
}

class FingerSensor extends TouchSensor {
  constructor(props: SensorProps<PointerOptions>) {
    super(followingPointer(props))
  }
}

function followingPointer(props: SensorProps<PointerOptions>): SensorProps<PointerOptions> {
  const { onPoint, holdOffDragClick } = props.options
  const gesture = new AbortController()
  /** Once: the button may still be down after the drag was cancelled. */
  function finish(tell: () => void) {
    if (gesture.signal.aborted) return
    gesture.abort()
    tell()
    onPoint(null)
  }
  const cancel = () => finish(props.onCancel)
  return {
    ...props,
    onStart(point) {
      // The kit cancels on Escape, but doesn't mark the key as taken.
      window.addEventListener('keydown', takeEscape, { capture: true, signal: gesture.signal })
      // The release would go to the other window. The kit itself must cancel, as it does for a page that gets hidden, or
      // it would stop the next click.
      window.addEventListener('blur', () => dispatchEvent(new Event('visibilitychange')), { signal: gesture.signal })
      holdOffDragClick()
      markLive(cancel, gesture.signal)
      onPoint(point)
      props.onStart(point)
    },
    onMove(point) {
      if (gesture.signal.aborted) return
      onPoint(point)
      flushSync(() => props.onMove(point)) // A release right after this move must find its target.
    },
    onEnd: () => finish(props.onEnd),
    onCancel: cancel,
  }
}

function takeEscape(event: KeyboardEvent) {
  if (event.key === 'Escape') event.preventDefault()
}

/** Ours, because the kit's listens too late: overlays keep their keys from it, and get its Escape first. */
class KeySensor {
  static activators: Activators<KeyOptions> = [
    {
      eventName: 'onKeyDown',
      handler(event: ReactKeyboardEvent, _options, { active }) {
        const handle = active.activatorNode.current ?? active.node.current
        if (!KEYBOARD_CODES.start.includes(event.code) || event.repeat || event.target !== handle) return false
        event.preventDefault()
        return true
      },
    },
  ]
  autoScrollEnabled = false
  constructor(props: SensorProps<KeyOptions>) {
    followKeys(props)
  }
}

function followKeys({ active, activeNode, context, options, ...drag }: SensorProps<KeyOptions>) {
  const listening = new AbortController()
  let origin: Point | null = null

  function finish(tell: () => void) {
    listening.abort()
    tell()
  }
  function step(event: KeyboardEvent) {
    const { collisionRect } = context.current
    if (!collisionRect) return
    const currentCoordinates = { x: collisionRect.left, y: collisionRect.top }
    const start = origin ?? currentCoordinates
    origin = start
    const next = options.step(event, { active, context: context.current, currentCoordinates })
    if (next) flushSync(() => drag.onMove({ x: next.x - start.x, y: next.y - start.y }))
  }
  function onKeyDown(event: KeyboardEvent) {
    if (!activeNode.node.current?.isConnected) return finish(drag.onCancel)
    event.stopPropagation()
    const isEnd = KEYBOARD_CODES.end.includes(event.code)
    if (!isEnd && !KEYBOARD_CODES.cancel.includes(event.code)) return step(event)
    event.preventDefault()
    if (!event.repeat) finish(isEnd ? drag.onEnd : drag.onCancel)
  }

  const { signal } = listening
  window.addEventListener('keydown', onKeyDown, { capture: true, signal })
  window.addEventListener('pointerdown', () => finish(drag.onCancel), { capture: true, signal })
  window.addEventListener('resize', () => finish(drag.onCancel), { signal })
  markLive(() => finish(drag.onCancel), signal)
  drag.onStart({ x: 0, y: 0 })
}
