/*
 * Opens pages with Tidewell's data, switches the workspace or the person, and searches everything
 * on show for what should have gone. `LEFT_OPEN` supplies the pages for the switch of workspace,
 * and the loop returns to Tidewell after each. The second half signs out and in again as Priya,
 * and looks at the data served to her instead of the screen.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { button } from '../controls'
import { openDashboard } from '../dashboards/open-dashboard'
import { signInAs } from '../sign-in-as'
import { signedInApp } from '../signed-in-app'
import { openAutomations } from '../tasks/automations'
import { openTable } from '../tasks/task-table'
import { openWorkload } from '../tasks/workload-bars'
import { everythingShown } from './everything-shown'

const HALF_TYPED = 'Not for other eyes'
const PLACE = ['Harbour Hall', 'Main hall'] as const
const TIDEWELL_DATA = /Harbour Hall|Main hall|Idris Cole|late echo/
/**
 * Answers take a minute, so what shows right after a switch can't be a fresh answer from the
 * platform.
 */
const NO_ANSWERS = { kind: 'slow', ms: 60_000, path: '/api' } as const

/** Each leaves something of Tidewell's open, with a text half typed where the page takes one. */
const LEFT_OPEN: Readonly<Record<string, (page: Page) => Promise<unknown>>> = {
  async automations(page) {
    await openAutomations(page, ...PLACE)
    await button(page, 'New automation').click()
    await page.getByRole('textbox', { name: 'Describe the automation' }).fill(HALF_TYPED)
  },
  async workload(page) {
    await openWorkload(page, ...PLACE)
    await button(page, 'Add task').click()
    await page.keyboard.type(HALF_TYPED)
  },
  table: (page) => openTable(page, ...PLACE),
  dashboard: (page) => openDashboard(page, 'Agency cockpits'),
}

test('task pages and dashboards leave nothing behind in another workspace, or for another person', async () => {
  const { page, app, platform } = await signedInApp()
  const { tidewell, quietSchools } = platform.company.workspaces
  async function choose({ id, name }: { readonly id: string; readonly name: string }) {
    await page.evaluate((workspaceId) => vemra.workspace.choose(workspaceId), id)
    // The name in the account button tells that the page has followed the switch. Without this
    // wait, the search could still read the old workspace.
    await page.getByRole('button', { name: /Maren/ }).getByText(name).waitFor()
  }

  for (const [place, leaveOpen] of Object.entries(LEFT_OPEN)) {
    await leaveOpen(page)
    platform.faults.add(NO_ANSWERS)
    await choose(quietSchools)
    const left = new RegExp(`${TIDEWELL_DATA.source}|${HALF_TYPED}`)
    await expect.poll(() => everythingShown(app), { message: place }).not.toMatch(left) // A dialog fades out.
    platform.faults.clear()
    // The faults are cleared first, since the next place needs Tidewell's data to load.
    await choose(tidewell)
  }

  await openDashboard(page, 'Leadership')
  await page.evaluate(() => vemra.auth.signOut())
  await page.getByRole('heading', { name: 'Welcome back' }).waitFor()
  expect(await everythingShown(app)).not.toMatch(TIDEWELL_DATA)
  await signInAs(page, PEOPLE.priya)
  // Asks through the app's own bridge, so this sees figures that a dashboard's page might leave
  // undrawn.
  const served = await page.evaluate(async () => {
    const list = await vemra.dashboards.list()
    if (list.status !== 'ok') throw new Error(list.status)
    const leading = list.dashboards.filter(({ name }) => ['Leadership', 'Pod cockpit'].includes(name))
    const answers = leading.map(({ id }) => vemra.dashboards.get({ dashboardId: id, pageId: null }))
    return JSON.stringify(await Promise.all(answers))
  })
  // Makes sure there is something to search. With no dashboards, `served` would be `[]` and the
  // next check would pass for nothing.
  expect(served).toContain('Leadership')
  // The quotation mark before `margin` limits that word to the start of a JSON string, while the
  // others match anywhere, such as `salar` in both "salary" and "salaries".
  expect(served).not.toMatch(/salar|payroll|"margin|profit/i)
})
