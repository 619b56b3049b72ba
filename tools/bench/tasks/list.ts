import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { openList } from '../../../tests/journeys/tasks/list-rows'
import { type Figure, median } from '../figure'
import { BOX, loadAll, timed } from './long-list'

const FRAMES = 120
const EDITS = 21

/** A scroll frame and one edit, with 10,000 rows loaded and with 50. */
export async function measure(): Promise<Figure[]> {
  const small = await measureList(50)
  const large = await measureList(10_000)
  const figure = (name: string, of: keyof typeof small): Figure => ({
    name,
    unit: 'ms',
    value: large[of],
    baseline: { name: 'in 50', value: small[of] },
  })
  return [figure('Scroll frame in 10,000 rows', 'scrollMs'), figure('Edit painted in 10,000 rows', 'editMs')]
}

async function measureList(tasks: number) {
  const { page, platform, stop } = await launchWithPlatform({ platform: { tasks } })
  try {
    await signInAsMaren(page, platform)
    await openList(page, 'Harbour Hall', 'Seat measurements')
    await loadAll(page)

    const scrolls: number[] = []
    for (let frame = 0; frame < FRAMES; frame++) {
      // Down and up within the first 50 rows, two rows a frame, so that both lists render the same.
      const top = 80 * Math.abs(((frame + 15) % 30) - 15)
      scrolls.push(await page.evaluate(timed(`${BOX}.scrollTop = ${top}; ${BOX}.dispatchEvent(new Event('scroll'))`)))
    }

    const edits: number[] = []
    for (let edit = 0; edit < EDITS; edit++) {
      await page
        .getByRole('button', { name: /^Priority/ })
        .nth(4)
        .click()
      await page.getByRole('option').first().waitFor()
      // Those of the last picker may still be fading away.
      const options = `document.querySelectorAll('[role="option"]:not([inert] *)')`
      edits.push(await page.evaluate(timed(`${options}[${edit % 2}].click()`)))
    }
    return { scrollMs: median(scrolls), editMs: median(edits) }
  } finally {
    await stop()
  }
}
