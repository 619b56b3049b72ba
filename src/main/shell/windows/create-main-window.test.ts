import type { BaseWindow } from 'electron'
import { afterAll, expect, test, vi } from 'vitest'
import { createMainWindow } from './create-main-window'

const { platform, setTitleBarOverlay } = vi.hoisted(() => {
  const { platform } = process
  Object.defineProperty(process, 'platform', { value: 'win32' }) // It is read as the module loads.
  return { platform, setTitleBarOverlay: vi.fn() }
})
vi.mock('electron', async () => {
  const { EventEmitter } = await import('node:events')
  class Page extends EventEmitter {
    level = 0
    getZoomLevel = () => this.level
    getZoomFactor = () => 1.2 ** this.level
    setZoomLevel(level: number) {
      this.level = level
    }
    setZoomMode() {}
    setWindowOpenHandler() {}
    setWebRTCIPHandlingPolicy() {}
  }
  class BrowserWindow extends EventEmitter {
    webContents = new Page()
    setTitleBarOverlay = setTitleBarOverlay
    /**
     * The event follows a microtask after the load starts, so listeners added in the same
     * synchronous run still hear it.
     */
    loadURL = () => Promise.resolve().then(() => this.webContents.emit('did-finish-load'))
  }
  return { BrowserWindow, nativeTheme: new EventEmitter() }
})

afterAll(() => void Object.defineProperty(process, 'platform', { value: platform }))

test('Windows’ own buttons shrink with a page that is zoomed out, and never grow', async () => {
  const settings = { get: () => ({ zoomLevel: -3 }), setZoomLevel() {} } as never
  const mainWindow = createMainWindow({ settings, savePage: async () => {}, isQuitting: () => false, onClosed() {} })
  // Not awaited: the fake never emits "ready-to-show", so the promise stays pending.
  void mainWindow.open()
  // 1.2 ** -3 is about 0.579, and 44 times that is 25.46, floored to 25.
  await expect.poll(() => setTitleBarOverlay.mock.lastCall).toEqual([{ height: 25 }])
  const window = setTitleBarOverlay.mock.contexts[0] as BaseWindow
  mainWindow.zoomFromMenu('reset', window)
  expect(setTitleBarOverlay).toHaveBeenLastCalledWith({ height: 44 })
  // Level 0.5 gives a factor of about 1.095, which is capped at 1, so the height stays 44.
  mainWindow.zoomFromMenu('in', window)
  expect(setTitleBarOverlay).toHaveBeenLastCalledWith({ height: 44 })
})
