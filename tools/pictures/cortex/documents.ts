/*
 * Pictures the page of a document in several sizes and states: menus, moving it, a failed rename,
 * files with and without a preview, and text left unsaved. Most entries begin with openGuide,
 * which opens one illustrated document and waits for its picture. Faults come after that, so that
 * they hit the change and not the opening.
 */
import type { Page } from 'playwright-core'
import { chooseAction, keepText, moreActions, openDocument } from '../../../tests/journeys/documents/open-document'
import type { Picture } from '../picture'

export const PICTURES: readonly Picture[] = [
  { name: 'document', show: openGuide },
  {
    name: 'document-whole',
    async show(page) {
      // Tall enough to take in much more of the document than a usual window, and set before
      // opening so that the text is laid out once.
      await page.setViewportSize({ width: 1500, height: 1750 })
      await openGuide(page)
    },
  },
  {
    name: 'document-narrow',
    async show(page) {
      await page.setViewportSize({ width: 960, height: 700 })
      await openDocument(page, ['Company', 'Know-how'], 'Sabine calculator')
      await moreActions(page).click()
    },
  },
  {
    name: 'document-rename-failed',
    async show(page, _app, { faults }) {
      await openGuide(page)
      // Limited to PATCH, so reading still works and just the new name fails to be saved.
      faults.add({ kind: 'drop', method: 'PATCH', path: '/api/desktop/cortex' })
      await chooseAction(page, 'Rename')
      await page.getByLabel('Document name').fill('Surveying a room')
      await page.keyboard.press('Enter')
      // The rename is sent with Enter and its request dropped; the alert shows that the page has
      // noticed.
      await page.getByRole('alert').waitFor()
    },
  },
  {
    name: 'document-move',
    async show(page) {
      await openGuide(page)
      await chooseAction(page, 'Move to…')
    },
  },
  {
    name: 'document-picture',
    async show(page) {
      await openDocument(page, ['Company'], 'Office floor plan')
      await page.getByRole('img', { name: 'Office floor plan' }).waitFor()
    },
  },
  {
    name: 'document-no-preview',
    show: (page) => openDocument(page, ['Company', 'Templates'], 'Survey report template'),
  },
  {
    name: 'document-left-unsaved',
    async show(page, _app, platform) {
      // Leaves text behind in one document, then reloads, so that the app finds it on starting.
      // The Delete… button belongs to the notice about it, and is awaited before another document
      // is opened, which shows the notice away from its own document.
      await keepText(page, platform, 'travel-policy', 'Always take the train.')
      await page.reload()
      await page.getByRole('button', { name: 'Delete…' }).waitFor()
      await openGuide(page)
    },
  },
  {
    name: 'document-notices',
    signedOut: true,
    async show(page) {
      await page.evaluate(() => history.replaceState(null, '', '#gallery/kept-text'))
      await page.reload()
      // The gallery can hold this notice more than once; the first is opened.
      await page.getByText('Your unsaved version').first().click()
    },
  },
]

async function openGuide(page: Page) {
  await openDocument(page, ['Company', 'Know-how'], 'Field guide to room surveys')
  // The document is ready for a picture when its illustration is there too. It is found by the
  // start of its alt text, so the rest of that text may change.
  await page.locator('img[alt^="Eight microphone"]').waitFor()
}
