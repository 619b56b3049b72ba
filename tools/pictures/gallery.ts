import type { Picture } from './picture'

/** Every shared component in every state. */
export const PICTURES: readonly Picture[] = [
  {
    name: 'gallery',
    signedOut: true,
    async show(page) {
      await page.evaluate(() => history.replaceState(null, '', '#gallery'))
      await page.reload()
      await page.getByRole('heading', { name: 'Gallery' }).waitFor()
    },
  },
]
