import type { Page } from 'playwright-core'

export const QUESTION = 'Which lots of the Galway tender should we bid for?'

export const areaEntry = (page: Page, name: string) =>
  page.getByRole('navigation', { name: 'Main' }).getByRole('button', { name })

export const viewEntry = (page: Page, name: string) =>
  page.getByRole('navigation', { name: 'Inbox views' }).getByRole('button', { name })

export const openerOf = (page: Page, title: string) => page.getByRole('button', { name: title, exact: true })

/** Waits for the items and the tasks. */
export async function openInbox(page: Page) {
  await areaEntry(page, 'Inbox').click()
  await page.getByRole('list', { name: 'Needs you' }).waitFor()
  await page
    .getByRole('button', { name: /^Mark done/ })
    .first()
    .waitFor()
}

/** Opens the e-mail box, and in it the draft to this person. */
export async function openEmailTo(page: Page, name: string) {
  await areaEntry(page, 'Inbox').click()
  await page.getByRole('tab', { name: 'Email' }).click()
  await page.getByRole('list', { name: 'Email' }).getByRole('button', { name }).click()
}

export async function openMyWork(page: Page) {
  await areaEntry(page, 'Inbox').click()
  await page.getByRole('tab', { name: 'My work' }).click()
  await page
    .getByRole('tabpanel', { name: /^Open \d/ })
    .and(page.locator('[aria-busy="false"]'))
    .waitFor()
}
