/*
 * Measures how long the task panel takes to open over a short and a long list, and counts the
 * requests made while the app is left alone. Each size runs in its own app and platform, with the
 * list loaded to its end first. Only the large run goes on to the idle phase, after its last
 * opening, and both request counts come from that one recording.
 */
import { setTimeout as sleep } from 'node:timers/promises'
import type { Platform } from '../../../stand_in/platform/start-platform'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { openList } from '../../../tests/journeys/tasks/list-rows'
import { type Figure, median } from '../figure'
import { BOX, loadAll, timed } from './long-list'

const OPENINGS = 21
/** Long enough for a poll and what it could start. */
const IDLE_MS = 12_000

/** Opening the panel over 10,000 loaded tasks and over 20, and what the polls read while nothing changes. */
export async function measure(): Promise<Figure[]> {
  const small = await measurePanel(20)
  const large = await measurePanel(10_000, { thenIdle: true })
  // Matches any part of the path, so the reads of views and the polls they are compared with are
  // picked out of the same list.
  const count = (route: string) => large.idlePaths.filter((path) => path.includes(route)).length
  return [
    {
      name: 'Opening the panel over 10,000 tasks',
      unit: 'ms',
      value: large.openMs,
      baseline: { name: 'over 20', value: small.openMs },
    },
    {
      name: 'View reads while nothing changes',
      unit: 'times',
      value: count('/views/'),
      baseline: { name: 'polls', value: count('/list-changes') },
    },
  ]
}

async function measurePanel(tasks: number, { thenIdle = false } = {}) {
  const { page, platform, stop } = await launchWithPlatform({ platform: { tasks } })
  try {
    await signInAsMaren(page, platform)
    await openList(page, 'Harbour Hall', 'Seat measurements')
    await loadAll(page)
    // `loadAll` leaves the list scrolled to its end. Row 1 has to be back before titles are picked
    // by their position.
    await page.evaluate(`${BOX}.scrollTop = 0`)
    await page.getByText('Measure row 1, seat 1', { exact: true }).waitFor()

    const openings: number[] = []
    const detail = page.getByRole('region', { name: 'Time tracked' })
    for (let opening = 0; opening < OPENINGS; opening++) {
      // The wait for the panel's detail is outside the timed script, but Escape must not come
      // before the panel is there.
      openings.push(await page.evaluate(timed(`document.querySelectorAll('[data-task-title]')[3].click()`)))
      await detail.waitFor()
      await page.keyboard.press('Escape')
      // Otherwise an animation still running from this closing would add to the time of the next
      // opening.
      await page.waitForFunction(() => document.getAnimations().length === 0)
    }
    return { openMs: median(openings), idlePaths: thenIdle ? await pathsAskedWhileIdle(platform) : [] }
  } finally {
    await stop()
  }
}

async function pathsAskedWhileIdle({ faults }: Platform): Promise<string[]> {
  const paths: string[] = []
  // Every request asks whether a fault applies to it.
  faults.take = (_method, path) => void paths.push(path)
  await sleep(IDLE_MS)
  return paths
}
