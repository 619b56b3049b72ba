import type { Page } from 'playwright-core'

/** Opens the newest call with this title, scrolling down the list to find it. */
export async function openCall(page: Page, title: string) {
  await page.getByRole('navigation', { name: 'Main' }).getByRole('button', { name: 'Calls' }).click()
  const card = page.getByRole('article').getByRole('button', { name: title, exact: true }).first()
  await page.getByRole('article').first().waitFor()
  const list = page.locator('[data-calls-scroll]')
  async function isInList() {
    // On a busy machine the rows follow a moment after the list was scrolled.
    await page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve))))
    return (await card.count()) > 0
  }
  for (let step = 0; step < 20 && !(await isInList()); step += 1) await list.evaluate((box) => box.scrollBy(0, 400))
  await card.click()
  await page.getByRole('heading', { name: 'Recording', exact: true }).waitFor()
}

/** Opens the call whose notes hold every kind of item, and waits for its to-dos. */
export async function openFullReviewCall(page: Page) {
  await openCall(page, 'Harbour Hall: the echo from the balcony')
  await page.getByRole('tab', { name: /^To-dos/, selected: true }).waitFor()
}

export async function chooseFromCallMenu(page: Page, item: string) {
  await page.getByRole('button', { name: 'More actions for this call' }).click()
  await page.getByRole('menuitem', { name: item }).click()
}

/** Opens the ask panel of the call on screen, and waits until its conversation has been read. */
export async function openAsk(page: Page) {
  await page.getByRole('button', { name: 'Ask about this call' }).click()
  await page.locator('[role=log][aria-busy=false]').waitFor()
}

export async function askQuestion(page: Page, question: string) {
  await page.getByRole('textbox', { name: 'Your question' }).fill(question)
  await page.keyboard.press('Enter')
}
