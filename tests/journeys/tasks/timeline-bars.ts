/*
 * Opens the timeline and gives tests the means to find a bar, measure it and drag it by a number
 * of pixels.
 */
import type { Locator, Page } from 'playwright-core'
import { openTasks } from './spaces-tree'

export const bar = (page: Page, taskId: string) => page.locator(`[data-timeline-bar="${taskId}"]`)

export async function openTimeline(page: Page, ...places: string[]) {
  await openTasks(page, ...places)
  await page.getByRole('button', { name: 'Timeline', exact: true }).click()
  // Bars count only under a part that is no longer busy.
  await page.locator('[aria-busy="false"] [data-timeline-bar]').first().waitFor()
}

export async function boxOf(element: Locator) {
  const box = await element.boundingBox()
  if (!box) throw new Error('The element is not on the screen')
  return { ...box, middleX: box.x + box.width / 2, middleY: box.y + box.height / 2 }
}

export async function dragSideways(page: Page, x: number, y: number, byPx: number) {
  await page.mouse.move(x, y)
  await page.mouse.down()
  // Moves in three steps, so the page sees a drag under way and not a single jump.
  await page.mouse.move(x + byPx, y, { steps: 3 })
  await page.mouse.up()
}
