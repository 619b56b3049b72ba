/*
 * Plays Electron's `BrowserWindow` and `webContents` with windows of Chromium. `createWindow`
 * keeps bounds, state, visibility and title in its closure, so getters answer at once, while the
 * matching commands reach Chromium later, after `page.opened`. Each window has an entry in
 * `openWindows`, through which requests, theme changes and closed targets find their page.
 * `attachWindows` must run before the first window is created. A window ends through `onClosed`,
 * whether the app, the page or Chromium closed it.
 */
import { EventEmitter } from 'node:events'
import type { BrowserWindowConstructorOptions, BrowserWindow as ElectronWindow, WebContents } from 'electron'
import type { Bounds, Chromium, Target } from '../chromium'
import { recordOnly, system } from '../system'
import { markDestroyed, preventable } from './electron-objects'
import { nativeTheme } from './native-theme'
import { interceptRequests } from './protocol'
import { resolvePermissions } from './session'
import { createWebContents } from './web-contents'

/** 'created' with each window, and 'all-closed'. */
export const windowEvents = new EventEmitter()

type WindowState = 'normal' | 'minimized' | 'maximized' | 'fullscreen'
type OpenWindow = {
  readonly window: ElectronWindow
  readonly page: ReturnType<typeof createWebContents>
  readonly close: () => Promise<void>
  readonly onTargetDestroyed: (id: string) => void
}

/**
 * Being in this set is what makes a window alive: `isDestroyed`, the lookups and 'all-closed' go
 * by it.
 */
const openWindows = new Set<OpenWindow>()
let chromium: Chromium | null = null
let focused: ElectronWindow | null = null
let lastId = 0

export async function attachWindows(started: Chromium) {
  chromium = started
  nativeTheme.on('updated', () => {
    for (const { page } of openWindows) page.applyTheme()
  })
  // Nobody knows here whose target has gone, so each window compares the id with its own.
  started.browser.on('Target.targetDestroyed', ({ targetId }) => {
    for (const { onTargetDestroyed } of openWindows) onTargetDestroyed(targetId)
  })
  await interceptRequests(started.browser, async (frameId, address) => {
    for (const { page } of openWindows) {
      const may = await page.mayNavigate(frameId, address)
      // Null means that the frame isn't in this page, so the next one is asked. The first true or
      // false decides.
      if (may !== null) return may
    }
    return true // A page in the system's browser.
  })
}

/**
 * Closes what an app page opens (its window-open handler has been told), and the tabs that Chromium opens for a
 * shortcut or a menu. DevTools stays, and so does a page that a test opens.
 */
export async function handleUnknownTarget({ id, url, openerId, session }: Target) {
  // A page's id is known only once it has opened, so windows that are still opening are awaited
  // before the opener is compared.
  const appPages = await Promise.all([...openWindows].map(({ page }) => page.opened))
  const isFromApp = appPages.some((page) => page.id === openerId)
  // A target that stays has to be released: it may be waiting for the debugger before it runs
  // anything.
  const isBrowserTab = system.headed && url.startsWith('chrome://')
  if (isFromApp || isBrowserTab) chromium?.browser.notify('Target.closeTarget', { targetId: id })
  else session.notify('Runtime.runIfWaitingForDebugger')
}

/**
 * Since this returns an object, `new BrowserWindow()` gives that object instead of a fresh `this`.
 */
