/*
 * Measures the work of typing one letter into the field picker's search, for a text with a space
 * and for one with an underscore. `measure` opens the picker on a gallery page, and `lettersOf`
 * then fills in a beginning and has `typeLetters` insert the rest inside the page. All runs share
 * one open picker, so the first result is thrown away.
 */
import type { Page } from 'playwright-core'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { type Figure, median } from '../figure'
import { WORK_OF } from '../work-of'

/**
 * With the seven letters of "revenue", twenty rounds give 140 times for one median.
 */
const ROUNDS = 20

/** A letter of a label, which the resolver reads, against one of a metric's key, which is only compared. */
export async function measure(): Promise<Figure[]> {
  const { page, stop } = await launchWithPlatform()
  try {
    await page.evaluate(() => history.replaceState(null, '', '#gallery/review.gallery'))
    await page.reload()
    await page.getByRole('button', { name: /^61\.37%/ }).click()
    await page.getByRole('button', { name: 'Choose another field' }).click()
    await lettersOf(page, 'gross ', 'revenue') // The first measurements of a page are slower.
    return [
      {
        name: 'Field picker: a letter of a label in the search',
        unit: 'ms',
        value: await lettersOf(page, 'gross ', 'revenue'),
        baseline: { name: 'a letter of a key', value: await lettersOf(page, 'gross_', 'revenue') },
      },
    ]
  } finally {
    await stop()
  }
}

async function lettersOf(page: Page, start: string, typed: string): Promise<number> {
  const times: number[] = []
  for (let round = 0; round < ROUNDS; round++) {
    // Filling replaces what the last round typed and leaves the focus in the box, which is where
    // the inserted letters go.
    await page.getByRole('searchbox', { name: 'Search fields' }).fill(start)
    times.push(...(await page.evaluate<number[]>(typeLetters(typed))))
  }
  return median(times)
}

/**
 * Builds source text for the page: WORK_OF is pasted in as code, while JSON.stringify turns the
 * letters into a quoted literal.
 */
const typeLetters = (text: string) => `(async () => {
  const workOf = ${WORK_OF}
  const times = []
  for (const letter of ${JSON.stringify(text)}) {
    times.push(await workOf(() => document.execCommand('insertText', false, letter)))
  }
  return times
})()`
