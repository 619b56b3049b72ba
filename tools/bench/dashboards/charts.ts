import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { type Figure, median } from '../figure'

const ROUNDS = 9

/** Drawing 30 charts of 60 points, beside inserting the elements that they consist of. */
export async function measure(): Promise<Figure[]> {
  const { page, stop } = await launchWithPlatform()
  try {
    await page.evaluate(() => history.replaceState(null, '', '#gallery/many-charts'))
    await page.reload()
    await page.getByRole('button', { name: 'Draw' }).click()
    await page.waitForFunction(() => document.querySelectorAll('[data-charts] svg .plot-marks').length === 30)
    const rounds: { drawnMs: number; insertedMs: number }[] = []
    while (rounds.length < ROUNDS) rounds.push(await page.evaluate(DRAW_AND_INSERT))
    return [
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
