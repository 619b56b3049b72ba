/*
 * Covers the login item and the move to Applications with fake hosts whose answers each case fixes
 * beforehand. Since an answer does not depend on the request, a case shows how that answer is read
 * and whether the change then passes as done. The settings store is the real one, without a file
 * path, so the tests can see what was saved.
 */
import type { App, LoginItemSettings } from 'electron'
import { expect, test, vi } from 'vitest'
import { fakeLog } from '../../../tests/fake-system'
import type { RecorderState } from '../../bridge/recorder/recorder-state'
import { createSettingsStore } from '../shell/settings/create-settings-store'
import { createLoginItem, type Installation } from './create-login-item'
import { offerMoveToApplications, shouldOfferMove } from './offer-move-to-applications'

const MAC = { platform: 'darwin', isPackaged: true, inApplications: true }
const WINDOWS = { platform: 'win32', isPackaged: true, inApplications: false }
const IN_DOWNLOADS = { ...MAC, inApplications: false }
const IDLE: RecorderState = { status: 'idle' }
const PREPARING: RecorderState = { status: 'preparing', meeting: { id: 'call', title: null, app: null } }
const launchItems = (name: string, enabled: boolean) => ({ launchItems: [{ name, enabled }] })

/** The system gives the same answer whatever it was asked to do. */
function loginItemOn(installation: Installation, answer: object = {}) {
  const log = fakeLog()
  const settings = createSettingsStore({ filePath: null, log })
  const host = {
    getLoginItemSettings: () => answer as LoginItemSettings, // Each system fills only its own fields.
    setLoginItemSettings: vi.fn<App['setLoginItemSettings']>(),
  }
  const item = createLoginItem({ ...installation, host, execPath: 'Vemra.exe', settings, async openExternal() {}, log })
  return { item, host, settings }
}

// Each row has the installation, the system's answer, the expected state, and part of the expected
// error or null where `set(true)` must succeed. 'requires-approval' reads as off and still
// succeeds, because the person has yet to allow it. The last three rows are refused by
// availability alone, so even an 'enabled' answer reads as off there.
test.each([
  [MAC, { status: 'enabled' }, { on: true }, null],
  [MAC, { openAtLogin: true }, { on: true }, null],
  [MAC, { status: 'requires-approval' }, { on: false, needsApproval: true }, null],
  [MAC, { status: 'not-registered', openAtLogin: true }, { on: false }, 'asked for on'],
  [WINDOWS, launchItems('Vemra', true), { on: true }, null],
  [WINDOWS, launchItems('Vemra', false), { on: false }, 'asked for on'],
  [WINDOWS, launchItems('Other', true), { on: false }, 'asked for on'],
  [IN_DOWNLOADS, { status: 'enabled' }, { on: false }, 'outside-applications'],
  [{ ...IN_DOWNLOADS, isPackaged: false }, {}, { on: false }, 'dev-copy'],
  [{ ...WINDOWS, platform: 'linux' }, {}, { on: false }, 'unsupported-system'],
])('turning it on with %j, which answers %j', (installation, answer, state, refusal) => {
  const { item, settings } = loginItemOn(installation, answer)
  if (refusal) {
    expect(() => item.set(true)).toThrow(refusal)
  } else {
    item.set(true)
    expect(settings.get().openAtLogin).toBe(true)
  }
  // Checked after a refusal as well, since a failed change must leave the state readable. Fields
  // that a row leaves out are not compared.
  expect(item.getState()).toMatchObject(state)
})

test('the default applies once, and is saved only when the system took it', () => {
  const refusing = loginItemOn(WINDOWS, { launchItems: [] })
  // The method can be passed without its object because it uses no `this`.
  expect(refusing.item.applyDefaultIfNeeded).toThrow('did not take')
  // Still undefined, so a later start would try the default again.
  expect(refusing.settings.get().openAtLogin).toBeUndefined()

  const { item, host } = loginItemOn(WINDOWS, launchItems('Vemra', true))
  item.applyDefaultIfNeeded()
  // The first call saved the choice, so this one returns before it reaches the host.
  item.applyDefaultIfNeeded()
  expect(host.setLoginItemSettings).toHaveBeenCalledOnce()
  // Uses the arguments that were really registered, so the test fails if registering and
  // recognising ever differ.
  const startedWith = host.setLoginItemSettings.mock.lastCall?.[0].args ?? []
  expect([item.wasOpenedAtLogin(startedWith), item.wasOpenedAtLogin([])]).toEqual([true, false])
})

test('the move is offered only to a Mac copy outside Applications, until it is declined', () => {
  expect(shouldOfferMove(IN_DOWNLOADS, undefined, IDLE)).toBe(true)
  expect(shouldOfferMove(IN_DOWNLOADS, true, IDLE)).toBe(false)
  // The Mac copy is already in Applications, and a Windows copy is 'available' wherever it lies.
  expect([MAC, WINDOWS].some((installation) => shouldOfferMove(installation, undefined, IDLE))).toBe(false)
})

// Button 0 is the move and 1 is "Not now". `move` is what the host returns or, if it is a string,
// the message it throws. A second dialog is due only when the person wanted the move and a
// recording or a real failure stopped it; a cancelled move gets none.
test.each([
  { button: 1, recorder: IDLE, move: true, event: 'declined', dialogs: 1 },
  { button: 0, recorder: PREPARING, move: true, event: 'recording', dialogs: 2 },
  { button: 0, recorder: IDLE, move: true, event: 'moved', dialogs: 1 },
  { button: 0, recorder: IDLE, move: false, event: 'cancelled', dialogs: 1 },
  { button: 0, recorder: IDLE, move: 'User rejected the authorization request', event: 'cancelled', dialogs: 1 },
  { button: 0, recorder: IDLE, move: 'The disk is full', event: 'failed', dialogs: 2 },
])('the move: $event', async ({ button, recorder, move, event, dialogs }) => {
  const log = fakeLog()
  const settings = createSettingsStore({ filePath: null, log })
  const host = {
    showMessageBox: vi.fn(async () => button),
    moveToApplicationsFolder() {
      if (typeof move === 'string') throw new Error(move)
      return move
    },
  }
  const outcome = await offerMoveToApplications({ host, settings, recorder: { getState: () => recorder }, log })
  expect(outcome).toBe(event === 'moved' ? 'moved' : 'stayed')
  // The whole list is compared, so each outcome must log one event and no other.
  expect(log.events).toEqual([`move_to_applications.${event}`])
  expect(host.showMessageBox).toHaveBeenCalledTimes(dialogs)
  // Only declining is saved, so the offer can come back after the other outcomes.
  expect(settings.get().moveToApplicationsDeclined ?? false).toBe(event === 'declined')
})