function createWindow(options: BrowserWindowConstructorOptions = {}): ElectronWindow {
  if (!chromium) throw new Error('Cannot create BrowserWindow before app is ready')
  const { browser, openWindow } = chromium
  const events = new EventEmitter()
  lastId += 1
  const id = lastId
  // What the app asked for and is told. When headless, `onScreen` gives Chromium another position.
  let bounds: Bounds = {
    x: options.x ?? 40,
    y: options.y ?? 40,
    width: options.width ?? 800,
    height: options.height ?? 600,
  }
  let minSize = { width: options.minWidth ?? 0, height: options.minHeight ?? 0 }
  let state: WindowState = 'normal'
  let visible = options.show !== false
  let title = options.title ?? ''

  const page = createWebContents({
    id,
    preferences: options.webPreferences ?? {},
    transparent: options.transparent === true,
    openWindow: () => openWindow(onScreen(bounds)),
    resolvePermissions: (address) => resolvePermissions(browser, page.contents, address),
    size: () => bounds,
  })
  // As early as Electron: once the HTML is parsed, whether or not its scripts have rendered anything.
  page.contents.once('dom-ready', () => events.emit('ready-to-show'))
  if (system.headed) {
    setBounds(bounds) // Chromium opens no popup lower than 100 px, but can resize one to less.
    if (!visible) enter('minimized') // Not when headless: a minimised window can't be screenshotted.
  }

  // Takes a state or a rectangle, not both: Chromium rejects a position or size together with any
  // state but normal. Callers don't wait for it.
  function place(change: { windowState: WindowState } | { left: number; top: number; width: number; height: number }) {
    page.opened
      .then(async ({ id: targetId }) => {
        const { windowId } = await browser.send('Browser.getWindowForTarget', { targetId })
        await browser.send('Browser.setWindowBounds', { windowId, bounds: change })
      })
      .catch(() => {}) // The window has closed.
  }
  function setBounds(change: Partial<Bounds>) {
    const { x, y, width, height } = { ...bounds, ...change }
    // The size is raised to the minimum before it is stored: with a minimum width of 400,
    // `setSize(300, 200)` makes `getSize` answer 400 for the width.
    bounds = { x, y, width: Math.max(width, minSize.width), height: Math.max(height, minSize.height) }
    const { x: left, y: top } = onScreen(bounds)
    place({ left, top, width: bounds.width, height: bounds.height })
    page.applyZoom()
    // The events go out at once, before Chromium has moved anything, and all three follow any
    // change, even of the size alone.
    events.emit('resize')
    events.emit('move')
    events.emit('moved')
  }
  function enter(next: WindowState) {
    // From maximized to minimized, for example, two commands are sent: normal, then minimized.
    if (next !== 'normal' && state !== 'normal') place({ windowState: 'normal' }) // Chromium only switches through normal.
    state = next
    place({ windowState: next })
  }
  async function close() {
    const event = preventable({})
    events.emit('close', event)
    // Main is asked first, then the page. The page's answer takes time, in which the window may
    // have been destroyed, so that is checked last.
    if (!event.defaultPrevented && (await page.mayUnload()) && !window.isDestroyed()) window.destroy()
  }
  function onClosed() {
    // `destroy` comes here directly, and Chromium's report of the closed target comes later. Only
    // the first call finds the entry, so 'closed' is emitted once.
    if (!openWindows.delete(entry)) return
    if (focused === window) focused = null
    page.end()
    // This replaces the window's own methods. `emit` is inherited from `EventEmitter` and keeps
    // working, so 'closed' can still be sent.
    markDestroyed(window)
    events.emit('closed')
    if (openWindows.size === 0) windowEvents.emit('all-closed')
  }

  const window = Object.assign(events, {
    id,
    webContents: page.contents,
    loadURL: (address) => page.contents.loadURL(address),
    show() {
      window.showInactive()
      window.focus()
    },
    showInactive() {
      // Hiding minimizes the window, so showing it must restore it first. A visible window that
      // was minimized is restored here too, but without a 'show' event.
      if (state === 'minimized') enter('normal')
      if (visible) return
      visible = true
      events.emit('show')
    },
    hide() {
      if (!visible) return
      visible = false
      if (focused === window) focused = null
      enter('minimized')
      events.emit('hide')
    },
    isVisible: () => visible && state !== 'minimized',
    focus() {
      if (focused === window) return
      // The old window emits 'blur' while `isFocused` is still true for it; 'focus' follows once
      // the new one has taken over.
      focused?.emit('blur')
      focused = window
      page.opened.then(({ session }) => session.notify('Page.bringToFront')).catch(() => {}) // The window has closed.
      events.emit('focus')
    },
    isFocused: () => focused === window,
    minimize() {
      enter('minimized')
      events.emit('minimize')
    },
    // A hidden window is minimized in Chromium, but the app is told that it is hidden, not
    // minimized.
    isMinimized: () => visible && state === 'minimized',
    restore: () => enter('normal'),
    maximize: () => enter('maximized'),
    unmaximize: () => enter('normal'),
    isMaximized: () => state === 'maximized',
    setFullScreen: (full) => enter(full ? 'fullscreen' : 'normal'),
    isFullScreen: () => state === 'fullscreen',
    getBounds: () => ({ ...bounds }),
    getContentBounds: () => ({ ...bounds }),
    getSize: () => [bounds.width, bounds.height],
    getPosition: () => [bounds.x, bounds.y],
    setBounds,
    setSize: (width, height) => setBounds({ width, height }),
    setPosition: (x, y) => setBounds({ x, y }),
    setMinimumSize(width, height) {
      minSize = { width, height }
    },
    getMediaSourceId: () => `window:${id}:1`,
    getTitle: () => title,
    setTitle(next) {
      title = next
    },
    close: () => void close(),
    destroy() {
      page.opened.then(({ id: targetId }) => browser.notify('Target.closeTarget', { targetId })).catch(() => {})
      // The window counts as closed at once, without waiting for Chromium to close the target.
      onClosed()
    },
    isDestroyed: () => !openWindows.has(entry),
    ...recordOnly('window', [
      'flashFrame',
      'moveTop',
      'setAlwaysOnTop',
      'setBackgroundColor',
      'setContentProtection',
      'setIgnoreMouseEvents',
      'setProgressBar',
      'setTitleBarOverlay',
      'setVisibleOnAllWorkspaces',
    ]),
  } satisfies Partial<ElectronWindow>) as unknown as ElectronWindow

  const entry: OpenWindow = {
    window,
    page,
    close,
    onTargetDestroyed: (targetId) => void page.opened.then((target) => target.id === targetId && onClosed()),
  }
  // Added before 'created' is emitted, so that its listeners find the window in `getAllWindows`
  // and not destroyed.
  openWindows.add(entry)
  windowEvents.emit('created', window)
  return window
}

