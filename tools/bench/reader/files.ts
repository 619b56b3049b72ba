/*
 * Measures the file reader in one app: opening short and long PDFs, the canvases they need, the
 * memory they leave, and typing in a table's search. measurePdf and measureSearch both swap the
 * bytes of a stored file, open it from the folder and go back, so each starts where the other
 * ended. The order in measure matters, because the second memory reading has to follow the PDFs
 * and come before the tables.
 */
import type { Page } from 'playwright-core'
import { cortexStore } from '../../../stand_in/platform/cortex/cortex-store'
import { writeLogbook, writeSeatTable } from '../../../stand_in/platform/cortex/files/sample-files'
import type { Platform } from '../../../stand_in/platform/start-platform'
import { openCortex } from '../../../tests/journeys/cortex/open-cortex'
import { rowOf, storedDocument } from '../../../tests/journeys/documents/open-document'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { backToFolder, FILES, renderedPage } from '../../../tests/journeys/reader/open-file'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { type Figure, median, timeOf } from '../figure'
import { memoryMb } from '../memory-mb'
import { WORK_OF } from '../work-of'

/** Ten of each length make twenty. */
const PDF_ROUNDS = 10
/**
 * Also the number of rows asked of writeSeatTable for the larger search.
 */
const SEATS_IN_20_MB = 170_000

/** Each round types a search that narrows the rows to one, and clears it. */
const TYPE_SEARCH = `(async () => {
  const times = []
  for (let round = 0; round < 4; round++) {
    for (const letter of 'row 12 seat 7') times.push(await (${WORK_OF})(() => document.execCommand('insertText', false, letter)))
    document.activeElement.select()
    document.execCommand('delete')
    while (document.querySelectorAll('tbody tr').length < 500) await new Promise(requestAnimationFrame)
  }
  return times
})()`

/** A long PDF against a short one, what twenty PDFs leave behind, and a search in a huge table. */
export async function measure(): Promise<Figure[]> {
  const { page, platform, stop } = await launchWithPlatform({ app: { reducedMotion: true } })
  try {
    await signInAsMaren(page, platform)
    await openCortex(page, ...FILES)
    // One opening before the first memory reading, so that what the reader loads once is in the
    // baseline and not counted as left behind.
    await measurePdf(page, platform, 3, 1)
    const memoryAfterOne = await memoryMb(page)
    const short = await measurePdf(page, platform, 3, PDF_ROUNDS)
    const long = await measurePdf(page, platform, 300, PDF_ROUNDS)
    const memoryAfterTwenty = await memoryMb(page)
    // TYPE_SEARCH waits for 500 rows after clearing the search, so a table with fewer would keep
    // it waiting forever.
    const keyAtCap = await measureSearch(page, platform, 500)
    const keyInHuge = await measureSearch(page, platform, SEATS_IN_20_MB)
    return [
      { name: 'First of 300 pages', unit: 'ms', value: long.openMs, baseline: { name: 'of 3', value: short.openMs } },
      {
        name: 'Canvases for 300 pages',
        unit: 'times',
        value: long.canvases,
        baseline: { name: 'for 3', value: short.canvases },
      },
      {
        name: 'Memory after twenty PDFs',
        unit: 'MB',
        value: memoryAfterTwenty,
        baseline: { name: 'after one', value: memoryAfterOne },
      },
      {
        name: 'A key in the search of 20 MB',
        unit: 'ms',
        value: keyInHuge,
        baseline: { name: '500 rows', value: keyAtCap },
      },
    ]
  } finally {
    await stop()
  }
}

async function measurePdf(page: Page, platform: Platform, pages: number, rounds: number) {
  replaceFile(platform, 'noise-logbook', writeLogbook(pages))
  const times: number[] = []
  let canvases = 0
  for (let round = 0; round < rounds; round++) {
    await rowOf(page, 'Noise logbook').click()
    // The clock starts once the click on the row has returned, and stops at the first canvas that
    // is no longer busy.
    times.push(await timeOf(() => page.waitForFunction(() => document.querySelector('canvas[aria-busy="false"]'))))
    // Waits for the second page too, so that the canvases are not counted while just the first is
    // there. The count of the last round is the one returned.
    await renderedPage(page, 2).waitFor()
    canvases = await page.locator('canvas').count()
    await backToFolder(page)
  }
  return { openMs: median(times), canvases }
}

async function measureSearch(page: Page, platform: Platform, seats: number): Promise<number> {
  replaceFile(platform, 'seat-by-seat', writeSeatTable(seats))
  await rowOf(page, 'Seat by seat').click()
  // The page script types into the focused element, so the search box needs the focus before it
  // runs.
  await page.getByLabel('Search rows').focus()
  // The 13 characters of the search, typed in four rounds, give 52 times. Clearing the box and
  // waiting for the rows are not among them.
  const times = await page.evaluate<number[]>(TYPE_SEARCH)
  await backToFolder(page)
  return median(times)
}

function replaceFile(platform: Platform, slug: string, bytes: Buffer) {
  const { source } = storedDocument(platform, slug)
  // Keeps the document and its storage path and replaces the bytes behind them. A document without
  // a stored file is left as it is.
  if (source.kind === 'file' && source.storagePath)
    cortexStore(platform).files.set(source.storagePath, { token: '', bytes })
}
