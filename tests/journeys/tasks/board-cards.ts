import type { Locator, Page } from 'playwright-core'
import { openTasks } from './spaces-tree'

export const column = (page: Page, statusKey: string) => page.locator(`section[data-column-key="${statusKey}"]`)

export const titlesIn = (within: Page | Locator) => within.locator('[data-task-title]').allTextContents()

/** Opens a place of the tree on its board, and waits for the first card. */
export async function openBoard(page: Page, ...places: string[]) {
  await openTasks(page, ...places)
  await page.getByRole('button', { name: 'Board', exact: true }).click()
  await page.locator('[aria-busy="false"] [data-board-scroll] [data-task-id]').first().waitFor()
}

/** Picks something up with the mouse, and holds it over a point of the target, given as shares of its box. */
export async function holdOver(handle: Locator, target: Locator, { x = 0.5, y = 0.5 } = {}) {
  const page = handle.page()
  await handle.hover()
  await page.mouse.down()
  const box = await target.boundingBox()
  if (!box) throw new Error('The target is not on the screen')
  await page.mouse.move(box.x + box.width * x, box.y + box.height * y, { steps: 8 })
  await page.locator('[data-moving-copy]').waitFor({ state: 'attached' })
}
