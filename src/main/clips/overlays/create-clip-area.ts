import { clamp } from '../../../bridge/clamp'
import { type ClipAreaState, pickedArea, type Rect, type Size } from '../../../bridge/clips/clip-area'
import { type ClipRecorderState, isClipLive } from '../../../bridge/clips/clip-recording'
import { createListeners } from '../../../bridge/create-listeners'

const CLIP_AREA_MIN = 64

export type AreaScreen = { readonly id: number; readonly bounds: Rect; readonly workArea: Rect }
export type ClipArea = ReturnType<typeof createClipArea>

/** `rect` is measured from the screen's corner, and `crop` is the same in fractions of the screen. */
export type PickedPart = {
  readonly displayId: number
  readonly rect: Rect
  readonly screen: AreaScreen
  readonly crop: Rect
}

export type AreaWindow = {
  readonly showPicking: (screen: AreaScreen) => void
  /** Only frames the part, and lets every click through. */
  readonly showEdge: (screen: AreaScreen) => void
  readonly hide: () => void
}

/** Which part of which screen is picked for a clip. */
export function createClipArea({ window, currentScreen }: { window: AreaWindow; currentScreen: () => AreaScreen }) {
  const listeners = createListeners<ClipAreaState>()
  let state: ClipAreaState = { status: 'none' }
  let screen: AreaScreen | null = null

  function setState(next: ClipAreaState) {
    state = next
    listeners.notify(next)
  }

  function cancel() {
    screen = null
    if (state.status !== 'none') setState({ status: 'none' })
    window.hide()
  }

  return {
    cancel,
    state: () => state,
    onChanged: listeners.add,

    pick() {
      const next = currentScreen()
      const area = screen?.id === next.id ? pickedArea(state) : null
      screen = next
      setState({ status: 'picking', area, screen: { width: next.bounds.width, height: next.bounds.height } })
      window.showPicking(next)
    },

    set(rect: Rect | null) {
      if (state.status === 'picking') setState({ ...state, area: rect && fitArea(rect, state.screen) })
    },

    picked(): PickedPart | null {
      const rect = pickedArea(state)
      if (!rect || !screen) return null
      const { width, height } = screen.bounds
      const crop = { x: rect.x / width, y: rect.y / height, width: rect.width / width, height: rect.height / height }
      return { displayId: screen.id, rect, screen, crop }
    },

    /** The area outlasts only an idle recorder that hasn't used it yet. Otherwise its window would block the screen. */
    follow(clip: ClipRecorderState, recordsArea: boolean) {
      if (state.status === 'none' || !screen) return
      if (isClipLive(clip) && recordsArea) {
        if (state.status === 'picked') return
        setState({ ...state, status: 'picked' })
        window.showEdge(screen)
      } else if (clip.status !== 'idle' || state.status === 'picked') {
        cancel()
      }
    },
  }
}

/** Whole pixels inside the screen. Null for a part too small to record. */
function fitArea(rect: Rect, screen: Size): Rect | null {
  const x = clamp(Math.round(rect.x), 0, screen.width)
  const y = clamp(Math.round(rect.y), 0, screen.height)
  const width = Math.min(Math.round(rect.width), screen.width - x)
  const height = Math.min(Math.round(rect.height), screen.height - y)
  return width < CLIP_AREA_MIN || height < CLIP_AREA_MIN ? null : { x, y, width, height }
}
