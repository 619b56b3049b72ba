/*
 * Pictures the gallery of conversations, signed out; the reload makes the app start at the
 * replaced address.
 */
import type { Picture } from '../picture'

export const PICTURES: readonly Picture[] = [
  {
    name: 'gallery-conversation',
    signedOut: true,
    async show(page) {
      await page.evaluate(() => history.replaceState(null, '', '#gallery/conversation'))
      await page.reload()
      await page.getByRole('heading', { name: 'Conversations' }).waitFor()
    },
  },
]
