import type { Page } from 'playwright-core'
import { storedDocument } from '../../../tests/journeys/documents/open-document'
import { editDocument, editorOf, HANDBOOK } from '../../../tests/journeys/editor/edit-document'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { type Figure, median } from '../figure'
import { TYPE_LETTERS } from '../type-letters'

/**
 * A key press in the document's page, with its kept text, in a text near the size limit against a short one. The
 * browser's own work for a key grows with the editable text too, so the second figure tells how much of it is ours.
 */
export async function measure(): Promise<Figure[]> {
  const short = await inDocument(2_000, keyPressMs)
  const long = await inDocument(199_000, async (page) => {
    const withEditor = await keyPressMs(page)
    await replaceEditorWithCopy(page)
    return { withEditor, bare: await keyPressMs(page) }
  })
  const figure = { name: 'A key press in a document of 200 KB, painted', unit: 'ms', value: long.withEditor } as const
  return [
    { ...figure, baseline: { name: 'in 2 KB', value: short } },
    { ...figure, name: 'The same key press', baseline: { name: 'in the bare browser', value: long.bare } },
  ]
}

async function inDocument<Result>(bytes: number, use: (page: Page) => Promise<Result>): Promise<Result> {
  const { page, platform, stop } = await launchWithPlatform()
  try {
    const stored = storedDocument(platform, HANDBOOK.slug)
    const section = `${stored.markdown}\n\n`
    stored.markdown = section.repeat(Math.floor(bytes / section.length))
    await signInAsMaren(page, platform)
    await editDocument(page)
    return await use(page)
  } finally {
    await stop()
  }
}

const keyPressMs = async (page: Page) => median(await page.evaluate<number[]>(TYPE_LETTERS))

/** Leaves the same editable elements, with none of our script behind them. */
function replaceEditorWithCopy(page: Page) {
  return editorOf(page).evaluate((editor) => {
    const copy = editor.cloneNode(true)
    editor.replaceWith(copy)
    getSelection()?.collapse(copy.lastChild, 1)
  })
}
