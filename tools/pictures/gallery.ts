import { galleryPicture, type Picture } from './picture'

/** Every shared component in every state, and the web parts' own. */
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
  galleryPicture('gallery-kit', 'web_parts/kit', [], 'April 2026'),
]
