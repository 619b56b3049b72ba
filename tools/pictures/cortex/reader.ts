/*
 * Opens stored documents of several kinds in the reader and waits for a piece of the content
 * itself, since the reader can be open before the file is drawn. The last two pictures come from
 * the gallery instead and are taken signed out.
 */
import { openDocument } from '../../../tests/journeys/documents/open-document'
import { currentSlide, FILES, renderedPage } from '../../../tests/journeys/reader/open-file'
import { galleryPicture, type Picture } from '../picture'

export const PICTURES: readonly Picture[] = [
  {
    name: 'reader-pdf',
    async show(page) {
      await openDocument(page, FILES, 'Measurement report')
      await renderedPage(page, 1).waitFor()
    },
  },
  {
    name: 'reader-csv',
    async show(page) {
      await openDocument(page, FILES, 'Seat by seat')
      await page.locator('td button').first().click()
    },
  },
  {
    name: 'reader-sheet',
    async show(page) {
      await openDocument(page, ['Marketing', 'Tenders'], 'Tender pipeline')
      await page.getByText('School sports hall').waitFor()
    },
  },
  {
    name: 'reader-deck',
    async show(page) {
      await openDocument(page, ['Company', 'Templates'], 'Client presentation')
      await page.getByRole('button', { name: 'Slide 3' }).click()
      // The choice of slide 3 doesn't show that the other slides are drawn. This waits for the
      // image inside the seventh button, and the next line for the large slide.
      await page.getByRole('button', { name: 'Slide 7' }).locator('img').waitFor()
      await currentSlide(page).waitFor()
    },
  },
  {
    name: 'reader-google-doc',
    async show(page) {
      await openDocument(page, FILES, 'Hall design guidelines')
      // An image with the right description but another kind of source doesn't count: the wait
      // ends when the picture is there as PNG data.
      await page.locator('img[alt^="A narrow hall"][src^="data:image/png"]').waitFor()
    },
  },
  galleryPicture('reader-gallery-reader', 'reader', [], 'No preview for this file'),
  galleryPicture('reader-gallery-slides', 'slides', [], 'Review, horizontal'),
]
