import type { Page } from 'playwright-core'

/** The panel of the task with this title. */
export const taskPanel = (page: Page, title: string) => page.getByRole('region', { name: title, exact: true })

/** Opens a task of the shown space through the search, and waits for its detail. */
export async function findTask(page: Page, title: string) {
  await page.locator('[data-tools-row]').getByRole('button', { name: 'Search', exact: true }).click()
  await page.getByRole('combobox', { name: 'Search tasks' }).fill(title)
  await page.getByRole('option', { name: title }).first().click()
  const panel = taskPanel(page, title)
  await panel.getByRole('region', { name: 'Time tracked' }).waitFor()
  return panel
}
