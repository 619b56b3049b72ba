/*
 * Runs the tray against a fake Electron that records each context menu it is given, and checks
 * that a Mac's open menu isn't swapped too early.
 */
import { EventEmitter } from 'node:events'
import { setImmediate as nextTurn } from 'node:timers/promises'
import { afterAll, expect, test, vi } from 'vitest'
import { fakeSource } from '../../../tests/fake-system'
import { createTray } from './create-app-tray'

/**
 * `vi.mock` is moved above the imports, so what its factory uses must be hoisted too. The real
 * platform is kept here for `afterAll` to restore.
 */
const { menus, platform } = vi.hoisted(() => ({ menus: [] as EventEmitter[], platform: process.platform }))
vi.mock('electron', () => ({
  app: { getSystemLocale: () => 'en-GB' },
  nativeImage: { createFromPath() {} },
  Menu: { buildFromTemplate: () => new EventEmitter() },
  Tray: class extends EventEmitter {
    isDestroyed = () => false
    setImage() {}
    setToolTip() {}
    setContextMenu = (menu: EventEmitter) => menus.push(menu)
  },
}))

afterAll(() => void Object.defineProperty(process, 'platform', { value: platform }))

test('a Mac’s open menu is replaced only once it has closed and the chosen item has acted', async () => {
  Object.defineProperty(process, 'platform', { value: 'darwin' })
  const clips = fakeSource({ status: 'idle' })
  const shell = {
    auth: { getState: async () => ({ status: 'signed-out' }), onStateChanged() {} },
    settings: { get: () => ({}), onChanged() {} },
    mainWindow: {},
    onWake() {},
  }
  const idle = fakeSource({ status: 'idle' })
  const services = { clips, recorder: idle, meetings: idle, updates: idle, showRecordingWindow() {} }
  createTray(shell as never, services as never) // What the menu's items would call is missing.
  // Lets the awaited sign-in state arrive and paint, so that the menu picked below is the latest
  // one.
  await nextTurn()

  const open = menus.at(-1)
  open?.emit('menu-will-show')
  clips.push({ status: 'recording' })
  open?.emit('menu-will-close')
  // The repaint waits in `setImmediate`, so right after the close event the old menu must still
  // stand.
  expect(menus.at(-1)).toBe(open)
  await nextTurn()
  expect(menus.at(-1)).not.toBe(open)
})
