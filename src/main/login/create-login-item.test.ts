/*
 * Checks the login item against a fake Windows host that matches paths as described below, for a
 * program whose path has a space. The default is applied and read back, then switched off again.
 */
import type { App } from 'electron'
import { expect, test } from 'vitest'
import { fakeLog } from '../../../tests/fake-system'
import { createSettingsStore } from '../shell/settings/create-settings-store'
import { createLoginItem } from './create-login-item'

const INSTALLED = { platform: 'win32', isPackaged: true, inApplications: false }

/** Windows as Electron sees it: of a given path only the part before the first space counts, unless it is quoted. */
function windowsHost() {
  let registered: string | null = null
  // The quoted test path gives all of `C:\Program Files\Vemra\Vemra.exe`; without quotes it would
  // give `C:\Program`.
  const programIn = (path = '') => (path.startsWith('"') ? path.slice(1, -1) : path.split(' ', 1)[0])
  const host = {
    setLoginItemSettings({ openAtLogin, path }) {
      // Quotes are dropped when registering, so only the lookup tells a quoted path from a bare
      // one.
      registered = openAtLogin ? (path ?? '').replaceAll('"', '') : null
    },
    getLoginItemSettings(options) {
      // If the query were unquoted, nothing would be found and `apply` would throw.
      const isFound = registered !== null && registered === programIn(options?.path)
      return { launchItems: isFound ? [{ name: 'Vemra', enabled: true }] : [] } as unknown as Electron.LoginItemSettings
    },
  } satisfies Pick<App, 'getLoginItemSettings' | 'setLoginItemSettings'>
  return { host, registered: () => registered }
}

test('opening at login is on by default and can be changed, also under a path with a space', () => {
  const execPath = 'C:\\Program Files\\Vemra\\Vemra.exe'
  const { host, registered } = windowsHost()
  const log = fakeLog()
  const settings = createSettingsStore({ filePath: null, log })
  const item = createLoginItem({ ...INSTALLED, host, execPath, settings, openExternal: async () => {}, log })
  item.applyDefaultIfNeeded()
  expect([item.getState().on, registered()]).toEqual([true, execPath])
  item.set(false)
  expect(item.getState().on).toBe(false)
})
