import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { button, expectFocusOn, press } from '../controls'
import { areaEntry } from '../inbox/open-inbox'
import { signedInApp } from '../signed-in-app'
import { expectTasksAccessible } from './expect-tasks-accessible'
import { openTasks, placeTitle, treeRow } from './spaces-tree'

const tab = (page: Page, name: string) => page.getByRole('navigation', { name: 'Views' }).getByRole('link', { name })
const currentTab = (page: Page) =>
  page.getByRole('navigation', { name: 'Views' }).locator('[aria-current="page"]').textContent()
const openMenu = (page: Page, name: string) => tab(page, name).press('Shift+F10')
const told = (page: Page, text: string | RegExp) => page.getByText(text).first().waitFor({ state: 'attached' })

test('a board view is made, renamed, opened again and deleted by keyboard alone', async () => {
  const { page, app, relaunch } = await signedInApp()
  await openTasks(page, 'Projects')

  await button(page, 'New view').press('Enter')
  await expectFocusOn(page.getByRole('searchbox', { name: 'Search view types' }))
  await expectTasksAccessible(page)
  await press(page, 'Tab', 'ArrowRight', 'Enter')
  await told(page, 'View created')
  await expect.poll(() => currentTab(page)).toBe('Board view')
  await expectFocusOn(button(page, 'New view'))

  await openMenu(page, 'Board view')
  await press(page, 'Enter')
  await page.getByRole('dialog', { name: 'Rename view' }).waitFor()
  await page.keyboard.type('Everything')
  await press(page, 'Enter')
  await told(page, 'View renamed to "Everything"')
  await expectFocusOn(tab(page, 'Everything'))

  await areaEntry(page, 'Inbox').press('Enter')
  await button(page, 'Tasks').press('Enter')
  await expect.poll(() => currentTab(page)).toBe('Everything')

  await app.quit()
  const { page: later } = await relaunch()
  await openTasks(later)
  await expect.poll(() => currentTab(later)).toBe('Everything')
  await openMenu(later, 'Everything')
  await press(later, 'End', 'Enter')
  await later.getByRole('dialog', { name: 'Delete view "Everything"?' }).waitFor()
  await press(later, 'Enter')
  await tab(later, 'Everything').waitFor({ state: 'detached' })
  await expect.poll(() => currentTab(later)).toBe('Board')
  await expectFocusOn(button(later, 'Board'))
})

test('a saved board view shows its filters, and gives them up with its tab', async () => {
  const { page } = await signedInApp()
  await openTasks(page, 'Projects')
  await tab(page, 'Late with Idris').click()
  await button(page, 'Quick filter, 2 set').waitFor()
  await button(page, 'Board').click()
  await button(page, 'Quick filter').waitFor()
})

test('a repeating task opens in its list with its panel, and the page of recurring work survives a restart', async () => {
  const { page, app, platform, relaunch } = await signedInApp()
  await openTasks(page)
  await button(page, 'Recurring tasks').click()
  await page.getByRole('table', { name: 'Agent schedules' }).waitFor()
  await expectTasksAccessible(page)

  platform.faults.add({ kind: 'lose', method: 'PATCH', path: '/api/desktop/tasks/inbox', times: 1 })
  const cadence = page.getByRole('combobox', { name: 'Change cadence for Survey' })
  await cadence.click()
  await page.getByRole('option', { name: 'Monthly' }).click()
  await told(page, /cadence of Survey may or may not have been changed/)
  // It was, as the page reads at once.
  await expect.poll(() => cadence.textContent()).toBe('Monthly')

  await app.quit()
  const { page: later } = await relaunch()
  await later.getByRole('button', { name: 'Tasks', exact: true }).click()
  await later.getByRole('link', { name: 'Calibrate the sound level meters' }).click()
  await placeTitle(later, 'Instruments').waitFor()
  await later.getByRole('textbox', { name: 'Task name' }).first().waitFor()
  await treeRow(later, 'Projects').waitFor()
})

test('an older platform and a lost connection leave every page with a way on', async () => {
  const { page, platform } = await signedInApp()
  await openTasks(page, 'Harbour Hall', 'Main hall')
  platform.faults.add({ kind: 'missing', path: '/api/desktop/tasks/forms' })
  await button(page, 'Forms').click()
  await page.getByText('Forms aren’t available here yet').waitFor()
  platform.faults.clear()
  platform.faults.add({ kind: 'refuse', status: 500, code: 'broken', path: '/api/desktop/tasks/recurring-tasks' })
  await button(page, 'Recurring tasks').click()
  await page.getByText('Recurring tasks couldn’t be loaded').waitFor()
  platform.faults.clear()
  await button(page, 'Try again').click()
  await page.getByRole('table', { name: 'Agent schedules' }).waitFor()
})
