import { release } from 'node:os'
import type { BaseWindow, BrowserWindow } from 'electron'
import { createListeners } from '../../../bridge/create-listeners'
import { within } from '../../../bridge/time/start-timer'
import { errorMessage } from '../../backend/error-message'
import { logger } from '../../backend/logger'
import type { SettingsStore } from '../settings/create-settings-store'
import { systemTheme } from './app-theme'
import { createAppWindow } from './create-app-window'
import { followThemeForFrame, mainWindowFrame } from './main-window-frame'
import { followMainWindowZoom, mainZoomWindow, type ZoomStep } from './window-zoom'

const log = logger.create('windows')
const SYSTEM = { platform: process.platform, osRelease: release() }

type MainWindow = {
  readonly window: BrowserWindow
  readonly painted: Promise<void>
  readonly zoom: (step: ZoomStep) => void
}
type Deps = {
  readonly settings: SettingsStore
  /** Resolves once the page has sent what it still holds. */
  readonly savePage: () => Promise<unknown>
  readonly isQuitting: () => boolean
  readonly onClosed: () => void
}

/** As long as a quit takes at most. */
const SAVE_LIMIT_MS = 10_000

/** At most one main window at a time. After it is closed, `open` creates a new one. */
export function createMainWindow({ settings, savePage, isQuitting, onClosed }: Deps) {
  const wentAwayListeners = createListeners()
  let current: MainWindow | null = null

  function wentAway() {
    wentAwayListeners.notify()
  }

  function createWindow(): MainWindow {
    const window = createAppWindow(
      {
        title: 'Vemra',
        width: 1280,
        height: 800,
        minWidth: 960,
        minHeight: 600,
        show: false,
        ...mainWindowFrame(SYSTEM, systemTheme.isDark()),
      },
      '',
      false,
    )
    const zoomMemory = { get: () => settings.get().zoomLevel, set: settings.setZoomLevel }
    const { step: zoom } = followMainWindowZoom(mainZoomWindow(window.webContents), zoomMemory, log)
    const stopFollowingTheme = followThemeForFrame(window, systemTheme, SYSTEM)
    window.on('closed', () => {
      stopFollowingTheme()
      current = null
      onClosed()
      wentAway()
    })
    hideUntilSaved(window)
    window.on('minimize', wentAway).on('hide', wentAway)
    current = { window, painted: firstPaint(window), zoom }
    return current
  }

  /** A closed window is gone at once for the person. Its page lives until it has saved, unless it is shown again. */
  function hideUntilSaved(window: BrowserWindow) {
    window.on('close', (event) => {
      if (isQuitting()) return
      event.preventDefault()
      window.hide()
      void within(savePage(), SAVE_LIMIT_MS).then(() => {
        if (!window.isDestroyed() && !window.isVisible()) window.destroy()
      })
    })
  }

  /** Resolves once the window is shown and in front. */
  async function open() {
    const { window, painted } = current ?? createWindow()
    await painted
    if (window.isMinimized()) window.restore()
    window.show() // It also gives it the focus.
  }

  return {
    open,
    /** For callers that don't await it: activation, a second instance, the return from the browser. */
    bringToFront: () => void open().catch((error) => log.warn('window.main_not_shown', { error: errorMessage(error) })),
    isShowing: () => Boolean(current?.window.isVisible() && !current.window.isMinimized()),
    /** The parent for a dialog: the window while the person is in it, else null. */
    focused: () => (current?.window.isFocused() ? current.window : null),
    /** Called when the window is minimised, hidden or closed. */
    onWentAway: wentAwayListeners.add,
    /** A zoom item that was chosen in a small window does nothing. */
    zoomFromMenu(step: ZoomStep, chosenIn: BaseWindow | undefined) {
      if (current && current.window === chosenIn) current.zoom(step)
    },
  }
}

function firstPaint(window: BrowserWindow): Promise<void> {
  return new Promise((resolve, reject) => {
    window.once('ready-to-show', resolve)
    // Show it even then: the person can close an empty window, but not a hidden one.
    window.webContents.once('did-fail-load', () => resolve())
    window.webContents.once('render-process-gone', () => resolve())
    window.once('closed', () => reject(new Error('The main window closed before it was shown')))
  })
}
