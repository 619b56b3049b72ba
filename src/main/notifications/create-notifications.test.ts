import { expect, test, vi } from 'vitest'
import { createNotifications } from './create-notifications'

function notificationsOn(platform: string) {
  const openExternal = vi.fn(async (_address: string) => {})
  const log = { debug() {}, info() {}, warn() {}, error() {} }
  return { ...createNotifications({ platform, openExternal, log }), openExternal }
}

test('raises the refused notice once per run', () => {
  const notifications = notificationsOn('darwin')
  const pushed: boolean[] = []
  notifications.onStateChanged(({ reminderRefused }) => pushed.push(reminderRefused))
  notifications.reminderRefused()
  notifications.reminderRefused()
  notifications.dismissRefused()
  notifications.reminderRefused()
  expect(pushed).toEqual([true, false])
})

test('opens the settings only on a system that has them', async () => {
  const windows = notificationsOn('win32')
  await windows.openSettings()
  expect(windows.openExternal).toHaveBeenCalledWith('ms-settings:notifications')

  const linux = notificationsOn('linux')
  expect(linux.getState()).toMatchObject({ system: 'other', canOpenSettings: false })
  await expect(linux.openSettings()).rejects.toThrow('no notification settings')
})
