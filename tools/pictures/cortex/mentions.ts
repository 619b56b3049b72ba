/*
 * Brings a document editor into the states of its mention menu and of a reminder's date picker.
 * The pictures share editChips, which opens one document for editing and returns once its chips
 * can be seen; they then type or click and wait for the result.
 */
import type { Page } from 'playwright-core'
import { editDocument, editorOf } from '../../../tests/journeys/editor/edit-document'
import type { Picture } from '../picture'

export const PICTURES: readonly Picture[] = [
  {
    name: 'mentions-menu',
    async show(page) {
      await editChips(page)
      await page.keyboard.type('@')
      await page.getByRole('listbox', { name: 'People' }).waitFor()
      await page.getByRole('listbox', { name: 'Pages' }).waitFor()
    },
  },
  {
    name: 'mentions-pages',
    async show(page) {
      await editChips(page)
      await page.keyboard.type('@echo')
      // Counting starts at zero, so this waits for a second option named "Echo notes"; a single
      // match would leave it waiting until the timeout.
      await page.getByRole('option', { name: 'Echo notes' }).nth(1).waitFor()
    },
  },
  {
    name: 'mentions-unreachable',
    async show(page, _app, { faults }) {
      await editChips(page)
      // Dropped only after the document is open, so the fault meets the menu's search and not the
      // opening.
      faults.add({ kind: 'drop', path: '/api/desktop' })
      await page.keyboard.type('@')
      await page.getByText("Couldn't search pages").waitFor()
    },
  },
  {
    name: 'mentions-picker',
    async show(page) {
      await editChips(page)
      await editorOf(page).locator('[data-reminder-id]').last().click()
      await page.getByRole('grid').waitFor()
    },
  },
]

async function editChips(page: Page) {
  await editDocument(page, { places: ['Company', 'Know-how'], title: 'Balcony study' })
  await editorOf(page).getByText('Deleted page').waitFor()
}
