/*
 * Pictures the web parts gallery, reloading because `replaceState` changes the address without
 * loading anything.
 */
import type { Picture } from './picture'

export const PICTURES: readonly Picture[] = [
  {
    name: 'web-parts-gallery',
    signedOut: true,
    async show(page) {
      await page.evaluate(() => history.replaceState(null, '', '#gallery/web_parts'))
      await page.reload()
      await page.getByRole('grid', { name: 'April 2026' }).waitFor()
    },
  },
]
