/*
 * Measures a gallery table at two lengths: the work of a frame while it scrolls, the work of a
 * frame while a column is dragged, and how many rows are in the document. measureTable reloads the
 * page for each run and collects all three, and measure picks the smallest value of two runs for
 * each size. Scrolling comes before the drag, and the drag is begun with the real mouse before
 * synthetic moves take over.
 */
import type { Page } from 'playwright-core'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { type Figure, median } from '../figure'
import { WORK_OF } from '../work-of'

const FEW = 100
const MANY = 10_000
const FRAMES = 200

/** A table of ten thousand rows against one of a hundred: frames while it scrolls and while a column is dragged. */
export async function measure(): Promise<Figure[]> {
  const { page, stop } = await launchWithPlatform()
  try {
    // In turns, because the first measurements of a page are slower.
    const few = [await measureTable(page, FEW)]
    const many = [await measureTable(page, MANY)]
    few.push(await measureTable(page, FEW))
    many.push(await measureTable(page, MANY))
    // Takes one part out of the runs of both sizes, so the value and its baseline are always the
    // same kind of measurement.
    const figure = (name: string, unit: Figure['unit'], part: keyof Measured): Figure => ({
      name: `${name}, ${MANY} rows`,
      unit,
      value: Math.min(...many.map((run) => run[part])),
      baseline: { name: `${FEW} rows`, value: Math.min(...few.map((run) => run[part])) },
    })
    return [
      figure('Table: work of a frame while scrolling', 'ms', 'scrollMs'),
      figure('Table: work of a frame while a column is dragged', 'ms', 'dragMs'),
      figure('Table: rows rendered', 'times', 'rows'),
    ]
  } finally {
    await stop()
  }
}

type Measured = { readonly scrollMs: number; readonly dragMs: number; readonly rows: number }

async function measureTable(page: Page, rows: number): Promise<Measured> {
  await page.evaluate((count) => {
    sessionStorage.setItem('gallery-rows', String(count))
    history.replaceState(null, '', '#gallery/data-table')
  }, rows)
  await page.reload()
  const table = page.getByRole('table', { name: 'Budgets', exact: true })
  await table.waitFor()
  const scrolled: number[] = await page.evaluate(SCROLL)
  // Counts the rows present in the document after the last scroll step, which leaves the box at
  // 120 pixels. This is not the row count that was asked for.
  const rendered = await table.locator('tr[data-entry-id]').count()

  const grip = table.getByRole('button', { name: 'Move column Note' })
  const box = await grip.boundingBox()
  // Playwright gives no box for an element that is not visible, and without one there is no point
  // to press.
  if (!box) throw new Error('The table has no column to drag')
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2]
  await page.mouse.move(x, y)
  await page.mouse.down()
  await page.mouse.move(x - 20, y, { steps: 4 })
  // The overlay shows that the drag has begun. Moves sent before that would time a page that is
  // not dragging yet.
  await page.getByTestId('column-drag-overlay').waitFor()
  // Starts where the mouse stopped, so the first synthetic move does not jump. The steps rise to
  // 20 and fall again, which takes the pointer up to 240 pixels further left and back.
  const dragged: number[] = await page.evaluate(dragFrom(x - 20, y))
  await page.mouse.up()
  return { scrollMs: median(scrolled), dragMs: median(dragged), rows: rendered }
}

const SCROLL = `(async () => {
  const workOf = ${WORK_OF}
  const box = document.querySelector('[data-table-frame]')
  const times = []
  for (let frame = 0; frame < ${FRAMES}; frame += 1) {
    // There and back, so that the short table has as many rows to pass.
    const step = frame % 40 < 20 ? frame % 20 : 20 - (frame % 20)
    times.push(await workOf(() => { box.scrollTop = step * 120 }))
  }
  return times
})()`

const dragFrom = (x: number, y: number) => `(async () => {
  const workOf = ${WORK_OF}
  const times = []
  for (let frame = 0; frame < ${FRAMES}; frame += 1) {
    const step = frame % 40 < 20 ? frame % 20 : 20 - (frame % 20)
    const place = { clientX: ${x} - step * 12, clientY: ${y}, bubbles: true, isPrimary: true }
    times.push(await workOf(() => document.dispatchEvent(new PointerEvent('pointermove', place))))
  }
  return times
})()`
