/*
 * Times the drag of a workload bar and the opening of the workload tab, with a newly launched app
 * for each setup. A drag starts with the real mouse and goes on with events sent from a script in
 * the page, so the timed part needs no mouse commands from outside. Opening is paired with the
 * bare request for the same place, which shows how much of the time the data takes. Medians of the
 * times become the figures.
 */
import { placeQueryOf } from '../../../src/renderer/tasks/web/web-place'
import { placeNamed } from '../../../stand_in/platform/tasks/tasks-for'
import { button } from '../../../tests/journeys/controls'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { boxOf } from '../../../tests/journeys/tasks/timeline-bars'
import { openWorkload } from '../../../tests/journeys/tasks/workload-bars'
import { type Figure, median } from '../figure'
import { timed } from './long-list'

const FRAMES = 90
const MANY_TASKS = 10_000
const TIMES = 5

/**
 * A frame of a drag in which every step finds another week, among 1,000 bars and among 50, and opening the tab of a
 * list with 10,000 tasks.
 */
export async function measure(): Promise<Figure[]> {
  // One launch after the other, because two apps at once would slow each other's frames.
  const small = await measureDrag(100)
  const large = await measureDrag(2_750)
  return [
    {
      name: `Drag frame among ${large.bars} bars of the workload`,
      unit: 'ms',
      value: large.frame,
      baseline: { name: `among ${small.bars}`, value: small.frame },
    },
    await measureOpening(),
  ]
}

async function measureOpening(): Promise<Figure> {
  const { page, platform, stop } = await launchWithPlatform({ platform: { tasks: MANY_TASKS } })
  try {
    await signInAsMaren(page, platform)
    await openWorkload(page, 'Harbour Hall', 'Seat measurements')
    const request = `/api/views/workload?${placeQueryOf(placeNamed(platform, 'Seat measurements').scope)}`
    const openings: number[] = []
    const requests: number[] = []
    for (let time = 0; time < TIMES; time++) {
      // Leaves the tab until its bars are gone. OPEN ends at the first frame that has a bar, so a
      // leftover one would cut the timing short.
      await button(page, 'Forms').click()
      await page.getByTestId('workload-bar').first().waitFor({ state: 'detached' })
      requests.push(await page.evaluate(timed(ASK(request))))
      openings.push(await page.evaluate(timed(OPEN)))
    }
    return {
      name: `Opening the workload of ${MANY_TASKS} tasks, painted`,
      unit: 'ms',
      value: median(openings),
      baseline: { name: 'the bare request', value: median(requests) },
    }
  } finally {
    await stop()
  }
}

/**
 * The path lands between single quotes in the page's script, so it must not contain one.
 */
const ASK = (path: string) => `await vemra.tasks.webRequest({ method: 'GET', path: '${path}', body: null })`

/** Until a frame in which the bars are there. */
const OPEN = `[...document.querySelectorAll('button')].find(({ textContent }) => textContent === 'Workload').click()
  do await new Promise(requestAnimationFrame)
  while (!document.querySelector('[data-testid="workload-bar"]'))`

async function measureDrag(tasks: number) {
  const { page, platform, stop } = await launchWithPlatform({ platform: { tasks } })
  try {
    await signInAsMaren(page, platform)
    await openWorkload(page, 'Harbour Hall', 'Seat measurements')
    const all = page.getByTestId('workload-bar')
    const bars = await all.count()
    await all.first().hover()
    await page.mouse.down()
    const row = page.locator('tr', { has: all.first() }).locator('[data-drop-cell]')
    // Read once as plain numbers, so that no timed frame has to measure a cell.
    const [first, second] = [await boxOf(row.nth(0)), await boxOf(row.nth(1))]
    await page.mouse.move(second.middleX, second.y + 60, { steps: 3 })
    await page.getByTestId('workload-drag-copy').waitFor()
    const frames: number[] = []
    for (let frame = 0; frame < FRAMES; frame++) {
      // Even frames go to the second cell and odd ones to the first, while the height cycles
      // through five pixels. Frame 0 is at first.y + 60, frame 1 at first.y + 61, and the points
      // repeat after ten frames.
      const point = `clientX: ${frame % 2 ? first.middleX : second.middleX}, clientY: ${first.y + 60 + (frame % 5)}`
      frames.push(await page.evaluate(timed(`document.dispatchEvent(new PointerEvent('pointermove', { ${point} }))`)))
    }
    return { bars, frame: median(frames) }
  } finally {
    await stop()
  }
}
