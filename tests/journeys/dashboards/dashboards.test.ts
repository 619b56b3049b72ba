/*
 * Covers the list of dashboards and what happens to it when the platform fails. The first test
 * renames and deletes by keyboard, checking after each step where focus went, since the next key
 * goes there. The other two put faults on the platform's dashboards path: answers that get lost,
 * and a connection that drops. Those faults stay until they are cleared, so the order of adding,
 * acting and clearing decides what the app gets to see.
 */
import { expect, test } from 'vitest'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { button, expectFocusOn, press } from '../controls'
import { expectAccessible } from '../expect-accessible'
import { areaEntry } from '../inbox/open-inbox'
import { signInAs } from '../sign-in-as'
import { signedInApp, signedOutApp } from '../signed-in-app'
import { dashboardsColumn, openDashboard } from './open-dashboard'

test('with one workspace and by keyboard alone: a second page, a new name, and a deletion', async () => {
  const { page } = await signedOutApp()
  await signInAs(page, PEOPLE.priya)
  const column = dashboardsColumn(page)
  await areaEntry(page, 'Dashboards').press('Enter')
  await button(column, 'Client visits').press('Enter')
  const tabs = page.getByRole('navigation', { name: 'Pages' })
  await button(tabs, 'Next month').press('Enter')
  await page.getByText('Visits planned').first().waitFor()
  await expectFocusOn(button(tabs, 'Next month'))

  await button(column, 'Client visits actions').press('Enter')
  await press(page, 'Enter')
  // The keys that follow go to whatever has focus, so this has to hold before the name is typed.
  await expectFocusOn(page.getByRole('textbox', { name: 'Name' }))
  await page.keyboard.type('Visits')
  await press(page, 'Enter')
  await page.getByRole('heading', { name: 'Visits', level: 1 }).waitFor()
  await expectFocusOn(button(column, 'Visits actions'))

  // Focus is still on the actions button. Enter opens its menu, ArrowUp goes from the first item
  // round to the last, and Enter chooses deletion.
  await press(page, 'Enter', 'ArrowUp', 'Enter')
  await expectAccessible(page)
  await expectFocusOn(button(page, 'Cancel'))
  // Cancel has the focus when the question opens, so a stray Enter deletes nothing. Confirming
  // takes a Tab first.
  await press(page, 'Tab', 'Enter')
  await page.getByRole('heading', { name: 'Home' }).waitFor()
  await expectFocusOn(button(column, 'Home'))
  await button(column, 'Visits').waitFor({ state: 'detached' })
})

test('a lost answer is neither a success nor a failure until the list says which', async () => {
  const { page, platform } = await signedInApp()
  await openDashboard(page, 'Weekly figures')
  // The list of dashboards is longer than the window. Only the list may scroll.
  expect(await page.evaluate(() => document.documentElement.scrollHeight - innerHeight)).toBe(0)
  // The smallest window with a large text size: the buttons leave room for the dashboard's name.
  const size = page.viewportSize()
  await page.setViewportSize({ width: 700, height: 600 })
  const title = page.getByRole('heading', { name: 'Weekly figures', level: 1 })
  // A difference of 0 means that the whole name fits. A name cut short would have a scrollWidth
  // above its clientWidth.
  await expect.poll(() => title.evaluate((heading) => heading.scrollWidth - heading.clientWidth)).toBe(0)
  if (size) await page.setViewportSize(size)

  const name = page.getByRole('textbox', { name: 'Name' })
  const rename = async (current: string) => {
    await button(dashboardsColumn(page), `${current} actions`).click()
    await page.getByRole('menuitem', { name: 'Rename' }).click()
  }
  const path = '/api/desktop/dashboards'

  await rename('Weekly figures')
  // Only answers to PATCH are lost. The list can still be read, and it shows the new name, so the
  // rename counts as done without a second try.
  platform.faults.add({ kind: 'lose', method: 'PATCH', path })
  await name.fill('Our week')
  await button(page, 'Save').click()
  await page.getByRole('heading', { name: 'Our week', level: 1 }).waitFor()

  await rename('Our week')
  // With no method given, the fault covers reading the list as well. The app can't find out what
  // happened, and has to say that the rename may have gone through.
  platform.faults.add({ kind: 'lose', path })
  await name.fill('Figures')
  await button(page, 'Save').click()
  await page.getByText('The dashboard may have been renamed.').waitFor()
  platform.faults.clear()
  await name.fill('Our week')
  await button(page, 'Try again').click()
  await name.waitFor({ state: 'detached' })
  // Leaving and opening the dashboard by its new name shows that the name holds beyond the dialog.
  await areaEntry(page, 'Calls').click()
  await openDashboard(page, 'Our week')
})

test('without the platform a dashboard seen before still shows, and says that it is not fresh', async () => {
  const { page, platform } = await signedInApp()
  await openDashboard(page, 'Weekly figures')
  await areaEntry(page, 'Calls').click()
  // Added only after the dashboard has been seen and left: without the earlier visit there would
  // be nothing to show while the connection is down.
  platform.faults.add({ kind: 'drop', path: '/api/desktop/dashboards' })
  await areaEntry(page, 'Dashboards').click()
  await page.getByText('Couldn’t refresh your dashboards.').waitFor()
  await button(dashboardsColumn(page), 'Weekly figures').click()
  await page.getByText('Couldn’t refresh this dashboard.').waitFor()
  expect(await page.getByText('Surveys done').first().isVisible()).toBe(true)
  platform.faults.clear()
  await button(page, 'Try again').press('Enter')
  await page.getByText('Couldn’t refresh this dashboard.').waitFor({ state: 'detached' })
  // The button that was pressed goes away with the notice. Focus has to move somewhere useful and
  // not fall back to the body.
  expect(await page.evaluate(() => document.activeElement === document.body)).toBe(false)
})
