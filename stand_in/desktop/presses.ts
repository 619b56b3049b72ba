import { setFlagsFromString, writeHeapSnapshot } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { app } from './api/app'
import { BrowserWindow, dialogSession } from './api/browser-window'
import { answerMessageBox, answerNextDialog } from './api/dialog'
import { preventable } from './api/electron-objects'
import { failingChannels } from './api/ipc-main'
import { pressMenuItem, pressTray } from './api/menu'
import { changeSystemTheme } from './api/native-theme'
import { setKeychainAvailable } from './api/safe-storage'
import { movePointer, setDisplays } from './api/screen'
import { powerMonitor, pressNotification, pressShortcut, setNotificationBehavior } from './api/system-integration'
import { closeOtherWindow, openOtherWindow, resizeOtherWindow, setDevice } from './capture-sources'
import { record } from './system'

let clockOffsetMs = 0

/** What the person and their computer do to the app outside its pages. */
const PRESSES = {
  shortcut: pressShortcut,
  menuItem: pressMenuItem,
  tray: pressTray,
  notification: pressNotification,
  notificationBehavior: setNotificationBehavior,
  answerNextDialog,
  answerMessageBox,
  /** The dock icon, or the app started a second time. */
  activate: () => void app.emit('activate', {}, false),
  openUrl: (address: string) => void app.emit('open-url', { preventDefault() {} }, address),
  quit: () => app.quit(),
  /** As Windows does at a shutdown, a restart or a logout: it asks each window, and doesn't announce a quit. */
  endSession() {
    const asked = BrowserWindow.getAllWindows().map((window) => {
      const event = preventable({ reasons: ['shutdown'] })
      window.emit('query-session-end', event)
      return event
    })
    if (!asked.some(({ defaultPrevented }) => defaultPrevented)) process.kill(process.pid, 'SIGKILL')
  },
  power: (event: 'suspend' | 'resume' | 'lock-screen' | 'unlock-screen') => void powerMonitor.emit(event),
  /** Moves the main process's `Date.now`, as sleep or a changed clock does. Timers and pages don't notice. */
  moveClock(byMs: number) {
    clockOffsetMs += byMs
  },
  systemTheme: changeSystemTheme,
  keychainAvailable: setKeychainAvailable,
  /** A window of another app, which can be recorded. */
  openOtherWindow,
  resizeOtherWindow,
  closeOtherWindow,
  device: setDevice,
  displays: setDisplays,
  /** Where the system says that the pointer is. Pages don't notice. */
  pointer: movePointer,
  /** A screen reader starts or stops. */
  assistiveTech(enabled: boolean) {
    app.accessibilitySupportEnabled = enabled
    app.emit('accessibility-support-changed', {}, enabled)
  },
  dragWindow: (hash: string, x: number, y: number) => windowAt(hash).setPosition(x, y),
  /** Records "window.state" with the bounds of the window, and whether it is visible and has the focus. */
  reportWindow(hash: string) {
    const window = windowAt(hash)
    record('window.state', { ...window.getBounds(), visible: window.isVisible(), focused: window.isFocused() })
  },
  /** As its close button does. */
  closeWindow: () => BrowserWindow.getAllWindows()[0]?.close(),
  minimizeWindow: () => BrowserWindow.getAllWindows()[0]?.minimize(),
  /** With false, the person looks at another window, and the page loses the focus a moment later. With true, they are back. */
  async lookAtWindow(looks: boolean) {
    const page = await dialogSession(BrowserWindow.getAllWindows()[0])
    if (!page) return
    const { windowId } = await page.send('Browser.getWindowForTarget')
    await page.send('Browser.setWindowBounds', { windowId, bounds: { windowState: looks ? 'normal' : 'minimized' } })
    await page.send('Emulation.setFocusEmulationEnabled', { enabled: looks })
  },
  resizeWindow(width: number, height: number) {
    const [window] = BrowserWindow.getAllWindows()
    window?.setSize(width, height)
  },
  /** Pushes an event to the main window, or the one at `hash`, as if main had sent it: for states that are hard to reach. */
  pushToPage(channel: string, payload: unknown, hash?: string) {
    const window = hash ? windowAt(hash) : BrowserWindow.getAllWindows()[0]
    window?.webContents.send(channel, payload)
  },
  /** Records "process.memory" with the bytes that the main process holds after a garbage collection. */
  reportMemory() {
    setFlagsFromString('--expose-gc')
    runInNewContext('gc')()
    const { heapUsed, external } = process.memoryUsage()
    record('process.memory', heapUsed + external)
  },
  writeHeapSnapshot: (path: string) => void writeHeapSnapshot(path),
  failRequests: (channel: string) => void failingChannels.add(channel),
  zoom(direction: 'in' | 'out') {
    const [window] = BrowserWindow.getAllWindows()
    window?.webContents.emit('zoom-changed', {}, direction)
  },
}
export type Presses = typeof PRESSES
type Press = { readonly id: number; readonly name: keyof Presses; readonly args: never[] }

function windowAt(hash: string) {
  const window = BrowserWindow.getAllWindows().find(({ webContents }) => webContents.getURL().endsWith(hash))
  if (!window) throw new Error(`No window is at ${hash}`)
  return window
}

/** The parent process sends presses over the IPC channel. When that channel closes, the app exits. */
export function listenForPresses() {
  if (!process.send) return
  const { now } = Date
  Date.now = () => now() + clockOffsetMs // From the start, because services keep the function.
  process.on('disconnect', () => process.exit())
  process.on('message', ({ id, name, args }: Press) => {
    try {
      ;(PRESSES[name] as (...args: never[]) => void)(...args)
      process.send?.({ pressed: id })
    } catch (error) {
      process.send?.({ pressed: id, problem: String(error) })
    }
  })
}
