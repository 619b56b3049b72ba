import type { Page } from 'playwright-core'

/** Opens the newest call with this title, scrolling down the list to find it. */
export async function openCall(page: Page, title: string) {
  await page.getByRole('button', { name: 'Calls', exact: true }).click()
  const card = page.getByRole('article').getByRole('button', { name: title, exact: true }).first()
  await page.getByRole('article').first().hover()
  for (let step = 0; step < 20 && (await card.count()) === 0; step += 1) {
    await page.mouse.wheel(0, 400)
    await page.waitForTimeout(50)
  }
  await card.click()
  await page.getByRole('heading', { name: 'Recording', exact: true }).waitFor()
}
