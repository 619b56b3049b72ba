import type { Page } from 'playwright-core'
import { openTasks } from './spaces-tree'

export const rowTitle = (page: Page, title: string) =>
  page.locator('[data-task-title]').getByText(title, { exact: true })

export const taskRow = (page: Page, title: string) =>
  page.locator('[data-task-id]').filter({ has: rowTitle(page, title) })

/** Opens a place of the tree, and waits for its own first row: those of the place before stay while it loads. */
export async function openList(page: Page, ...places: string[]) {
  await openTasks(page, ...places)
  await page.locator('[data-view-area][aria-busy="false"] [data-task-id]').first().waitFor()
}
