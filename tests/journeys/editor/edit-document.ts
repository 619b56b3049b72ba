import type { Page } from 'playwright-core'
import { openDocument } from '../documents/open-document'

export const HANDBOOK = { places: ['Company', 'Handbook'], title: 'How we work', slug: 'how-we-work' }

export const editorOf = (page: Page) => page.getByRole('textbox', { name: 'Document text' })

/** Opens a document's editor, with the caret at the end. */
export async function editDocument(page: Page, { places, title }: Omit<typeof HANDBOOK, 'slug'> = HANDBOOK) {
  await openDocument(page, places, title)
  await page.getByRole('button', { name: 'Edit', exact: true }).click()
  await editorOf(page).press('Control+End')
}

export async function pasteHtml(page: Page, html: string) {
  await editorOf(page).evaluate((editor, copied) => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/html', copied)
    editor.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  }, html)
}

/** Pastes a small picture file for each name. */
export async function pastePictures(page: Page, names: readonly string[]) {
  await editorOf(page).evaluate(async (editor, fileNames) => {
    const canvas = new OffscreenCanvas(120, 80)
    canvas.getContext('2d')?.fillRect(20, 20, 80, 40)
    const picture = await canvas.convertToBlob()
    const clipboardData = new DataTransfer()
    for (const name of fileNames) clipboardData.items.add(new File([picture], name, { type: picture.type }))
    editor.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  }, names)
}
