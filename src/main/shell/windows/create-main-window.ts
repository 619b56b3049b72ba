import { release } from 'node:os'
import type { BaseWindow, BrowserWindow } from 'electron'
import { createListeners } from '../../../bridge/create-listeners'
import { startTimer, within } from '../../../bridge/time/start-timer'
import { errorMessage } from '../../backend/error-message'
import { logger } from '../../backend/logger'
import type { SettingsStore } from '../settings/create-settings-store'
import { systemTheme } from './app-theme'
import { createAppWindow } from './create-app-window'
import { followThemeForFrame, mainWindowFrame, TOP_BAND_PX } from './main-window-frame'
import { followMainWindowZoom, mainZoomWindow, type ZoomStep } from './window-zoom'

const log = logger.create('windows')
const SYSTEM = { platform: process.platform, osRelease: release() }

type MainWindow = {
  readonly window: BrowserWindow
  readonly painted: Promise<void>
  /** The page has rendered something. */
  readonly rendered: () => void
  readonly zoom: (step: ZoomStep) => void
}
type Deps = {
  readonly settings: SettingsStore
  /** Resolves once the page has sent what it can, and holds nothing that would be lost with it. */
  readonly savePage: () => Promise<unknown>
  readonly isQuitting: () => boolean
  /** Also after a crash of the page: what it held is gone. */
  readonly onClosed: () => void
}

/** As long as a quit takes at most. A page that takes longer and no longer responds is given up. */
const SAVE_LIMIT_MS = 10_000
const RESPONSE_LIMIT_MS = 5_000
/** The system's animation takes less. */
const LEAVE_FULL_SCREEN_LIMIT_MS = 2_000
/** A page that hasn't reported its first render by then is shown as it is. */
const RENDER_LIMIT_MS = 1_000

/** At most one main window at a time. After it is closed, `open` creates a new one. */
export function createMainWindow({ settings, savePage, isQuitting, onClosed }: Deps) {
  const wentAwayListeners = createListeners()
  let current: MainWindow | null = null
  /** For the person. A minimised window isn't visible either. */
  let isClosed = false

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
    const zoomWindow = mainZoomWindow(window.webContents)
    function setLevel(level: number) {
      zoomWindow.setLevel(level)
      if (SYSTEM.platform === 'win32') fitButtons(window)
    }
    const { step: zoom } = followMainWindowZoom({ ...zoomWindow, setLevel }, zoomMemory, log)
    const stopFollowingTheme = followThemeForFrame(window, systemTheme, SYSTEM)
    window.on('closed', () => {
      stopFollowingTheme()
      current = null
      onClosed()
      wentAway()
    })
    window.webContents.on('render-process-gone', onClosed)
    hideUntilSaved(window)
    window.on('minimize', wentAway).on('hide', wentAway)
    current = { window, ...firstPaint(window), zoom }
    return current
  }

  /**
   * A closed window is gone at once for the person. Its page lives on while it holds unsaved work, such as a message that
   * is half typed: whoever opens the window again finds it as it was.
   */
  function hideUntilSaved(window: BrowserWindow) {
    async function hideAndEnd() {
      await leaveFullScreen(window)
      if (window.isDestroyed()) return
      window.hide()
      isClosed = true
      const saved = savePage()
      const isInTime = await within(
        saved.then(() => true),
        SAVE_LIMIT_MS,
      )
      if (!isInTime && (await isResponding(window))) await saved
      if (!window.isDestroyed() && isClosed) window.destroy()
    }
    window.on('close', (event) => {
      if (isQuitting()) return
      event.preventDefault()
      hideAndEnd().catch((error) => log.error('window.main_not_closed', { error: errorMessage(error) }))
    })
  }

  /** Resolves once the window is shown and in front. */
  async function open() {
    const { window, painted } = current ?? createWindow()
    await painted
    if (window.isMinimized()) window.restore()
    isClosed = false
    window.show() // It also gives it the focus.
  }

  return {
    open,
    /** For callers that don't await it: activation, a second instance, the return from the browser. */
    bringToFront: () => void open().catch((error) => log.warn('window.main_not_shown', { error: errorMessage(error) })),
    pageRendered: () => current?.rendered(),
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

/** Electron reports "ready-to-show" once the HTML is parsed, before the page has rendered anything. */
function firstPaint(window: BrowserWindow): Pick<MainWindow, 'painted' | 'rendered'> {
  let rendered = () => {}
  const painted = new Promise<void>((resolve, reject) => {
    rendered = resolve
    window.once('ready-to-show', () => void startTimer(RENDER_LIMIT_MS, resolve))
    // Show it even then: the person can close an empty window, but not a hidden one.
    window.webContents.once('did-fail-load', () => resolve())
    window.webContents.once('render-process-gone', () => resolve())
    window.once('closed', () => reject(new Error('The main window closed before it was shown')))
  })
  return { painted, rendered }
}

/** Windows' own buttons don't shrink with the page, and would cover what is below its top band. */
function fitButtons(window: BrowserWindow) {
  const zoomFactor = Math.min(1, window.webContents.getZoomFactor())
  window.setTitleBarOverlay({ height: Math.floor(TOP_BAND_PX * zoomFactor) }) // Electron ignores a fraction.
}

/** A Mac's window that is hidden in full screen leaves a black screen behind. */
async function leaveFullScreen(window: BrowserWindow) {
  if (!window.isFullScreen()) return
  const left = new Promise((resolve) => window.once('leave-full-screen', () => resolve(true)))
  window.setFullScreen(false)
  await within(left, LEAVE_FULL_SCREEN_LIMIT_MS)
}

async function isResponding({ webContents }: BrowserWindow): Promise<boolean> {
  const answer = webContents.executeJavaScript('true').catch(() => false)
  return (await within(answer, RESPONSE_LIMIT_MS)) === true
}
