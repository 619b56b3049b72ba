/*
 * Switches between the Clips and Calls areas a hundred times in one app, and reads the page's
 * memory before and after. Each pass of MOVE_AND_BACK returns the time to the frame with the kept
 * calls and the length of an idle frame, which serves as its baseline. It throws when no article
 * is there in that frame, which ends the whole measurement.
 */
import type { Page } from 'playwright-core'
import { startPlatform } from '../../stand_in/platform/start-platform'
import { launchApp } from '../../tests/journeys/launch-app'
import { signInAsMaren } from '../../tests/journeys/sign-in-as'
import { type Figure, median } from './figure'

const MOVES = 100

/** Going back to an area whose answer is kept, and what a day of that leaves behind in memory. */
export async function measureMoves(): Promise<Figure[]> {
  const platform = await startPlatform()
  // The app needs the platform's environment, so the platform starts first and stops last.
  const app = await launchApp({ env: platform.env, theme: 'light' })
  try {
    const { page } = app
    await signInAsMaren(page, platform)
    await page.getByRole('article').first().waitFor()
    // This pass is not counted. It lets the first visit to both areas load what they need before
    // the memory baseline is read.
    await page.evaluate(MOVE_AND_BACK)
    const first = await memoryMb(page)
    const moves: { paintedMs: number; frameMs: number }[] = []
    // The times are differences between frame timestamps. At 60 frames a second, calls shown in
    // the very next frame give about 16.7 ms, the same as the idle frame.
    while (moves.length < MOVES) moves.push(await page.evaluate(MOVE_AND_BACK))
    return [
      {
        name: 'Back to the calls, painted',
        unit: 'ms',
        measured: median(moves.map(({ paintedMs }) => paintedMs)),
        baseline: { name: 'one frame', measured: median(moves.map(({ frameMs }) => frameMs)) },
      },
      {
        name: `Memory after ${MOVES} moves`,
        unit: 'MB',
        measured: await memoryMb(page),
        baseline: { name: 'after the first', measured: first },
      },
    ]
  } finally {
    await app.stop()
    await platform.stop()
  }
}

/** From the click to the frame that shows the kept calls, and how long a frame takes when nothing happens. */
const MOVE_AND_BACK = `(async () => {
  const frame = () => new Promise(requestAnimationFrame)
  const area = (name) => [...document.querySelectorAll('nav button')].find((entry) => entry.textContent === name)
  area('Clips').click()
  await frame()
  const quiet = await frame()
  const clickedAt = await frame()
  area('Calls').click()
  const paintedAt = await frame()
  if (!document.querySelector('article')) throw new Error('The kept calls were not there in the next frame')
  return { paintedMs: paintedAt - clickedAt, frameMs: clickedAt - quiet }
})()`

async function memoryMb(page: Page): Promise<number> {
  const session = await page.context().newCDPSession(page)
  // Without a collection first, garbage waiting to be freed would count as memory left behind.
  await session.send('HeapProfiler.collectGarbage')
  const { usedSize } = await session.send('Runtime.getHeapUsage')
  await session.detach()
  return usedSize / 1024 / 1024
}
