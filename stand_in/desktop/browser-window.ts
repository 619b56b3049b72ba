/*
 * Implements Electron's BrowserWindow on top of Chromium windows driven over the DevTools
 * protocol. openWindowsIn has to run first: it stores the browser that createWindow needs, and
 * passes theme changes, destroyed targets and navigation questions on to the open windows. Each
 * window keeps its bounds, state, visibility and title in local variables, so getters answer at
 * once, while changes of bounds and state are sent to Chromium after the page has opened. Lookups
 * read the shared set of open windows, and a window counts as destroyed as soon as it has left
 * that set.
 */
import { EventEmitter } from 'node:events'
import type { BrowserWindowConstructorOptions, BrowserWindow as ElectronWindow, WebContents } from 'electron'
import { answerRequests } from './answer-requests'
import type { Bounds, Chromium, Target } from './chromium'
import { markDestroyed, preventable } from './electron-objects'
import { nativeTheme } from './native-theme'
import { settlePermissions } from './session'
import { recordOnly, system } from './system'
import { createWebContents } from './web-contents'

/** 'created' with each window, and 'all-closed'. */
export const windowEvents = new EventEmitter()

type WindowState = 'normal' | 'minimized' | 'maximized' | 'fullscreen'
type OpenWindow = {
  readonly window: ElectronWindow
  readonly page: ReturnType<typeof createWebContents>
  readonly targetGone: (id: string) => void
}

const openWindows = new Set<OpenWindow>()
let chromium: Chromium | null = null
let focused: ElectronWindow | null = null
let lastId = 0

export async function openWindowsIn(started: Chromium) {
  chromium = started
  nativeTheme.on('updated', () => {
    for (const { page } of openWindows) page.drawTheme()
  })
  started.browser.on('Target.targetDestroyed', ({ targetId }) => {
    for (const { targetGone } of openWindows) targetGone(targetId)
  })
  // The first window to give an answer decides. A null passes the question on to the next window,
  // and a frame that no window answers for may navigate.
  await answerRequests(started.browser, async (frameId, address) => {
    for (const { page } of openWindows) {
      const may = await page.mayNavigate(frameId, address)
      if (may !== null) return may
    }
    return true // The system's browser, which shows what it likes.
  })
}

/** What a page of ours opens by itself is its window's to allow; we have no page that may. */
export async function meetStranger({ id, openerId, session }: Target) {
  const openers = await Promise.all([...openWindows].map(({ page }) => page.opened))
  if (openers.some((opener) => opener.id === openerId)) chromium?.browser.tell('Target.closeTarget', { targetId: id })
  else session.tell('Runtime.runIfWaitingForDebugger')
}

