import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { BOARD as TEAM } from '../../../stand_in/platform/dashboards/boards/clients-and-team'
import { openFullReviewCall } from '../calls/open-call'
import { button, press } from '../controls'
import { openDashboard, openPage } from '../dashboards/open-dashboard'
import { signedInApp } from '../signed-in-app'
import { openList, rowTitle, taskRow } from '../tasks/list-rows'
import { openTasks } from '../tasks/spaces-tree'
import { figure, openOverview, openTable } from '../tasks/task-table'
import { bar } from '../tasks/workload-bars'

const TODO = 'Write up the price of the panels, with the fitting'
const CLIENT = 'Harbour Hall'
const LIST = 'Rehearsal rooms'

test('a call’s to-do is planned with the keyboard in a small window, and every figure agrees about it', async () => {
  const { page, platform } = await signedInApp()
  await page.setViewportSize({ width: 960, height: 600 })
  const noorsTasks = tasksOf(page, 'Noor Haddad')
  await openTeam(page)
  const tasksBefore = Number(await noorsTasks.innerText())

  await openFullReviewCall(page)
  for (const name of ['Add to a list', LIST, 'Add to-dos']) await button(page, name).press('Enter')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await openList(page, CLIENT, LIST)
  await rowTitle(page, TODO).waitFor()

  await button(page, 'Automate').press('Enter')
  await button(page, 'New automation').press('Enter')
  await chooseStep(page, 'Trigger', 'status')
  await chooseStep(page, 'New action', 'priority')
  await button(page, 'Priority *').press('Enter')
  await press(page, 'Home', 'ArrowDown', 'Enter')
  platform.faults.add({ kind: 'lose', method: 'POST', path: '/api/desktop/tasks/task-automations', times: 1 })
  await button(page, 'Create automation').press('Enter')
  await page.getByText('Automation created').first().waitFor({ state: 'attached' }) // It was, as the rules tell.
  await press(page, 'Escape')
  await button(taskRow(page, TODO), /^Status: /).press('Enter')
  await page.keyboard.type('In progress\n')
  await button(taskRow(page, TODO), 'Priority: High').waitFor()
  const count = Number.parseInt(await page.getByText(/^\d+ tasks$/).innerText(), 10)

  await button(page, 'Workload').press('Enter')
  await button(page, /^No date, /).press('Enter')
  platform.faults.add({ kind: 'slow', ms: 1000, method: 'PATCH' })
  await button(page, `Due this week: ${TODO}`).press('Enter')
  await press(page, 'Escape')
  await bar(page, TODO).press('Space') // It is still being saved, and can't be picked up yet.
  expect(await page.getByRole('dialog', { name: TODO }).count()).toBe(0)
  await bar(page, TODO).and(page.locator(':not([aria-busy])')).focus()
  await press(page, 'Space', 'ArrowDown', 'Space')
  await page.getByText(/^Moved to Noor Haddad/).waitFor()

  const table = await openTable(page)
  const rows = table.locator('tbody').getByRole('row')
  await rows.filter({ hasText: TODO }).getByText('Noor Haddad').waitFor()
  expect(await rows.count()).toBe(count)
  await openOverview(page, CLIENT)
  await page.getByRole('row', { name: LIST }).getByText(`/${count}`).waitFor()

  platform.faults.add({ kind: 'drop', path: '/api/desktop/tasks', method: 'GET' })
  await openTasks(page, 'Projects') // On the tab that was open.
  await page.getByText('The Overview couldn’t be loaded').waitFor()
  platform.faults.clear()
  await button(page, 'Try again').press('Enter')
  const open = await figure(page, 'Open').innerText()
  expect(await page.evaluate(() => document.activeElement === document.body)).toBe(false)

  await openDashboard(page, 'Company overview')
  await page.getByRole('region', { name: `Workload by status, ${open} items` }).waitFor()
  await openTeam(page)
  await expect.poll(() => noorsTasks.innerText()).toBe(`${tasksBefore + 1}`) // The kept figure shows first.
  await openDashboard(page, 'Leadership')
  const names = page.getByRole('region', { name: 'Clients', exact: true }).getByLabel('Client name')
  expect(await names.evaluateAll((all) => all.map((name) => Reflect.get(name, 'value')))).toContain(CLIENT)
})

/** Opens the picker, searches, and takes the first that is found. */
async function chooseStep(page: Page, picker: string, search: string) {
  await button(page, picker).press('Enter')
  await press(page, 'Tab')
  await page.keyboard.type(search)
  await press(page, 'ArrowDown', 'Enter')
}

async function openTeam(page: Page) {
  await openDashboard(page, TEAM.name)
  await openPage(page, TEAM, 'Team')
}

function tasksOf(page: Page, person: string) {
  const row = page.locator('[data-card-anchor="Tasks by person"]').getByRole('row', { name: person })
  return row.getByRole('cell').nth(1)
}
