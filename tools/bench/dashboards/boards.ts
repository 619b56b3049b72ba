import type { Page } from 'playwright-core'
import type { DashboardWidget } from '../../../src/bridge/dashboards/dashboards'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import type { Board } from '../../../stand_in/platform/dashboards/board'
import { dashboardStore } from '../../../stand_in/platform/dashboards/dashboard-store'
import { openDashboard } from '../../../tests/journeys/dashboards/open-dashboard'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { type Figure, median } from '../figure'
import { mainThreadMs } from '../main-thread-ms'

const RETURNS = 30
const POINTER_MOVES = 300

/** Going back to a dashboard that was read before, and reading a long trend with the pointer. */
export async function measure(): Promise<Figure[]> {
  const { page, platform, stop } = await launchWithPlatform({
    async prepare(state) {
      const store = await dashboardStore(state).all()
      const sharedWith = 'everybody'
      for (const board of [trendOf(30), trendOf(400)]) {
        // The board's name also serves as its id and file, and pointerMs opens the board by that
        // same name.
        store.push({ ...{ id: board.name, file: board.name, name: board.name, board, sharedWith }, updatedAt: '' })
      }
    },
  })
  try {
    await signInAsMaren(page, platform)
    await page.getByRole('article').first().waitFor()
    // With null for the way back, the script leaves to "Clips" and the timed click is on "Calls".
    const calls = await returnMs(page, 'Calls', null, 'article')
    await openDashboard(page, 'Company overview')
    const dashboard = await returnMs(page, 'Home', 'Company overview', '[aria-label="Dashboard cards"]')
    const short = await pointerMs(page, '30 points')
    const long = await pointerMs(page, '400 points')
    return [
      { name: 'Back to a dashboard', unit: 'ms', value: dashboard, baseline: { name: 'to the calls', value: calls } },
      {
        name: 'Pointer over 400 points',
        unit: 'ms',
        value: long,
        baseline: { name: 'over 30', value: short },
      },
    ]
  } finally {
    await stop()
  }
}

function trendOf(count: number): Board {
  // The values run from 0 to 16 and start over, so day 20 has the value 3.
  const points = Array.from({ length: count }, (_, day) => ({
    label: `Day ${day}`,
    value: day % 17,
    display: `${day}`,
  }))
  const trend: DashboardWidget = {
    ...{ id: 'trend', title: 'Trend', style: 'bars', points, comparison: null, empty: null, notes: [] },
    kind: 'trend',
  }
  const read = () => ({ rows: [{ widgets: [trend] }] })
  return { name: `${count} points`, owner: PEOPLE.noor, sharedWith: 'everybody', pages: [{ name: 'Trend', read }] }
}

/** From the click to the frame that shows what was kept. */
async function returnMs(page: Page, away: string, back: string | null, shown: string): Promise<number> {
  const times: number[] = []
  while (times.length < RETURNS) {
    times.push(
      await page.evaluate(
        async ([leave, goBack, selector]) => {
          const frame = () => new Promise<number>(requestAnimationFrame)
          const entry = (name: string) =>
            [...document.querySelectorAll<HTMLElement>('nav button')].find(({ textContent }) => textContent === name)
          // This click is not timed. It only leaves the view, so that the later click has
          // something to return to.
          entry(goBack === null ? 'Clips' : leave)?.click()
          // Two frames let the other view be drawn before the clock starts.
          await frame()
          await frame()
          // Both times are frame timestamps, so the result is the distance between two frames. It
          // cannot fall below one frame's length, and it grows when the work after the click
          // delays the next frame.
          const clickedAt = await frame()
          entry(goBack ?? leave)?.click()
          const paintedAt = await frame()
          // Content that arrives a frame later fails the benchmark instead of counting as a slower
          // return.
          if (!document.querySelector(selector)) throw new Error('What was kept was not there in the next frame')
          return paintedAt - clickedAt
        },
        [away, back, shown] as const,
      ),
    )
  }
  return median(times)
}

/** Every move is long enough to reach another period, in the short trend too. */
async function pointerMs(page: Page, name: string): Promise<number> {
  await openDashboard(page, name)
  const box = await page.locator('main svg[viewBox$=" 220"]').first().boundingBox()
  if (!box) throw new Error('The chart is not on the page')
  return mainThreadMs(page, async () => {
    for (let move = 0; move < POINTER_MOVES; move += 1) {
      // Steps of 37 modulo 100 visit 100 different places before repeating: 0%, 37%, 74%, 11% and
      // so on. Neighbouring moves are thus at least 37% of the span apart. The span begins 60
      // pixels from the left edge and ends 20 before the right.
      await page.mouse.move(box.x + 60 + (((move * 37) % 100) / 100) * (box.width - 80), box.y + 80)
    }
  })
}
