import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { expectAccessible } from '../expect-accessible'
import { signedInApp } from '../signed-in-app'
import { openDashboard } from './open-dashboard'

/** Whether two charts stand on one line. */
async function standSideBySide(page: Page): Promise<boolean> {
  const [sales, channels] = await Promise.all(
    ['sales-by-day', 'channels'].map((id) => page.locator(`[data-card-anchor="${id}"]`).boundingBox()),
  )
  return sales?.y === channels?.y
}

test('a board follows the width that it has, and a chart opens large from the keyboard', async () => {
  const { page } = await signedInApp()
  await page.setViewportSize({ width: 1400, height: 900 })
  await openDashboard(page, 'Web shop')
  await expect.poll(() => standSideBySide(page)).toBe(true)
  // The window would be wide enough for both, but the column of dashboards takes its part.
  await page.setViewportSize({ width: 900, height: 900 })
  await expect.poll(() => standSideBySide(page)).toBe(false)
  await expectAccessible(page)

  const open = page.getByRole('button', { name: 'Open Sales by day' })
  await open.focus()
  await page.keyboard.press('Enter')
  await page.getByRole('dialog', { name: 'Sales by day' }).getByText('Total over range').waitFor()
  await expectAccessible(page)
  await page.keyboard.press('Escape')
  await expect.poll(() => open.evaluate((button) => button === document.activeElement)).toBe(true)
})
