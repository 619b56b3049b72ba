/*
 * Pictures the gallery's chart sections, with a window height chosen for each so that long
 * sections fit. The trends picture is kept in a constant because a second picture builds on it.
 */
import { galleryPicture, type Picture } from '../picture'

const WINDOW = { width: 1280, height: 1600 }
const trends = galleryPicture('charts-trends', 'trends.gallery', [], 'Sparkline', WINDOW)

export const PICTURES: readonly Picture[] = [
  trends,
  galleryPicture('charts-categories', 'categories.gallery', [], 'Several measures', { width: 1280, height: 5200 }),
  galleryPicture('charts-lines', 'lines.gallery', [], 'Points', { width: 1280, height: 5200 }),
  galleryPicture('charts-places', 'places.gallery', [], 'Cockpits', { width: 1280, height: 5200 }),
  galleryPicture('blocks', 'blocks.gallery', [], 'Ask for help', WINDOW),
  galleryPicture('charts-cards', 'charts/card/cards.gallery', [], 'card-12', WINDOW),
  {
    ...trends,
    name: 'charts-chip',
    async show(page, app, platform) {
      // Takes the whole route of the first picture, window size included, before it adds the
      // focus.
      await trends.show(page, app, platform)
      await page.getByRole('button', { name: /^W16/ }).first().focus()
    },
  },
]
