/*
 * Compares the daily revenue board with figures computed from the same platform the app talks to,
 * tab by tab. It then tries the one button in the panel and the link to the sheet, and finally
 * narrows the window and goes through a page that can't be read and back to one that can.
 */
import { expect, test } from 'vitest'
import { BOARD } from '../../../stand_in/platform/dashboards/boards/daily-revenue'
import { dailyRevenue } from '../../../stand_in/platform/dashboards/shop/shop-daily-revenue'
import { expectAccessible } from '../expect-accessible'
import { signedInApp } from '../signed-in-app'
import { openDashboard, openPage } from './open-dashboard'

test('both tabs of the daily revenue board say where the sheet is off, and nothing on it offers a change', async () => {
  const { page, app, platform } = await signedInApp()
  await openDashboard(page, BOARD.name)
  const { view } = dailyRevenue(platform)
  const tab = (name: string) => page.getByRole('tab', { name })

  for (const [name, sections] of [
    ['Today', view.today],
    ['Start of the month', view.startOfMonth],
  ] as const) {
    await tab(name).press('Enter')
    const panel = page.getByRole('tabpanel', { name })
    // Only the first section's chip is compared. An offBy of -1234.5 gives "Sheet is off
    // €1,234.50", as the sign is dropped; 0 or no value gives "Sheet agrees".
    const { offBy } = sections[0]?.chip ?? {}
    const chip = offBy
      ? `Sheet is off €${Math.abs(offBy).toLocaleString('en-US', { minimumFractionDigits: 2 })}`
      : 'Sheet agrees'
    await panel.getByText(chip).waitFor()
    await expectAccessible(page)
  }

  const add = page.getByRole('tabpanel').getByRole('button', { name: 'Add from inbox' })
  await add.focus()
  await page.getByText('No inbox is connected to this board.').waitFor()
  await add.press('Enter')
  // The one button left is the one just pressed, so Enter brought no further control into the
  // panel.
  expect(await page.getByRole('tabpanel').getByRole('button').count()).toBe(1)
  await page.getByRole('link', { name: 'daily report sheet' }).press('Enter')
  await expect
    .poll(async () => String(await app.takeRecorded('shell.openExternal')))
    .toBe('https://docs.google.com/spreadsheets/d/tidewell-daily-report/edit')

  await page.setViewportSize({ width: 960, height: 700 })
  expect(await page.evaluate(() => document.querySelector('main')?.scrollWidth)).toBeLessThanOrEqual(960)
  await openPage(page, BOARD, 'Unreadable')
  await page.getByText('The daily revenue board couldn’t be read.').waitFor()
  await openPage(page, BOARD, 'Month')
  await tab('Today').waitFor()
})
