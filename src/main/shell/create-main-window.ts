/*
 * Keeps one main window: builds it on request, shows it once its page is ready to draw, and
 * forgets it when it closes. Opening takes the window held in `current` or makes a new one, then
 * restores, shows and focuses it, in that order. Zoom and theme are followed from the moment the
 * window is built, and the theme follower is stopped when it closes.
 */
import { release } from 'node:os'
import type { BrowserWindow } from 'electron'
import { errorMessage } from '../backend/error-message'
import { logger } from '../backend/logger'
import { systemTheme } from './app-theme'
import { createAppWindow } from './create-app-window'
import type { SettingsStore } from './create-settings-store'
import { followThemeForFrame, mainWindowFrame } from './main-window-frame'
import { followMainWindowZoom, mainZoomWindow } from './window-zoom'

const log = logger.create('windows')
const SYSTEM = { platform: process.platform, osRelease: release() }

type Deps = { readonly settings: SettingsStore; readonly onClosed: () => void }

/** At most one main window at a time: closed, it is made again at the next ask. */
export function createMainWindow({ settings, onClosed }: Deps) {
  let current: BrowserWindow | null = null

  function createWindow(): BrowserWindow {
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
    followMainWindowZoom(mainZoomWindow(window.webContents), zoomMemory, log)
    const stopFollowingTheme = followThemeForFrame(window, systemTheme, SYSTEM)
    window.once('ready-to-show', () => window.show())
    window.on('closed', () => {
      stopFollowingTheme()
      // A `closed` event from a window that is no longer the current one must neither clear its
      // successor nor report a close.
      if (current !== window) return
      current = null
      onClosed()
    })
    current = window
    return window
  }

  /** Resolves once the window is shown and in front. */
  async function open() {
    const window = current ?? createWindow()
    if (window.isMinimized()) window.restore()
    // A new window starts hidden, so this waits for its first `show`. A window that is already
    // visible goes straight to the focus.
    if (!window.isVisible()) await shown(window)
    window.focus()
  }

  return {
    open,
    /** For those who don't wait for it: the system, another start of the app, the browser's return. */
    bringToFront: () => void open().catch((error) => log.warn('window.main_not_shown', { error: errorMessage(error) })),
  }
}

function shown(window: BrowserWindow): Promise<void> {
  // Whichever event comes first settles the promise, and the later one then has no effect.
  return new Promise((resolve, reject) => {
    window.once('show', () => resolve())
    window.once('closed', () => reject(new Error('The main window closed before it was shown')))
    // While the page loads, `ready-to-show` will show the window. Once it has loaded, that event
    // may already be over, so the window is shown here. The `show` listener is attached first, so
    // the event can't be missed.
    if (!window.webContents.isLoading()) window.show()
  })
}
