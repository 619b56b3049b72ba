/*
 * Goes round the app's areas again and again, counting the frames until each shows its data and
 * comparing the page's memory early and late. `measure` signs in, warms up with two rounds, reads
 * the memory, does the remaining rounds and reads it again. `round` clicks through AREAS in order,
 * and `framesUntilShown` does the counting inside the page.
 */
import type { Page } from 'playwright-core'
import { SAMPLE_FILES } from '../../../stand_in/clips/seed-clips'
import { withClips } from '../../../tests/journeys/clips/clips-screen'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { type Figure, median } from '../figure'
import { memoryMb } from '../memory-mb'

/**
 * Includes the two rounds of warming up, so the medians rest on eighteen visits to each area.
 */
const ROUNDS = 20
/** Each area, with words that show only once its data is there. */
const AREAS = {
  Chat: 'Studio day',
  Inbox: 'Galway tender',
  Clips: 'A walk through the hall',
  Tasks: 'Harbour Hall',
  Cortex: 'Company',
  Calls: 'Harbour Hall',
}

/** Rounds through all areas: how soon each is back with its data, and how much memory the rounds leave behind. */
export async function measure(): Promise<Figure[]> {
  const { page, platform, stop } = await launchWithPlatform(
    withClips([{ from: SAMPLE_FILES.plain, title: AREAS.Clips }]),
  )
  try {
    await signInAsMaren(page, platform)
    await page.getByRole('article').first().waitFor()
    // These two results are dropped: first visits load what later ones may already have, and would
    // blur both the frames and the early memory.
    await round(page)
    await round(page)
    const early = await memoryMb(page)
    const rounds = []
    while (rounds.length < ROUNDS - 2) rounds.push(await round(page))
    const late = await memoryMb(page)

    const visits = rounds.flat()
    return [
      ...Object.keys(AREAS).map((area): Figure => {
        const frames = median(visits.filter((visit) => visit.area === area).map((visit) => visit.frames))
        return {
          name: `Frames back to ${area}`,
          unit: 'times',
          value: frames,
          baseline: { name: 'the goal', value: 1 },
        }
      }),
      { name: `Memory after ${ROUNDS} rounds`, unit: 'MB', value: late, baseline: { name: 'after two', value: early } },
    ]
  } finally {
    await stop()
  }
}

async function round(page: Page) {
  const visits = []
  // Tasks and Calls wait for the same words, so Cortex has to stay between them. Side by side, the
  // text of the one could count as the arrival of the other.
  for (const [area, words] of Object.entries(AREAS)) {
    visits.push({ area, frames: await page.evaluate(framesUntilShown, { area, words }) })
    await page.waitForTimeout(150) // The area's fresh reads, which a person would also wait for.
  }
  return visits
}

/**
 * Playwright sends this function to the page as source, so it can use its argument but nothing
 * else from this module.
 */
async function framesUntilShown({ area, words }: { area: string; words: string }) {
  const frame = () => new Promise(requestAnimationFrame)
  // Starting right after a frame gives each click the same head start, wherever in a frame the
  // call arrived.
  await frame()
  document.querySelector<HTMLElement>(`[data-area="${area.toLowerCase()}"]`)?.click()
  // The best result is 1, the first frame after the click. After 599 frames without the words it
  // gives up, about ten seconds at 60 frames a second.
  for (let frames = 1; frames < 600; frames += 1) {
    await frame()
    if (document.body.textContent.includes(words)) return frames
  }
  throw new Error(`${area} didn't show "${words}"`)
}
