import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { type Figure, median } from '../figure'
import { TYPE_LETTERS } from '../type-letters'

const CLIENTS = 300

/** The browser itself slows down with the number of fields, so a bare table with as many of them is the measure. */
export async function measure(): Promise<Figure[]> {
  const { page, stop } = await launchWithPlatform()
  try {
    await page.evaluate((clients) => {
      sessionStorage.setItem('gallery-rows', String(clients))
      history.replaceState(null, '', '#gallery/leadership/gallery/saved-board')
    }, CLIENTS)
    await page.reload()
    await page.getByLabel('Client name').first().click()
    const value = median(await page.evaluate<number[]>(TYPE_LETTERS))
    await page.evaluate(showBareTable)
    await page.locator('input').first().click()
    const baseline = {
      name: 'in a bare table with as many fields',
      value: median(await page.evaluate<number[]>(TYPE_LETTERS)),
    }
    return [{ name: `A letter typed into a leadership board with ${CLIENTS} clients`, unit: 'ms', value, baseline }]
  } finally {
    await stop()
  }
}

/** In place of the board. It runs in the page. */
function showBareTable() {
  const rows = [...document.querySelectorAll('[data-leadership-board-root] tr')].map((row) => {
    const cells = [...row.querySelectorAll('input, select')].map(() => '<td><input></td>')
    return `<tr>${cells.join('')}</tr>`
  })
  document.body.innerHTML = `<table>${rows.join('')}</table>`
}
