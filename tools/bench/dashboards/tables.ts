/*
 * Times presses on the headers of a gallery table, with 500 rows and with 5,000, in one app. Each
 * call of pressMs reloads the page with its own row count, so no sorting carries over from the run
 * before. The sizes alternate, and the smaller median of each pair is reported.
 */
import type { Page } from 'playwright-core'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { type Figure, median } from '../figure'
import { WORK_OF } from '../work-of'

const FEW = 500
const MANY = 5000
const PRESSES = 12

/** Sorting a table by its headers: most of it is the sort itself, since only a page of the rows is rendered. */
export async function measure(): Promise<Figure[]> {
  const { page, stop } = await launchWithPlatform()
  try {
    const few = [await pressMs(page, FEW)]
    const many = [await pressMs(page, MANY)]
    few.push(await pressMs(page, FEW))
    many.push(await pressMs(page, MANY))
    return [
      {
        name: `Table of a board: pressing a header, ${MANY} rows`,
        unit: 'ms',
        value: Math.min(...many),
        baseline: { name: `${FEW} rows`, value: Math.min(...few) },
      },
    ]
  } finally {
    await stop()
  }
}

async function pressMs(page: Page, rows: number): Promise<number> {
  // Replacing the history entry does not load anything, so the reload has to follow. The row count
  // survives it, because session storage belongs to the tab.
  await page.evaluate((count) => {
    sessionStorage.setItem('gallery-rows', String(count))
    history.replaceState(null, '', '#gallery/tables.gallery')
  }, rows)
  await page.reload()
  await page.getByRole('columnheader', { name: 'Room' }).first().waitFor()
  const times: number[] = await page.evaluate(PRESS)
  return median(times)
}

/**
 * Presses the first two header buttons of the first table in turn, six times each.
 */
const PRESS = `(async () => {
  const workOf = ${WORK_OF}
  const headers = [...document.querySelector('table').querySelectorAll('th button')]
  const times = []
  for (let press = 0; press < ${PRESSES}; press += 1) {
    times.push(await workOf(() => headers[press % 2].click()))
  }
  return times
})()`
