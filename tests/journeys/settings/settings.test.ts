import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { expectAccessible } from '../expect-accessible'
import { signInAs } from '../sign-in-as'
import { signedInApp } from '../signed-in-app'
import { goToSettingsPage, openSettings } from './open-settings'

/**
 * Stands in the table where a member gets this notice in place of the page's content.
 */
const NOT_FOR_MEMBERS = 'Only owners and admins'
/** A text of each page, as an owner and as a member sees it. */
const ACCOUNT_PAGES = [
  ['Team', 'Owner · maren@example.com', 'Owner · maren@example.com'],
  ['Workspace', 'Monday', NOT_FOR_MEMBERS],
  ['Clients', 'Harbour Hall', 'Harbour Hall'],
  ['Models', 'Default model', NOT_FOR_MEMBERS],
  ['Billing', 'credits used this month', NOT_FOR_MEMBERS],
  ['Usage', 'Idris Okonjo', 'Your share'],
  ['Profile', 'Europe/Oslo', 'Asia/Kolkata'],
] as const

test('read the account pages as an owner and as a member, also while the platform fails', async () => {
  const { page, app, platform } = await signedInApp()
  // A text may occur more than once on a page, which would make the locator ambiguous without
  // `first`.
  const shown = (text: string) => page.getByRole('main').getByText(text).first().waitFor()
  await openSettings(app, 'Profile')
  await shown('Europe/Oslo')

  platform.faults.add({ kind: 'refuse', status: 429, code: 'rate_limited', path: '/api/desktop/' })
  // Profile was already shown before the fault, yet it has to report the failure like the others.
  for (const [name] of ACCOUNT_PAGES) {
    await goToSettingsPage(page, name)
    await page.getByRole('main').getByRole('alert').waitFor()
  }
  // The loop ended on Profile, so this goes back to a page whose content can be checked after the
  // retry.
  await goToSettingsPage(page, 'Workspace')
  await page.getByRole('main').getByRole('alert').waitFor()
  platform.faults.clear()
  await page.getByRole('button', { name: 'Try again' }).click()
  await shown('Monday')
  // The alert goes and takes the pressed button with it, so the focus must move to the heading.
  await page.locator('h1:focus').waitFor()

  for (const [name, asOwner] of ACCOUNT_PAGES) {
    await goToSettingsPage(page, name)
    await shown(asOwner)
    await page.getByRole('button', { name: 'Open on the web' }).waitFor()
  }
  await expectAccessible(page)

  await page.getByRole('button', { name: 'Sign out' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Sign out' }).click()
  await page.getByLabel('Password').waitFor()
  // The password field above shows that the sign-out is done. Pressed any earlier, the item could
  // still be enabled.
  await expect(app.press('menuItem', 'Settings…')).rejects.toThrow('disabled')

  await signInAs(page, PEOPLE.priya)
  await openSettings(app, 'Profile')
  // The gap in the pattern skips the owner's text. On Profile, 'Asia/Kolkata' is now expected
  // where the owner had 'Europe/Oslo'.
  for (const [name, , asMember] of ACCOUNT_PAGES) {
    await goToSettingsPage(page, name)
    await shown(asMember)
  }
})

test('zoom and theme from the menu outlast a restart, and a theme that cannot be saved goes back', async () => {
  const { app, platform, relaunch } = await signedInApp()
  await app.page.getByRole('navigation', { name: 'Main' }).waitFor()
  // Two steps, one by the item's name and one by its shortcut, which together make the 1.2
  // expected after the restart.
  await app.press('menuItem', 'Zoom In')
  await app.press('menuItem', 'CommandOrControl+Plus')
  await app.press('menuItem', 'Switch to Dark')
  await app.quit()

  const again = await relaunch()
  const { page } = again
  await openSettings(again, 'Appearance')
  await expect.poll(() => page.evaluate(() => devicePixelRatio)).toBeCloseTo(1.2)
  expect(await page.evaluate(() => matchMedia('(prefers-color-scheme: dark)').matches)).toBe(true)
  await expectAccessible(page)

  mkdirSync(join(again.userData, 'settings.json.tmp')) // In the way of every save.
  // The arrow key picks the next theme. Since a folder blocks the file that a save writes first,
  // Dark must be checked again, or the page would show a choice that was never stored.
  await page.getByRole('radio', { name: 'Dark', checked: true }).press('ArrowRight')
  await page.getByRole('alert').getByText("Couldn't save").waitFor()
  await page.getByRole('radio', { name: 'Dark', checked: true }).waitFor()

  await again.press('menuItem', 'Send Feedback')
  const browser = await again.window(`${platform.apiUrl}/feedback`)
  await browser.getByRole('heading', { name: 'feedback' }).waitFor()
})

test('the test notification reports each answer of the system', async () => {
  const { page, app } = await signedInApp()
  await openSettings(app, 'Notifications')
  const answers = [
    ['refused', 'refused the notification'],
    ['unsupported', "doesn't show notifications"],
    ['shown', 'Sent.'],
    ['silent', "didn't say whether"],
  ] as const
  for (const [behavior, message] of answers) {
    // The behaviour has to be set before the button is pressed, as the message depends on it.
    await app.press('notificationBehavior', behavior)
    await page.getByRole('button', { name: 'Send a test' }).click()
    await page.getByRole('status').getByText(message).waitFor()
  }
  await expectAccessible(page)
})
