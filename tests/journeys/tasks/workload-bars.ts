/*
 * Opens the workload of a place, in its present or its earlier form, and finds bars there by their
 * task's name. Both ways in return only when the workload is on the screen.
 */
import type { Page } from 'playwright-core'
import type { Platform } from '../../../stand_in/platform/start-platform'
import { button } from '../controls'
import { openTasks } from './spaces-tree'

/** A task's bar in the planner. */
export const bar = (page: Page, title: string) =>
  page.getByTestId('workload-bar').and(page.getByRole('button', { name: title }))

export async function openWorkload(page: Page, ...places: string[]) {
  await openTasks(page, ...places)
  await button(page, 'Workload').click()
  await page.getByTestId('workload-bar').first().waitFor()
}

/** Quiet Schools still has the earlier page. */
export async function openEarlierWorkload(page: Page, platform: Platform) {
  await page.evaluate((id) => vemra.workspace.choose(id), platform.company.workspaces.quietSchools.id)
  // The new workspace has to show in the account button first, or Schools would be looked for in
  // the old one.
  await page.getByRole('button', { name: /Maren/ }).getByText('Quiet Schools').waitFor()
  await openTasks(page, 'Schools')
  await button(page, 'Workload').click()
  await page.getByRole('table', { name: 'Workload grid' }).waitFor()
}
