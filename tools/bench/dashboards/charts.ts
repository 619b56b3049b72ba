/*
 * Opens a gallery page of charts and takes two measurements there, both up to the first task after
 * a paint. One compares drawing 30 charts with inserting a ready-made copy of their elements,
 * which shows what the drawing adds to the browser's own work. The other compares an arrow key in
 * a grid of 320 cells with one of 9.
 */
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { type Figure, median } from '../figure'

const ROUNDS = 9

/** Drawing 30 charts of 60 points, beside inserting the elements that they consist of. */
export async function measure(): Promise<Figure[]> {
  const { page, stop } = await launchWithPlatform()
  try {
    // Replacing the address does not load anything by itself; the reload makes the app start at
    // the gallery.
    await page.evaluate(() => history.replaceState(null, '', '#gallery/many-charts'))
    await page.reload()
    await page.getByRole('button', { name: 'Draw' }).click()
    await page.waitForFunction(() => document.querySelectorAll('[data-charts] svg .plot-marks').length === 30)
    const rounds: { drawnMs: number; insertedMs: number }[] = []
    while (rounds.length < ROUNDS) rounds.push(await page.evaluate(DRAW_AND_INSERT))
    const keys = []
    // walkGrid is sent to the page as source text, so it can use its argument and the page's
    // globals but nothing from this module.
    for (const cells of [9, 320]) keys.push(await page.evaluate(walkGrid, cells))
    const [small = 0, large = 0] = keys
    return [
      {
        name: 'An arrow key in a grid of 320 cells, painted',
        unit: 'ms',
        value: large,
        baseline: { name: 'in one of 9', value: small },
      },
      {
        name: '30 charts of 60 points, painted',
        unit: 'ms',
        value: median(rounds.map(({ drawnMs }) => drawnMs)),
        baseline: { name: 'their finished elements', value: median(rounds.map(({ insertedMs }) => insertedMs)) },
      },
    ]
  } finally {
    await stop()
  }
}

/** The median time of a key press that moves the focus through a grid. */
async function walkGrid(cells: number): Promise<number> {
  // The frame callback runs before the paint, and the timeout set in it runs as a later task.
  const painted = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
  document.querySelector<HTMLElement>(`[data-grid="${cells}"] ul button`)?.focus()
  const times: number[] = []
  for (let press = 0; press < 40; press += 1) {
    await painted()
    const startedAt = performance.now()
    const key = press % 2 === 0 ? 'ArrowDown' : 'ArrowRight'
    document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
    await painted()
    times.push(performance.now() - startedAt)
  }
  // Of 40 sorted times, index 20 is the upper of the two middle ones.
  return times.sort((a, b) => a - b)[20] ?? 0
}

/**
 * A round starts and ends with the charts drawn, so rounds can follow each other. The copy is
 * taken first, then the charts are toggled off and their redrawing is timed. They are off again
 * while the copy is inserted, and the cloning inside that step counts too.
 */
const DRAW_AND_INSERT = `(async () => {
  const painted = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
  const timed = async (work) => {
    await painted()
    await painted()
    const startedAt = performance.now()
    work()
    await painted()
    return performance.now() - startedAt
  }
  const place = document.querySelector('[data-charts]')
  const toggle = () => place.previousElementSibling.click()
  const finished = place.cloneNode(true)
  toggle()
  const drawnMs = await timed(toggle)
  toggle()
  const insertedMs = await timed(() => place.after(finished.cloneNode(true)))
  place.nextElementSibling.remove()
  toggle()
  await painted()
  return { drawnMs, insertedMs }
})()`
