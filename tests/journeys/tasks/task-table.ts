import type { Locator, Page } from 'playwright-core'
import { button } from '../controls'
import { openTasks } from './spaces-tree'

/** Goes to a place and makes a view of the type Table there, which opens. */
export async function openTable(page: Page, ...places: string[]): Promise<Locator> {
  await openTasks(page, ...places)
  await button(page, 'New view').click()
  await page.getByRole('option', { name: 'Table' }).click()
  const table = page.getByRole('table', { name: 'Tasks', exact: true })
  await table.waitFor()
  return table
}

export async function openOverview(page: Page, ...places: string[]) {
  await openTasks(page, ...places)
  await button(page, 'Overview').click()
  await page.getByRole('region', { name: 'At a glance' }).waitFor()
}

/** A figure of the at-a-glance card. */
export const figure = (page: Page, name: string) =>
  page.locator('dl > div', { has: page.getByText(name, { exact: true }) }).locator('dd')
