/*
 * Checks in both menu layouts when the settings and the update check become usable, and how often
 * the menu is installed. Every installed template is kept, and the latest one is read.
 */
import type { MenuItemConstructorOptions as MenuItem } from 'electron'
import { expect, test } from 'vitest'
import { showAppMenu } from './show-app-menu'

test.each([
  ['darwin', ['Vemra', 'Vemra']],
  ['win32', ['File', 'Help']],
])('on %s, the settings wait for a sign-in and the update check for an updater', (platform, places) => {
  const installed: MenuItem[][] = []
  const actions = { openSettings() {}, onZoom() {}, chooseTheme() {}, sendFeedback() {}, openVemraOnTheWeb() {} }
  const menu = showAppMenu(platform, actions, { choice: 'system', dark: false }, (template) => installed.push(template))
  // Gives the name of the top-level menu once for each usable item ending in '…'. On macOS both
  // items sit in the app's own menu, hence 'Vemra' twice.
  const usableIn = () =>
    (installed.at(-1) ?? []).flatMap(({ label: place, submenu }) =>
      (Array.isArray(submenu) ? submenu : [])
        .filter(({ label, enabled }) => label?.endsWith('…') && enabled !== false)
        .map(() => place),
    )

  expect(usableIn()).toEqual([])
  menu.setSignedIn(true)
  menu.setUpdateCheck(() => {})
  expect(usableIn()).toEqual(places)

  menu.setSignedIn(true)
  menu.setTheme({ choice: 'system', dark: false })
  // One at the start, one for the sign-in and one for the update check; the repeated values add
  // none.
  expect(installed).toHaveLength(3) // Installing a menu closes it under the pointer.
})
