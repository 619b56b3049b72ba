/**
 * Stands in for Electron where its program can't run: the same main process over Node and Chromium. Libraries import
 * more names than they use here, and a missing one would keep the app from loading.
 */
import { EventEmitter } from 'node:events'
import { listenForPresses } from './presses'

export { app } from './api/app'
export { BrowserWindow, webContents } from './api/browser-window'
export { desktopCapturer } from './api/desktop-capturer'
export { dialog } from './api/dialog'
export { ipcMain } from './api/ipc-main'
export { Menu, Tray } from './api/menu'
export { nativeTheme } from './api/native-theme'
export { net } from './api/net'
export { protocol } from './api/protocol'
export { safeStorage } from './api/safe-storage'
export { screen } from './api/screen'
export { session } from './api/session'
export {
  clipboard,
  globalShortcut,
  Notification,
  powerMonitor,
  powerSaveBlocker,
  shell,
} from './api/system-integration'

export const systemPreferences = Object.assign(new EventEmitter(), {
  getMediaAccessStatus: () => 'granted',
  askForMediaAccess: async () => true,
})
const image = { isEmpty: () => false, resize: () => image, setTemplateImage() {} }
export const nativeImage = {
  createEmpty: () => image,
  /** The path tells a journey which picture the app has set. */
  createFromPath: (path: string) => ({ ...image, path }),
  createFromBuffer: () => image,
  createFromDataURL: () => image,
}
export const autoUpdater = new EventEmitter()
export const crashReporter = { start() {}, addExtraParameter() {}, removeExtraParameter() {} }

/** What the app doesn't use yet. */
export const {
  BaseWindow,
  BrowserView,
  MenuItem,
  MessageChannelMain,
  View,
  WebContentsView,
  contentTracing,
  utilityProcess,
  webFrameMain,
}: Record<string, undefined> = {}

listenForPresses()
