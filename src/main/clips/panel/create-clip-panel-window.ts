import type { BrowserWindow } from 'electron'
import type { Rect, Size } from '../../../bridge/clips/clip-area'
import { cardWindowOptions, pinAboveOthers } from '../../backend/card-window'
import { errorMessage } from '../../backend/error-message'
import type { Log } from '../../backend/logger'
import { type NotchPlace, notchBounds } from '../../backend/notch-place'
import type { createAppWindow } from '../../shell/windows/create-app-window'
import type { PanelSurface } from './create-clip-panel'

const CLIP_PANEL_HASH = 'clip-panel'
const CLIP_PANEL_FIRST_SIZE = { width: 420, height: 380 }
const TOP_MARGIN = 8

type PanelScreen = { readonly id: number; readonly workArea: Rect }
type Deps = {
  readonly createWindow: typeof createAppWindow
  /** The screen that the person is on. */
  readonly screen: () => PanelScreen
  readonly screenAt: (bounds: Rect) => PanelScreen
  /** Where calls use a notch or capsule, if they do. */
  readonly callNotch: () => NotchPlace | null
  readonly platform: string
  /** Somebody closed the window. */
  readonly onClosed: () => void
  readonly log: Log
}

/** The clip panel as a window at the top of the screen. It is kept, hidden, between clips. */
export function createClipPanelWindow({ createWindow, screen, screenAt, callNotch, platform, onClosed, log }: Deps) {
  let window: BrowserWindow | null = null
  let isReady = false
  let size: Size = CLIP_PANEL_FIRST_SIZE
  let pendingShow: { readonly focus: boolean } | null = null

  /** A visible panel stays on its screen, so that it doesn't follow the pointer during a clip. */
  function bounds(focus = false) {
    const shownOn = window?.isVisible() && !focus ? screenAt(window.getBounds()) : screen()
    return panelBounds(shownOn, callNotch(), size)
  }

  function open() {
    const options = { ...cardWindowOptions(platform), ...bounds(), hiddenInMissionControl: true, movable: false }
    const opened = createWindow(options, CLIP_PANEL_HASH)
    isReady = false
    pinAboveOthers(opened)
    opened.setAlwaysOnTop(true, 'status') // Above the window in which an area is picked.
    try {
      opened.setContentProtection(true)
    } catch (error) {
      log.warn('clips.panel_protection_unavailable', { error: errorMessage(error) })
    }
    opened.once('ready-to-show', () => {
      if (window !== opened) return
      isReady = true
      if (pendingShow) reveal(opened, pendingShow.focus)
      pendingShow = null
    })
    opened.on('closed', () => {
      if (window !== opened) return
      window = null
      onClosed()
    })
    return opened
  }

  function reveal(shown: BrowserWindow, focus: boolean) {
    shown.setBounds(bounds(focus))
    if (!focus) return shown.showInactive()
    shown.show()
    shown.focus()
  }

  const surface: PanelSurface = {
    show({ focus }) {
      window ??= open()
      if (isReady) reveal(window, focus)
      else pendingShow = { focus: focus || pendingShow?.focus === true }
    },
    hide() {
      pendingShow = null
      if (window?.isVisible()) window.hide()
    },
    isShown: () => window !== null && (window.isVisible() || pendingShow !== null),
    resize(next) {
      size = next
      window?.setBounds(bounds())
    },
  }
  return {
    ...surface,
    /** Windows has no window levels: there the last window clicked lies on top. */
    raise() {
      if (window?.isVisible()) window.moveTop()
    },
  }
}

/** The top middle, or to the left of the calls' notch. Also without a call, or the panel would jump when one begins. */
export function panelBounds({ id, workArea }: PanelScreen, notch: NotchPlace | null, { width, height }: Size): Rect {
  const right = notch?.screen.id === id ? notchBounds(notch).x : workArea.x + workArea.width
  return {
    x: Math.max(workArea.x, Math.round((workArea.x + right - width) / 2)),
    y: workArea.y + TOP_MARGIN,
    width,
    height: Math.min(height, workArea.height - TOP_MARGIN),
  }
}
