import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { boxOf, openTimeline } from '../../../tests/journeys/tasks/timeline-bars'
import { type Figure, median } from '../figure'
import { timed } from './long-list'

const FRAMES = 60
const STEPS = 10
/** Every frame moves by a whole day, because a drag within a day renders nothing. */
const DAY_PX = 40

/**
 * A frame of a drag, of a scroll and of a step to other days, with 500 bars and 100 lines against 20 bars.
 * Eight seats in eleven have a day.
 */
export async function measure(): Promise<Figure[]> {
  const small = await measureFrames(26)
  const large = await measureFrames(686)
  return (['Drag', 'Scroll', 'Step'] as const).map((kind) => ({
    name: `${kind} frame among 500 bars`,
    unit: 'ms',
    value: large[kind],
    baseline: { name: 'among 20', value: small[kind] },
  }))
}

async function measureFrames(tasks: number) {
  const { page, platform, stop } = await launchWithPlatform({ platform: { tasks } })
  async function medianFrame(action: (offsetPx: number) => string) {
    const frames: number[] = []
    for (let frame = 0; frame < FRAMES; frame++) {
      frames.push(await page.evaluate(timed(action(DAY_PX * Math.abs((frame % 12) - 6)))))
    }
    return median(frames)
  }
  try {
    await signInAsMaren(page, platform)
    await openTimeline(page, 'Harbour Hall', 'Seat measurements')
    const mark = page.locator('[data-timeline-bar]').nth(15)
    await mark.hover()
    const { middleX } = await boxOf(mark)
    await page.mouse.down()
    // The await lets React queue its render ahead of the end of the timing.
    const Drag = await medianFrame(
      (px) => `window.dispatchEvent(new MouseEvent('mousemove', { clientX: ${middleX + px} })); await null`,
    )
    await page.keyboard.press('Escape')
    const Scroll = await medianFrame(
      (px) => `document.querySelector('[data-timeline-scroll]').scrollLeft = ${2_000 + px}`,
    )
    const steps: number[] = []
    for (let step = 0; step < STEPS; step++) {
      const label = step % 2 === 0 ? 'Later' : 'Earlier'
      steps.push(await page.evaluate(timed(`document.querySelector('[aria-label="${label}"]').click()`)))
      await page.locator('[aria-busy="false"] [data-timeline-scroll]').waitFor()
    }
    return { Drag, Scroll, Step: median(steps) }
  } finally {
    await stop()
  }
}
