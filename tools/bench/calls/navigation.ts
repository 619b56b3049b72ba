/*
 * Measures the way back from the clips to the calls, and how memory grows over 100 such moves, all
 * in one launched app. Each move runs inside the page and returns two times: from the click to the
 * next frame, and the length of an idle frame as its baseline. Memory after the last move is set
 * against memory after a first, untimed one.
 */
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { type Figure, median } from '../figure'
import { memoryMb } from '../memory-mb'

const MOVES = 100

/** Returning to an area with cached data, and how much memory many such moves leak. */
export async function measure(): Promise<Figure[]> {
  const { page, platform, stop } = await launchWithPlatform()
  try {
    await signInAsMaren(page, platform)
    await page.getByRole('article').first().waitFor()
    // Left out of the times, so that what the areas load or build once counts neither as a slow
    // move nor as growth in memory.
    await page.evaluate(MOVE_AND_BACK)
    const first = await memoryMb(page)
    const moves: { paintedMs: number; frameMs: number }[] = []
    // The times are differences between frame stamps: with 100 for the idle frame, 117 at the
    // click and 134 after it, both results are 17 ms. A move without calls in that next frame
    // throws and ends the measurement.
    while (moves.length < MOVES) moves.push(await page.evaluate(MOVE_AND_BACK))
    return [
      {
        name: 'Back to the calls, painted',
        unit: 'ms',
        value: median(moves.map(({ paintedMs }) => paintedMs)),
        baseline: { name: 'one frame', value: median(moves.map(({ frameMs }) => frameMs)) },
      },
      {
        name: `Memory after ${MOVES} moves`,
        unit: 'MB',
        value: await memoryMb(page),
        baseline: { name: 'after the first', value: first },
      },
    ]
  } finally {
    await stop()
  }
}

/** From the click to the frame that shows the cached calls, and the length of an idle frame. */
const MOVE_AND_BACK = `(async () => {
  const frame = () => new Promise(requestAnimationFrame)
  const area = (name) => [...document.querySelectorAll('nav button')].find((entry) => entry.textContent === name)
  area('Clips').click()
  await frame()
  const idleAt = await frame()
  const clickedAt = await frame()
  area('Calls').click()
  const paintedAt = await frame()
  if (!document.querySelector('article')) throw new Error('The cached calls were not there in the next frame')
  return { paintedMs: paintedAt - clickedAt, frameMs: clickedAt - idleAt }
})()`
