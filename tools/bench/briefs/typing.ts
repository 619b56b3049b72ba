/*
 * Measures typing in a brief of 200 paragraphs that all carry a finding, and again in the same
 * text without findings. Each run launches its own app and platform, stores the brief as a
 * revision, signs in, opens it and types at its end. The median of the times that come back from
 * the page is the result of a run.
 */
import { addRevision } from '../../../stand_in/platform/tasks/briefs/brief-store'
import { openBrief, storedBrief, typeAtEnd } from '../../../tests/journeys/briefs/open-brief'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { type Figure, median } from '../figure'
import { TYPE_LETTERS } from '../type-letters'

const SENTENCES = Array.from({ length: 200 }, (_, at) => `Seat ${at} hears the balcony late.`)

/** A key press in a space's brief of 200 paragraphs, each with an agent's mark, against the same text without any. */
export async function measure(): Promise<Figure[]> {
  const baseline = { name: 'with none', value: await keyPressMs([]) }
  const value = await keyPressMs(SENTENCES)
  return [{ name: 'A key press in a brief with 200 marks, painted', unit: 'ms', value, baseline }]
}

async function keyPressMs(marked: readonly string[]): Promise<number> {
  const { page, platform, stop } = await launchWithPlatform()
  try {
    // Both runs store all 200 sentences; only the findings differ. Each finding repeats its
    // sentence word for word.
    addRevision(platform, storedBrief(platform, 'Projects'), {
      source: 'agent',
      authorName: null,
      contentMarkdown: SENTENCES.join('\n\n'),
      findings: marked.map((text) => ({ text, confidence: 0.8, sourceRefs: [] })),
    })
    await signInAsMaren(page, platform)
    await openBrief(page, 'Projects')
    // Typed before the timing starts, so the cost of the new line isn't among the times.
    await typeAtEnd(page, '\n')
    return median(await page.evaluate<number[]>(TYPE_LETTERS))
  } finally {
    await stop()
  }
}
