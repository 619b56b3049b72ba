import type { Rect } from '../../../bridge/clips/clip-area'
import { CLIP_BUBBLE_COPY } from '../../../bridge/clips/clip-panel-copy'
import type { NativeClipSurface } from '../../backend/clip-notch-protocol'
import type { Log } from '../../backend/logger'
import { surfaceChoice } from '../../backend/surface-choice'
import type { BubbleSurface } from './follow-bubble'

type Deps = {
  /** Null without a native notch helper. */
  readonly native: BubbleSurface | null
  readonly nativeFailed: () => boolean
  readonly onNativeFailed: (listener: () => void) => void
  readonly window: BubbleSurface
  readonly log: Log
}

type Shown = { readonly cameraId: string; bounds: Rect; readonly moved: (bounds: Rect) => void }

/** The helper's bubble while the helper works. When it fails, a shown bubble moves to a window at the same place. */
export function bubbleSurface({ native, nativeFailed, onNativeFailed, window, log }: Deps): BubbleSurface {
  let shown: Shown | null = null

  function showOn(surface: BubbleSurface, bubble: Shown) {
    surface.show(bubble.cameraId, bubble.bounds, (bounds) => {
      bubble.bounds = bounds
      bubble.moved(bounds)
    })
  }

  const choice = surfaceChoice({
    wanted: () => (native && !nativeFailed() ? native : window),
    onSwitch(left, next) {
      log.info('clips.bubble_switched', { to: 'window', shown: shown !== null })
      left.hide()
      if (shown) showOn(next, shown)
    },
  })
  onNativeFailed(() => choice.lookAgain('failed'))

  return {
    show(cameraId, bounds, moved) {
      if (shown) return
      log.info('clips.bubble_shown', { surface: choice.current() === native ? 'native' : 'window' })
      shown = { cameraId, bounds, moved }
      showOn(choice.current(), shown)
    },
    hide() {
      shown = null
      choice.current().hide()
    },
    isSender: window.isSender,
  }
}

/** The bubble as the native notch helper draws it. The helper knows cameras by name, not by a page's ids. */
export function createNativeBubble(
  helper: Pick<NativeClipSurface, 'showBubble' | 'onBubbleMoved'>,
  cameraName: (cameraId: string) => string | null,
): BubbleSurface {
  let onMoved: ((bounds: Rect) => void) | null = null
  helper.onBubbleMoved((bounds) => onMoved?.(bounds))
  return {
    show(cameraId, bounds, moved) {
      if (onMoved) return
      onMoved = moved
      helper.showBubble({ camera: cameraName(cameraId), bounds, unavailable: CLIP_BUBBLE_COPY.unavailable })
    },
    hide() {
      if (!onMoved) return
      onMoved = null
      helper.showBubble(null)
    },
    isSender: () => false,
  }
}
