import type { Page } from 'playwright-core'
import type { Board } from '../../../stand_in/platform/dashboards/board'
import { button } from '../controls'
import { areaEntry } from '../inbox/open-inbox'

export const BOARDS_FOLDER = 'stand_in/platform/dashboards/boards'

export const dashboardsColumn = (page: Page) => page.getByRole('navigation', { name: 'Dashboards' })
const pageTabs = (page: Page) => page.getByRole('navigation', { name: 'Pages' })

/** Opens a dashboard from the column, and waits for its first page. */
export async function openDashboard(page: Page, name: string) {
  await areaEntry(page, 'Dashboards').click()
  await dashboardsColumn(page).getByRole('button', { name }).first().click()
  await page.getByRole('heading', { name, level: 1 }).waitFor()
  await pageDrawn(page)
}

/** Shows one page of the open dashboard. */
export async function openPage(page: Page, { pages }: Board, name: string) {
  if (pages.length > 1) await button(pageTabs(page), name).click()
  await pageDrawn(page)
}

/** Waits until nothing in the main content is a skeleton any more. */
async function pageDrawn(page: Page) {
  await page.waitForFunction(() => !document.querySelector('main [data-skeleton-bone]'))
}
