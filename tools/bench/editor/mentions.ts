/*
 * Measures the main thread's work for a key typed into the "@" menu, once among 5 page links and
 * once among 450. Each size gets its own app and its own Handbook text, written before sign-in.
 * The total for four rounds of typing is divided by the number of keys, so the figure is an
 * average and not a median.
 */
import { pageLinkMarkdown } from '../../../src/bridge/markdown/page-links'
import { stableId } from '../../../stand_in/platform/company/stable-id'
import { storedDocument } from '../../../tests/journeys/documents/open-document'
import { editDocument, editorOf, HANDBOOK } from '../../../tests/journeys/editor/edit-document'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import type { Figure } from '../figure'
import { mainThreadMs } from '../main-thread-ms'

const QUERY = 'next friday 3pm'
const ROUNDS = 4

/** Typing into the open "@" menu, in a document full of page links against one with a few. */
export async function measure(): Promise<Figure[]> {
  const baseline = { name: 'among 5', value: await keyPressMs(5) }
  return [{ name: 'A key in the "@" menu, among 450 page links', unit: 'ms', value: await keyPressMs(450), baseline }]
}

async function keyPressMs(links: number): Promise<number> {
  const { page, platform, stop } = await launchWithPlatform({ app: { reducedMotion: true } })
  try {
    const link = (at: number) => pageLinkMarkdown({ kind: 'cortex', id: stableId('cortex', `link ${at}`) })
    const lines = Array.from({ length: links }, (_, at) => `See ${link(at)} for more.`)
    storedDocument(platform, HANDBOOK.slug).markdown = lines.join('\n\n')
    await signInAsMaren(page, platform)
    await editDocument(page)
    // The links show as "Deleted page". Waiting for the last one, at index links - 1, keeps their
    // rendering out of the measurement.
    await editorOf(page)
      .getByText('Deleted page')
      .nth(links - 1)
      .waitFor()

    const mention = () => page.keyboard.type(`\n@${QUERY}\n`, { delay: 30 })
    await mention() // Loads the people and the date parser.
    const spentMs = await mainThreadMs(page, async () => {
      for (let round = 0; round < ROUNDS; round++) await mention()
    })
    // The three extra keys are the "@" and the two line breaks. With 15 characters in the query, a
    // round has 18 keys, so 720 ms over four rounds comes to 10 ms a key.
    return spentMs / ROUNDS / (QUERY.length + 3)
  } finally {
    await stop()
  }
}
