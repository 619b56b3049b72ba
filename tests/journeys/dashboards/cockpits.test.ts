/*
 * Walks through the agency and pod cockpits as two different people, and checks that choices,
 * typed values and focus outlive tab changes, late answers and a narrower window. The pod test
 * also works on the platform behind the app: it changes a figure there and slows the answer, so
 * that fresh data arrives in the middle of an edit. Figures are compared with what the page showed
 * earlier in the same test rather than with fixed amounts.
 */
import type { Locator } from 'playwright-core'
import { expect, test } from 'vitest'
import { runCommand } from '../../../stand_in/platform/commands'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { expectAccessible } from '../expect-accessible'
import { areaEntry } from '../inbox/open-inbox'
import { signInAs } from '../sign-in-as'
import { signedInApp, signedOutApp } from '../signed-in-app'
import { openDashboard } from './open-dashboard'

test('the capacity cockpit stays as it was left, and role performance says where to look', async () => {
  const { page } = await signedInApp()
  await openDashboard(page, 'Agency cockpits')
  const table = page.getByRole('table', { name: 'Client' })
  // Counting starts at 0, so 1 skips the header row. The locator is resolved again on each use,
  // and so reads whichever client is on top after sorting.
  const firstClient = table.getByRole('row').nth(1)
  const highest = await firstClient.textContent()
  await page.getByRole('button', { name: 'Sorted by margin, highest first' }).click()
  expect(await firstClient.textContent()).not.toBe(highest)
  await page.getByRole('radio', { name: 'Person' }).click()
  await page.getByRole('button', { name: PEOPLE.noor.name, exact: true }).click()
  await page.getByText('Open this dashboard in Vemra on the web to see it.').waitFor()
  await expectAccessible(page)
  await page.getByRole('tab', { name: 'Value' }).click()
  await page.getByRole('button', { name: PEOPLE.noor.name, exact: true }).waitFor()
  await page.getByRole('radio', { name: 'Client' }).click()
  // The button's name carries the sort order, so finding it under this name shows that lowest
  // first outlived the change of grouping and of tab.
  await page.getByRole('button', { name: 'Sorted by margin, lowest first' }).waitFor()
})

test('somebody who doesn’t lead the company finds revenue alone', async () => {
  const { page } = await signedOutApp()
  await signInAs(page, PEOPLE.priya)
  await openDashboard(page, 'Agency cockpits')
  // The count below doesn't wait, and an empty page would also give 0. A client's row has to be
  // there first.
  await page.getByRole('table', { name: 'Client' }).getByText('Harbour Hall').waitFor()
  expect(await page.getByText(/Labor|Profit|Margin/).count()).toBe(0)
})

test('an assumption changes every figure on the page, and stays while the sheet brings others', async () => {
  const { page, platform } = await signedInApp()
  await openDashboard(page, 'Pod cockpit')
  const margin = page.locator('[data-kpi="operating"]')
  const before = await margin.textContent()

  // The page shows what it kept, and a slow answer comes while somebody types.
  await areaEntry(page, 'Calls').click()
  runCommand('pod software 2000', platform)
  // Has to be in place before the dashboard is opened again, so that its request is the one held
  // back for five seconds.
  platform.faults.add({ kind: 'slow', ms: 5000, path: '/api/desktop/dashboards/' })
  await openDashboard(page, 'Pod cockpit')
  await page.getByRole('button', { name: 'Assumptions' }).click()
  const rate = page.getByRole('textbox', { name: 'Agent rate' })
  const software = page.getByRole('textbox', { name: 'Software and tools' })
  await rate.fill('120')
  await expect.poll(() => margin.textContent()).not.toBe(before)
  await expectAccessible(page)
  // The new software cost is the sign that the slow answer has arrived. Only after it does the
  // next check prove that the answer left the typed rate and the focus alone.
  await expect.poll(() => software.inputValue()).toBe('2,000')
  expect([await rate.inputValue(), await hasFocus(rate)]).toEqual(['120', true])

  // The narrowest window keeps the page's width, and what was typed.
  await page.setViewportSize({ width: 960, height: 640 })
  const target = page.getByRole('region', { name: 'Revenue target' })
  await expect.poll(async () => (await target.boundingBox())?.width).toBeGreaterThan(500)
  expect([await rate.inputValue(), await hasFocus(rate)]).toEqual(['120', true])

  await page.getByRole('button', { name: 'Reset to the sheet' }).click()
  // Reset drops the typed 120 and brings back the rate of 12.
  expect(await rate.inputValue()).toBe('12')
  await page.getByRole('button', { name: 'Close' }).click()
  await expect.poll(() => hasFocus(page.getByRole('button', { name: 'Assumptions' }))).toBe(true)
})

/**
 * Compares inside the page, where activeElement lives. It stands below the tests that use it,
 * which works because their bodies run after the module has been evaluated.
 */
const hasFocus = (control: Locator) => control.evaluate((element) => element === document.activeElement)
