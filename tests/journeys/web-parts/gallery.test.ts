/*
 * Opens sections of the app's gallery while signed out, and tries what they hold by keyboard: a
 * wide table, a link and a calendar.
 */
import { expect, test } from 'vitest'
import { expectAccessible } from '../expect-accessible'
import { signedOutApp } from '../signed-in-app'

test('a wide table scrolls by keyboard, the calendar turns, and a path opens in the browser', async () => {
  const { page, app, platform } = await signedOutApp()
  async function showSection(name: string) {
    // Changing the hash this way loads nothing. The reload makes the app start at the section.
    await page.evaluate((hash) => history.replaceState(null, '', hash), `#gallery/${name}`)
    await page.reload()
  }

  await showSection('chat-markdown')
  await page.getByRole('link', { name: 'the standard' }).focus()
  // From the link, Tab must reach the table's own scroll area. Its `scrollLeft` is then read from
  // the focused element.
  await page.keyboard.press('Tab')
  await page.keyboard.press('ArrowRight')
  await expect.poll(() => page.evaluate(() => document.activeElement?.scrollLeft)).toBeGreaterThan(0)

  await page.getByRole('link', { name: 'Open Billing' }).press('Enter')
  expect(await app.takeRecorded('shell.openExternal')).toEqual([`${platform.apiUrl}/settings/billing`])
  await expectAccessible(page)

  await showSection('kit/dates')
  await page.getByRole('button', { name: 'Next month' }).press('Enter')
  await page.getByRole('grid', { name: 'May 2026' }).waitFor()

  await expectAccessible(page)
})
