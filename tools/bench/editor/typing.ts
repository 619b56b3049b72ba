import { storedDocument } from '../../../tests/journeys/documents/open-document'
import { editDocument, HANDBOOK } from '../../../tests/journeys/editor/edit-document'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { type Figure, median } from '../figure'
import { TYPE_LETTERS } from '../type-letters'

/** A key press in the document's page, with its kept text, in a text near the size limit against a short one. */
export async function measure(): Promise<Figure[]> {
  const baseline = { name: 'in 2 KB', value: await keyPressMs(2_000) }
  return [
    { name: 'A key press in a document of 200 KB, painted', unit: 'ms', value: await keyPressMs(199_000), baseline },
  ]
}

async function keyPressMs(bytes: number): Promise<number> {
  const { page, platform, stop } = await launchWithPlatform()
  try {
    const stored = storedDocument(platform, HANDBOOK.slug)
    const section = `${stored.markdown}\n\n`
    stored.markdown = section.repeat(Math.floor(bytes / section.length))
    await signInAsMaren(page, platform)
    await editDocument(page)
    return median(await page.evaluate<number[]>(TYPE_LETTERS))
  } finally {
    await stop()
  }
}