function createWindow(options: BrowserWindowConstructorOptions = {}): ElectronWindow {
  if (!chromium) throw new Error('Cannot create BrowserWindow before app is ready')
  const { browser, openWindow } = chromium
  const events = new EventEmitter()
  lastId += 1
  const id = lastId
  let bounds: Bounds = {
    x: options.x ?? 40,
    y: options.y ?? 40,
    width: options.width ?? 800,
    height: options.height ?? 600,
  }
  let smallest = { width: options.minWidth ?? 0, height: options.minHeight ?? 0 }
  let state: WindowState = 'normal'
  let visible = options.show !== false
  let title = options.title ?? ''

  const page = createWebContents({
    id,
    preferences: options.webPreferences ?? {},
    openWindow: () => openWindow(bounds),
    settlePermissions: (address) => settlePermissions(browser, page.contents, address),
    size: () => bounds,
  })
  page.contents.once('did-finish-load', () => events.emit('ready-to-show'))
  if (system.headed) {
    setBounds(bounds) // Chromium opens no window as low as our smallest.
    if (!visible) enter('minimized') // Nobody sees a headless one, and a minimised one can't have its picture taken.
  }

  // Takes either a state or a rectangle, as the protocol refuses a minimised, maximised or
  // fullscreen state combined with a position or size. The window id is looked up on each call,
  // from the page's target.
  function place(change: { windowState: WindowState } | { left: number; top: number; width: number; height: number }) {
    page.opened
      .then(async ({ id: targetId }) => {
        const { windowId } = await browser.send('Browser.getWindowForTarget', { targetId })
        await browser.send('Browser.setWindowBounds', { windowId, bounds: change })
      })
      .catch(() => {}) // The window is gone.
  }
  // Fields missing from the change keep their old value, and only the size has a lower limit: with
  // a minimum of 400 by 300, setSize(200, 500) gives 400 by 500. Both 'resize' and 'move' fire on
  // every call, even if nothing changed.
  function setBounds(change: Partial<Bounds>) {
    const { x, y, width, height } = { ...bounds, ...change }
    bounds = { x, y, width: Math.max(width, smallest.width), height: Math.max(height, smallest.height) }
    place({ left: x, top: y, width: bounds.width, height: bounds.height })
    page.layOut()
    events.emit('resize')
    events.emit('move')
  }
  // Going from maximised to fullscreen sends two changes, normal and then fullscreen; going from
  // normal to maximised sends one.
  function enter(next: WindowState) {
    if (next !== 'normal' && state !== 'normal') place({ windowState: 'normal' }) // Chromium knows no direct way.
    state = next
    place({ windowState: next })
  }
  // Reached from destroy and also when Chromium reports the target as destroyed. The result of
  // delete lets only the first call through, so 'closed' fires once. The entry leaves the set
  // before 'closed' is emitted, so listeners already see the window as destroyed and getAllWindows
  // without it.
  function gone() {
    if (!openWindows.delete(entry)) return
    if (focused === window) focused = null
    page.end()
    markDestroyed(window)
    events.emit('closed')
    if (openWindows.size === 0) windowEvents.emit('all-closed')
  }

  // The emitter itself becomes the window, so what events.emit sends reaches listeners added with
  // window.on.
  const window = Object.assign(events, {
    id,
    webContents: page.contents,
    loadURL: (address) => page.contents.loadURL(address),
    show() {
      window.showInactive()
      window.focus()
    },
    showInactive() {
      // Comes before the visibility check, because a minimised window can still count as visible:
      // it is then restored without a 'show' event.
      if (state === 'minimized') enter('normal')
      if (visible) return
      visible = true
      events.emit('show')
    },
    hide() {
      if (!visible) return
      visible = false
      if (focused === window) focused = null
      // Hiding is done by minimising, which is why isMinimized also asks for visible: a hidden
      // window reports false.
      enter('minimized')
      events.emit('hide')
    },
    isVisible: () => visible,
    focus() {
      if (focused === window) return
      focused?.emit('blur')
      focused = window
      page.opened.then(({ session }) => session.tell('Page.bringToFront')).catch(() => {}) // The window is gone.
      events.emit('focus')
    },
    isFocused: () => focused === window,
    minimize: () => enter('minimized'),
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
      smallest = { width, height }
    },
    getTitle: () => title,
    setTitle(next) {
      title = next
    },
    close() {
      const event = preventable({})
      events.emit('close', event)
      if (!event.defaultPrevented) window.destroy()
    },
    destroy() {
      page.opened.then(({ id: targetId }) => browser.tell('Target.closeTarget', { targetId })).catch(() => {})
      // Doesn't wait for Chromium to confirm, so the window is already destroyed for its callers
      // when destroy returns.
      gone()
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
    targetGone: (targetId) => void page.opened.then((target) => target.id === targetId && gone()),
  }
  // Added before 'created' is emitted, so that a listener finds the window in getAllWindows and
  // not yet destroyed.
  openWindows.add(entry)
  windowEvents.emit('created', window)
  return window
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
  // A page is looked up by its window's id, and an unknown id gives undefined, where
  // BrowserWindow.fromId gives null.
  fromId: (id: number) => allWindows().find((window) => window.id === id)?.webContents,
}

/** The system's browser: a window of its own, of which the app knows nothing. */
export async function showInBrowser(url: string) {
  await chromium?.browser.send('Target.createTarget', { url, newWindow: true })
}
