import { clamp } from '../../../bridge/clamp'
import type { Corner, Rect } from '../../../bridge/clips/clip-area'
import { isClipLive } from '../../../bridge/clips/clip-recording'
import type { ClipRecorder } from '../recording/create-clip-recorder'
import type { AreaScreen, PickedPart } from './create-clip-area'

const BUBBLE_SIZE = 200
const BUBBLE_INSET = 32

export type BubbleSurface = {
  /** It does nothing while a bubble is shown. `moved` hears where the person drags it. */
  readonly show: (cameraId: string, bounds: Rect, moved: (bounds: Rect) => void) => void
  readonly hide: () => void
  /** Whether a request comes from the bubble's page. */
  readonly isSender: (senderId: number) => boolean
}

type Deps = {
  readonly recorder: Pick<ClipRecorder, 'onStateChanged' | 'current' | 'setBubbleCorner'>
  readonly bubble: BubbleSurface
  readonly currentScreen: () => AreaScreen
}

/**
 * Shows the bubble while a clip with one is live. A window's clip has the camera drawn in instead, in the corner that
 * matches the quarter of the screen where the person leaves the bubble.
 */
export function followBubble({ recorder, bubble, currentScreen }: Deps) {
  return recorder.onStateChanged((state) => {
    const clip = recorder.current()
    if (!isClipLive(state) || !clip?.bubbleCameraId) return bubble.hide()
    const frame = clip.area ? onDesktop(clip.area) : currentScreen().workArea
    bubble.show(clip.bubbleCameraId, bubbleBounds(frame), (moved) => recorder.setBubbleCorner(cornerOf(moved, frame)))
  })
}

function onDesktop({ rect, screen }: PickedPart): Rect {
  return { ...rect, x: screen.bounds.x + rect.x, y: screen.bounds.y + rect.y }
}

/** The bottom left corner, with less of an inset where the frame is small. */
function bubbleBounds({ x, y, width, height }: Rect): Rect {
  const inset = clamp(Math.floor((Math.min(width, height) - BUBBLE_SIZE) / 2), 0, BUBBLE_INSET)
  return { x: x + inset, y: y + height - inset - BUBBLE_SIZE, width: BUBBLE_SIZE, height: BUBBLE_SIZE }
}

function cornerOf(bubble: Rect, frame: Rect): Corner {
  const vertical = bubble.y + bubble.height / 2 < frame.y + frame.height / 2 ? 'top' : 'bottom'
  const horizontal = bubble.x + bubble.width / 2 < frame.x + frame.width / 2 ? 'left' : 'right'
  return `${vertical}-${horizontal}`
}
