/*
 * Opens a pane from the Company page of Cortex, and waits for its heading so that callers can go
 * on at once.
 */
import type { Page } from 'playwright-core'
import { headingOf, openCortex } from '../cortex/open-cortex'

type PaneName = 'Agent memory' | 'Brand Kit'

export async function openPane(page: Page, name: PaneName) {
  await openCortex(page, 'Company')
  await openListedPane(page, name)
}

/** Leaves the pane and comes back, so that it shows what the platform has. */
export async function reopenPane(page: Page, name: PaneName) {
  await page.getByRole('navigation', { name: 'Breadcrumb' }).getByRole('button', { name: 'Company' }).click()
  await openListedPane(page, name)
}

async function openListedPane(page: Page, name: PaneName) {
  // Only the start of the button's name is matched, as more text may follow the pane's name.
  await page
    .getByRole('main')
    .getByRole('button', { name: new RegExp(`^${name}`) })
    .click()
  await headingOf(page, name).waitFor()
}
