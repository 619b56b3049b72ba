/**
 * Stands in for Electron where its program can't run: the same main process over Node and Chromium. Libraries import
 * more names than they use here, and a missing one would keep the app from loading.
 */
import { EventEmitter } from 'node:events'
import { listenForPresses } from './presses'

export { app } from './app'
export { BrowserWindow, webContents } from './browser-window'
export { desktopCapturer } from './desktop-capturer'
export { dialog } from './dialog'
export { ipcMain } from './ipc-main'
export { Menu, Tray } from './menu'
export { nativeTheme } from './native-theme'
export { net } from './net'
export { protocol } from './protocol'
export { safeStorage } from './safe-storage'
export { screen } from './screen'
export { session } from './session'
export { clipboard, globalShortcut, Notification, powerMonitor, powerSaveBlocker, shell } from './system-integration'

export const systemPreferences = Object.assign(new EventEmitter(), {
  getMediaAccessStatus: () => 'granted',
  askForMediaAccess: async () => true,
})
const image = { isEmpty: () => false, resize: () => image, setTemplateImage() {} }
export const nativeImage = {
  createEmpty: () => image,
  createFromPath: () => image,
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
