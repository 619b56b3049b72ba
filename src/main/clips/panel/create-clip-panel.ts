import { clamp } from '../../../bridge/clamp'
import type { Size } from '../../../bridge/clips/clip-area'
import { type ClipRecorderState, isClipOutcome } from '../../../bridge/clips/clip-recording'
import type { ClipPanelViewState, ClipShortcut } from '../../../bridge/clips/clip-setup'
import { createListeners } from '../../../bridge/create-listeners'
import type { Log } from '../../backend/logger'
import type { ClipRecorder } from '../recording/create-clip-recorder'

/** Three modifiers, since a global shortcut takes its keys away from every other app. */
export const CLIP_SHORTCUT = 'CommandOrControl+Alt+Shift+R'

const CLIP_PANEL_SIZE = { minWidth: 220, maxWidth: 480, minHeight: 48, maxHeight: 800 }
const SHOWS_ITSELF: readonly ClipRecorderState['status'][] = [
  'starting',
  'recording',
  'paused',
  'saving',
  'saved',
  'failed',
]

export type ClipPanel = ReturnType<typeof createClipPanel>

/** Where the panel is drawn: its window, or the notch. */
export type PanelSurface = {
  readonly show: (options: { readonly focus: boolean }) => void
  readonly hide: () => void
  readonly isShown: () => boolean
  readonly resize: (size: Size) => void
}

type Deps = {
  readonly recorder: Pick<ClipRecorder, 'getState' | 'onStateChanged' | 'cancel'>
  readonly surface: PanelSurface
  /** Returns whether the system gave the app the shortcut. */
  readonly registerShortcut: (accelerator: string, onPress: () => void) => boolean
  readonly platform: string
  readonly log: Log
}

/** When the clip panel shows: for a setup that the person asked for, and from a clip's countdown to its outcome. */
export function createClipPanel({ recorder, surface, registerShortcut, platform, log }: Deps) {
  const listeners = createListeners<ClipPanelViewState>()
  let view: ClipPanelViewState = 'closed'

  function setView(next: ClipPanelViewState) {
    if (next === view) return
    view = next
    listeners.notify(next)
  }

  function follow(focus: boolean) {
    if (view === 'setup' || SHOWS_ITSELF.includes(recorder.getState().status)) surface.show({ focus })
    else if (surface.isShown()) surface.hide()
  }

  function open() {
    if (recorder.getState().status === 'idle') setView('setup')
    follow(true)
  }

  /** It dismisses an outcome, and never stops a recording. */
  async function close() {
    setView('closed')
    if (isClipOutcome(recorder.getState())) await recorder.cancel()
    follow(false)
  }

  recorder.onStateChanged(({ status }) => {
    if (status !== 'idle') setView('closed')
    follow(false)
  })

  const available = registerShortcut(CLIP_SHORTCUT, () =>
    view === 'setup' && surface.isShown() ? void close() : open(),
  )
  if (!available) log.warn('clips.shortcut_unavailable', { accelerator: CLIP_SHORTCUT })

  return {
    open,
    close,
    view: () => view,
    onViewChanged: listeners.add,
    fit({ width, height }: Size) {
      const { minWidth, maxWidth, minHeight, maxHeight } = CLIP_PANEL_SIZE
      surface.resize({ width: clamp(width, minWidth, maxWidth), height: clamp(height, minHeight, maxHeight) })
    },
    shortcut: (): ClipShortcut => ({ label: shortcutLabel(platform), available }),
  }
}

function shortcutLabel(platform: string): string {
  return platform === 'darwin' ? '⌥⇧⌘R' : 'Ctrl+Alt+Shift+R'
}