/** Headless, every window really lies near the corner: screenshots of one far to the right hang. The app isn't told. */
function onScreen(bounds: Bounds): Bounds {
  return system.headed ? bounds : { ...bounds, x: 40, y: 40 }
}

const allWindows = () => [...openWindows].map(({ window }) => window)
const windowOf = (contents: WebContents) => allWindows().find(({ webContents }) => webContents === contents) ?? null

/** Called with `new`, as Electron's class is. */
export const BrowserWindow = Object.assign(createWindow, {
  getAllWindows: allWindows,
  getFocusedWindow: () => focused,
  fromWebContents: windowOf,
  fromId: (id: number) => allWindows().find((window) => window.id === id) ?? null,
} satisfies Partial<typeof ElectronWindow>) as unknown as typeof ElectronWindow

export const webContents = {
  getAllWebContents: () => allWindows().map((window) => window.webContents),
  fromId: (id: number) => allWindows().find((window) => window.id === id)?.webContents,
  fromFrame: (frame: unknown) => allWindows().find((window) => window.webContents.mainFrame === frame)?.webContents,
}

/** Gives whether they all closed. Main or a page may hold one back. */
export async function closeAllWindows(): Promise<boolean> {
  // All windows are asked at the same time, so one that refuses doesn't keep the others open.
  await Promise.all([...openWindows].map(({ close }) => close()))
  return openWindows.size === 0
}

/** Plays the system's browser. The app doesn't see this window. */
export async function showInBrowser(url: string) {
  await chromium?.openBrowserWindow(url)
}

/** The page that shows a dialog: its parent's, or else the focused window's, or else the first visible one's. */
export async function dialogSession(parent: unknown) {
  const windows = [...openWindows]
  const owner =
    windows.find(({ window }) => window === parent) ??
    windows.find(({ window }) => window === focused) ??
    windows.find(({ window }) => window.isVisible())
  // Undefined when no window qualifies; the caller has to do without a page then.
  return (await owner?.page.opened)?.session
}
