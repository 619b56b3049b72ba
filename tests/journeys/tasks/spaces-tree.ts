import type { Locator, Page } from 'playwright-core'

export const treeRow = (page: Page, name: string) => page.getByRole('treeitem', { name, exact: true })

/** The first, because a brief's title may repeat the name. */
export const placeTitle = (page: Page, name: string) =>
  page.getByRole('heading', { level: 1, name, exact: true }).first()

/** Goes to the tasks area, and clicks down the tree: `openTasks(page, 'Harbour Hall', 'Main hall')`. */
export async function openTasks(page: Page, ...places: string[]) {
  await page.getByRole('button', { name: 'Tasks', exact: true }).click()
  await page.getByRole('tree').waitFor()
  for (const name of places) {
    await treeRow(page, name).getByRole('button', { name, exact: true }).click()
    await placeTitle(page, name).waitFor()
  }
}

/** Presses one of the buttons that show while the pointer is on a row. */
export async function pressRowTool(page: Page, rowName: string, tool: string) {
  await treeRow(page, rowName).hover()
  await treeRow(page, rowName).getByRole('button', { name: tool }).click()
}

/** Picks a row up and holds it over another. */
export async function dragOver(page: Page, row: Locator, target: Locator) {
  await row.hover()
  await page.mouse.down()
  const box = await target.boundingBox()
  if (!box) throw new Error('The target is not on the screen')
  await page.mouse.move(box.x + box.width / 2, box.y + box.height / 2, { steps: 8 })
  await target.and(page.locator('[data-drop-target]')).waitFor()
}
