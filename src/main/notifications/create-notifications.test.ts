/*
 * Runs the notifications area against a fake host and log, so no real notification appears. The
 * tests cover how often the refused notice is raised, a test notification that answers late, and
 * the settings address on different systems.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { fakeLog, fakeNotifications } from '../../../tests/fake-system'
import { createNotifications } from './create-notifications'

/**
 * Returns the fakes beside the area's own methods, so that a test can read the opened addresses
 * and fire a notification's handlers itself.
 */
function notificationsOn(platform: string) {
  const openExternal = vi.fn(async (_address: string) => {})
  const { host, shown } = fakeNotifications()
  return { ...createNotifications({ platform, host, openExternal, log: fakeLog() }), openExternal, shown }
}

test('raises the refused notice once per run', () => {
  const notifications = notificationsOn('darwin')
  const pushed: boolean[] = []
  notifications.onStateChanged(({ reminderRefused }) => pushed.push(reminderRefused))
  notifications.reminderRefused()
  notifications.reminderRefused()
  notifications.dismissRefused()
  notifications.reminderRefused()
  // True comes from the first refusal and false from the dismissal. The second refusal and the one
  // after the dismissal push nothing.
  expect(pushed).toEqual([true, false])
})

test('a test that shows late has no answer, and still ends the refused notice', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const notifications = notificationsOn('darwin')
  notifications.reminderRefused()
  // Awaited only after the clock has moved, since nothing else would end the wait. `sendTest`
  // starts its wait before it returns, so moving the clock reaches it.
  const outcome = notifications.sendTest()
  vi.advanceTimersByTime(5_000)
  expect(await outcome).toBe('no-answer')
  expect(notifications.getState().reminderRefused).toBe(true)
  // Fires the show handler by hand after the outcome is settled, so only the notice can still
  // change.
  notifications.shown[0]?.show?.()
  expect(notifications.getState().reminderRefused).toBe(false)
})

test('opens the settings only on a system that has them', async () => {
  const windows = notificationsOn('win32')
  await windows.openSettings()
  expect(windows.openExternal).toHaveBeenCalledWith('ms-settings:notifications')

  const linux = notificationsOn('linux')
  expect(linux.getState()).toMatchObject({ system: 'other', canOpenSettings: false })
  await expect(linux.openSettings()).rejects.toThrow('no notification settings')
})
