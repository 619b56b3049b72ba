/*
 * Brings a test to a page of the settings: openSettings enters them from the main view and leaves
 * the rest to goToSettingsPage, which also switches pages once they are open.
 */
import type { Page } from 'playwright-core'
import type { RunningApp } from '../launch-app'

/** Opens the settings with the app menu's shortcut, then this page. */
export async function openSettings(app: RunningApp, name: string) {
  await app.page.getByRole('navigation', { name: 'Main' }).waitFor()
  await app.press('menuItem', 'CommandOrControl+,')
  await goToSettingsPage(app.page, name)
}

export async function goToSettingsPage(page: Page, name: string) {
  await page.getByRole('navigation', { name: 'Settings' }).getByRole('button', { name, exact: true }).click()
  await page.getByRole('heading', { level: 1, name }).waitFor()
}
