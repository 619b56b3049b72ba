import { EventEmitter } from 'node:events'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fakeLog, fakeSource } from '../../../tests/fake-system'
import type { RecorderState } from '../../bridge/recorder/recorder-state'
import type { MessageBox } from '../backend/message-box'
import { finishBeforeQuit } from '../shell/lifecycle/finish-before-quit'
import { createSettingsStore } from '../shell/settings/create-settings-store'
import { createUpdates } from './create-updates'
import { followMenuCheck } from './follow-menu-check'
import { isReleaseFeed } from './is-release-feed'
import { followTrayCheck, followUpdateNotices } from './update-notices'

const V2 = { version: '2.0.0' }
const PREPARING: RecorderState = { status: 'preparing', meeting: { id: 'call', title: null, app: null } }

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function setUp({ onMac = false } = {}) {
  const log = fakeLog()
  const steps: string[] = []
  const unanswered = new Promise<{ downloadPromise: Promise<unknown> }>(() => {})
  const updater = Object.assign(new EventEmitter(), {
    checkForUpdates: vi.fn(() => unanswered),
    quitAndInstall: (isSilent: boolean) => void steps.push(isSilent ? 'silent install' : 'install'),
  })
  const app = Object.assign(new EventEmitter(), {
    quit() {
      const event = new Event('before-quit', { cancelable: true })
      app.emit('before-quit', event)
      if (!event.defaultPrevented) steps.push('quit')
    },
  })
  const save = () => new Promise((resolve) => setTimeout(resolve, 100)).then(() => steps.push('saved'))
  const recorder = fakeSource<RecorderState>({ status: 'idle' })
  const updates = createUpdates({
    updater,
    staging: onMac ? { onStaged: (listener) => void updater.on('staged', listener) } : null,
    recorder,
    settings: createSettingsStore({ filePath: null, log }),
    quit: finishBeforeQuit(app, { savePage: async () => {}, tasks: [save], log }),
    log,
  })
  const told: string[] = []
  const notices = {
    isSupported: () => true,
    create: (text: string) => ({ onClick() {}, show: () => void told.push(text) }),
  }
  return { updates, updater, recorder, app, steps, told, notices, log, openMainWindow() {} }
}

test('a restart saves before it installs; after a failed install the next quit saves again', async () => {
  const { updates, updater, app, steps } = setUp()
  updater.emit('update-downloaded', V2)
  void updates.restartToUpdate()
  void updates.restartToUpdate()
  await vi.runAllTimersAsync()
  expect(steps.splice(0)).toEqual(['saved', 'install'])

  updater.emit('error', new Error('The installer is gone'))
  expect(updates.getState()).toMatchObject({ status: 'ready', installFailed: true })
  app.quit()
  await vi.runAllTimersAsync()
  expect(steps).toEqual(['saved', 'quit'])
})

test("the updater's own quit goes through at once", async () => {
  const { updates, updater, app, steps } = setUp()
  updater.emit('update-downloaded', V2)
  void updates.restartUnattended()
  await vi.runAllTimersAsync()
  app.quit()
  expect(steps).toEqual(['saved', 'silent install', 'quit'])
})

test('on a Mac an update is ready once it is staged, and only that version can be dismissed', async () => {
  const { updates, updater } = setUp({ onMac: true })
  updater.emit('update-downloaded', V2)
  expect(await updates.restartToUpdate()).toEqual({ status: 'refused', reason: 'not-ready' })
  updater.emit('staged')
  updates.dismiss('1.9.0')
  expect(updates.getState()).toMatchObject({ status: 'ready', dismissed: false })
  updates.dismiss(V2.version)
  updater.emit('update-available', V2)
  expect(updates.getState()).toMatchObject({ status: 'ready', dismissed: true })
  updater.emit('update-available', { version: '2.0.1' })
  expect(updates.getState()).toEqual({ status: 'downloading', version: '2.0.1' })
})

test('a stalled check fails, and the menu says so again while the updater still holds it', async () => {
  const { updates, log } = setUp()
  const showMessageBox = vi.fn(async (_box: MessageBox) => 0)
  const { checkFromMenu } = followMenuCheck({ updates, appVersion: '1.0.0', showMessageBox, log })
  checkFromMenu()
  checkFromMenu()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(showMessageBox).toHaveBeenCalledOnce()
  checkFromMenu()
  expect(showMessageBox.mock.calls.map(([box]) => box.detail)).toEqual(
    Array(2).fill(expect.stringContaining("didn't answer")),
  )
  expect(log.events.filter((event) => event === 'updates.check')).toHaveLength(1)
})

test('a download that breaks off is a failed update, and no rejection without a handler', async () => {
  const { updates, updater } = setUp()
  const error = new Error('The connection broke')
  updater.checkForUpdates.mockResolvedValue({ downloadPromise: Promise.reject(error) })
  updates.check('settings')
  updater.emit('error', error)
  await vi.runAllTimersAsync()
  expect(updates.getState()).toEqual({ status: 'failed' })
})

test('the tray answers its own check only, and a check that comes too soon is skipped', () => {
  const deps = setUp()
  const { updates, updater, told } = deps
  const { checkFromTray } = followTrayCheck(deps)
  checkFromTray()
  updater.emit('update-not-available')
  checkFromTray()
  expect(updater.checkForUpdates).toHaveBeenCalledOnce()

  vi.advanceTimersByTime(10_000)
  expect([updates.check('wake'), updates.check('settings')]).toEqual([false, true])
  updater.emit('update-available', V2)
  expect(told).toEqual(['Vemra is up to date.'])
})

test('a ready update is announced once, when neither its card shows nor a call runs', () => {
  const deps = setUp()
  const { updater, recorder, told } = deps
  let isShowing = true
  const { windowChanged } = followUpdateNotices({ ...deps, isMainWindowShowing: () => isShowing })
  updater.emit('update-downloaded', V2)
  recorder.push(PREPARING)
  isShowing = false
  windowChanged()
  expect(told).toEqual([])
  recorder.push({ status: 'idle' })
  windowChanged()
  expect(told).toHaveLength(1)
})

test.each([
  ['provider: generic\nurl: https://updates.invalid/\n', false],
  ['', false],
  ['provider: generic\nurl: https://updates.example.com/\n', true],
])('the feed %j', (config, isRelease) => {
  expect(isReleaseFeed(config)).toBe(isRelease)
})
