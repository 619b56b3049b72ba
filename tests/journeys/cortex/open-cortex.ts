import type { Page } from 'playwright-core'

/** Goes to the knowledge base's home, then through the cards with these names. */
export async function openCortex(page: Page, ...places: string[]) {
  await page.getByRole('navigation', { name: 'Main' }).getByRole('button', { name: 'Cortex' }).click()
  await page.getByRole('region', { name: 'Spaces' }).waitFor()
  for (const name of places) {
    await cardOf(page, name).press('Enter') // Quick clicks on cards in one place count as a double click.
    await headingOf(page, name).waitFor()
  }
}

export const cardOf = (page: Page, name: string) =>
  page.getByRole('main').getByRole('button', { name: new RegExp(`^${name} \\d`) })

export const headingOf = (page: Page, name: string) => page.getByRole('heading', { level: 1, name, exact: true })

/** From the home view. Returns the canvas once it has been painted. */
export async function showGraph(page: Page) {
  await page.getByRole('button', { name: 'Graph', exact: true }).click()
  const canvas = page.locator('[role="img"][aria-busy="false"]')
  await canvas.waitFor()
  return canvas
}
