/*
 * Measures how long the clips area takes to open with 1,000 clips, against 10. Each count gets its
 * own launched app, seeded with that many clips, in which the page goes from the calls to the
 * clips 15 times. The result is the median time from the click to a frame in which the list has a
 * button.
 */
import { SAMPLE_FILES } from '../../../stand_in/clips/seed-clips'
import { withClips } from '../../../tests/journeys/clips/clips-screen'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { type Figure, median } from '../figure'

const VISITS = 15

export async function measure(): Promise<Figure[]> {
  const baseline = { name: '10 clips', value: await openingMs(10) }
  return [{ name: 'Opening the area with 1,000 clips', unit: 'ms', value: await openingMs(1000), baseline }]
}

async function openingMs(count: number): Promise<number> {
  // Spreads the clips at five a day: the tenth is 1.8 days old, the thousandth 199.8.
  const seeds = Array.from({ length: count }, (_, place) => ({ from: SAMPLE_FILES.plain, daysAgo: place / 5 }))
  const { page, platform, stop } = await launchWithPlatform(withClips(seeds))
  try {
    await signInAsMaren(page, platform)
    await page.getByRole('article').first().waitFor()
    const times: number[] = []
    // Each visit starts by going to the calls and resting for 300 ms, so that leaving the clips
    // isn't part of the time. At least one frame passes before the list is looked for.
    while (times.length < VISITS) times.push(await page.evaluate(VISIT))
    return median(times)
  } finally {
    await stop()
  }
}

/** From the click to the frame that shows the list. */
const VISIT = `(async () => {
  const frame = () => new Promise(requestAnimationFrame)
  const area = (name) => [...document.querySelectorAll('nav button')].find((entry) => entry.textContent === name)
  area('Calls').click()
  await new Promise((resolve) => setTimeout(resolve, 300))
  const clickedAt = performance.now()
  area('Clips').click()
  do await frame()
  while (!document.querySelector('[aria-label="Your clips"] li button'))
  return performance.now() - clickedAt
})()`
