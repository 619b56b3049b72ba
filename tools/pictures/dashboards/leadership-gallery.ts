/*
 * Pictures a saved leadership board in the gallery, first as it opens and then switched to its
 * cockpit. Both go through openGallery, which sets the window size before the reload so that the
 * board is drawn at full height from the start.
 */
import type { Page } from 'playwright-core'
import type { Picture } from '../picture'

async function openGallery(page: Page) {
  await page.setViewportSize({ width: 1280, height: 4000 }) // What is out of sight isn't drawn.
  await page.evaluate(() => history.replaceState(null, '', '#gallery/leadership/gallery/saved-board'))
  await page.reload()
  await page.locator('[data-leadership-board-root]').waitFor()
}

/** The saved leadership board, which can be changed. */
export const PICTURES: readonly Picture[] = [
  { name: 'leadership-classic', signedOut: true, show: openGallery },
  {
    name: 'leadership-cockpit',
    signedOut: true,
    async show(page) {
      await openGallery(page)
      await page.getByRole('radio', { name: 'Cockpit' }).click()
      // The board's root was there before the switch, so only a service shows that the cockpit has
      // been drawn.
      await page.locator('[data-service]').first().waitFor()
    },
  },
]
