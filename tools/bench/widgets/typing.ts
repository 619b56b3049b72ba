/*
 * Compares the median time of a key press in the handbook with ten widgets and with none, each in
 * its own launch. The document is prepared in the platform before signing in, and typing starts
 * once the widgets have drawn. A frame that loads during typing fails the benchmark instead of
 * yielding a figure.
 */
import { templateFor } from '../../../stand_in/platform/widgets/widget-templates'
import { storedDocument } from '../../../tests/journeys/documents/open-document'
import { editDocument, HANDBOOK } from '../../../tests/journeys/editor/edit-document'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { storeWidget } from '../../../tests/journeys/widgets/survey-week'
import { type Figure, median } from '../figure'
import { TYPE_LETTERS } from '../type-letters'

const WIDGETS = 10

/** A key press in a document with ten running widgets, against the same text without any. */
export async function measure(): Promise<Figure[]> {
  const [without, beside] = [await type(0), await type(WIDGETS)]
  if (beside.frameLoads > 0) throw new Error(`Typing made frames load ${beside.frameLoads} times`)
  const baseline = { name: 'beside none', value: without.keyPressMs }
  return [{ name: 'A key press beside ten widgets, painted', unit: 'ms', value: beside.keyPressMs, baseline }]
}

async function type(widgets: number) {
  const { page, platform, stop } = await launchWithPlatform()
  try {
    for (let made = 0; made < widgets; made++) storeWidget(platform, HANDBOOK.slug, templateFor('checklist'))
    // Added with zero widgets too, so both documents end in the same paragraph.
    storedDocument(platform, HANDBOOK.slug).markdown += '\n\nThe end.'
    await signInAsMaren(page, platform)
    await editDocument(page)
    for (let at = 0; at < widgets; at++)
      await page.locator('iframe').nth(at).contentFrame().getByText('0 of 5').waitFor()

    // Counted only from here, after the wait for each widget, or their first loads would count as
    // caused by typing.
    let frameLoads = 0
    page.on('framenavigated', () => frameLoads++)
    const keyPressMs = median(await page.evaluate<number[]>(TYPE_LETTERS))
    return { keyPressMs, frameLoads }
  } finally {
    await stop()
  }
}
