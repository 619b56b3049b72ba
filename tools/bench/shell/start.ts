import { execFileSync } from 'node:child_process'
import type { Page } from 'playwright-core'
import { launchApp, type RunningApp } from '../../../tests/journeys/launch-app'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { type Figure, median } from '../figure'

const STARTS = 5
/** Whatever is still painted after the load event is painted within this time. */
const SETTLE_MS = 500
const LIST_LIMIT_MS = 30_000
const EMPTY_WINDOW = { entry: 'stand_in/desktop/empty-window.ts' }

type Start = Awaited<ReturnType<typeof timeStart>>

/** From the start of the process to what a person sees, against an empty window. */
export async function measure(): Promise<Figure[]> {
  const empty: Start[] = []
  const signedOut: Start[] = []
  const lists: Awaited<ReturnType<typeof timeToCallsList>>[] = []
  const { platform, app, relaunch, stop } = await launchWithPlatform()
  try {
    await signInAsMaren(app.page, platform)
    await app.page.getByRole('article').first().waitFor()
    await app.quit()
    // Interleaved, so that other load on the machine affects all three alike.
    for (let round = 0; round < STARTS; round += 1) {
      empty.push(await timeStart(EMPTY_WINDOW))
      signedOut.push(await timeStart({ env: platform.env }))
      lists.push(await timeToCallsList(relaunch))
    }
  } finally {
    await stop()
  }

  const of = (starts: Start[], part: keyof Start) => median(starts.map((start) => start[part]))
  const baseline = { name: 'an empty window', value: of(empty, 'loadedMs') }
  return [
    { name: 'Start to the first paint', unit: 'ms', value: of(signedOut, 'firstPaintMs'), baseline },
    { name: 'Start to a usable window', unit: 'ms', value: of(signedOut, 'usableMs'), baseline },
    {
      name: 'Signed-in start to the painted calls list',
      unit: 'ms',
      value: median(lists.map(({ ms }) => ms)),
      baseline,
    },
    {
      name: 'Scripts loaded for the calls list',
      unit: 'times',
      value: median(lists.map(({ scripts }) => scripts)),
      baseline: { name: 'the goal', value: 3 },
    },
    {
      name: 'Memory of the main process',
      unit: 'MB',
      value: of(signedOut, 'memoryMb'),
      baseline: { name: 'an empty window', value: of(empty, 'memoryMb') },
    },
  ]
}

async function timeStart(options: Parameters<typeof launchApp>[0]) {
  const startedAt = Date.now()
  const app = await launchApp(options)
  try {
    const { loadedAt, firstPaintAt, usableAt } = await readPaintTimes(app.page)
    return {
      loadedMs: loadedAt - startedAt,
      firstPaintMs: firstPaintAt - startedAt,
      usableMs: usableAt - startedAt,
      memoryMb: Number(execFileSync('ps', ['-o', 'rss=', '-p', String(app.pid)], { encoding: 'utf8' })) / 1024,
    }
  } finally {
    await app.stop()
  }
}

/** The page records these itself, so asking late changes nothing. It is usable once its largest content is painted. */
function readPaintTimes(page: Page) {
  return page.evaluate(async (settleMs) => {
    let largest: PerformanceEntry | undefined
    const observer = new PerformanceObserver((list) => {
      largest = list.getEntries().at(-1)
    })
    observer.observe({ type: 'largest-contentful-paint', buffered: true })
    await new Promise((resolve) => setTimeout(resolve, settleMs))

    const [navigation] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[] // As asked for.
    const [firstPaint] = performance.getEntriesByName('first-contentful-paint')
    return {
      loadedAt: performance.timeOrigin + (navigation?.loadEventEnd ?? Number.NaN),
      firstPaintAt: performance.timeOrigin + (firstPaint?.startTime ?? 0), // An empty window paints nothing.
      usableAt: performance.timeOrigin + (largest?.startTime ?? 0),
    }
  }, SETTLE_MS)
}

/** An upper bound: if the list is painted before we are attached to the page, that delay counts too. */
async function timeToCallsList(relaunch: () => Promise<RunningApp>) {
  const startedAt = Date.now()
  const app = await relaunch()
  const { paintedAt, scripts } = await app.page.evaluate(async (limitMs) => {
    while (!document.querySelector('article')) {
      if (performance.now() > limitMs) throw new Error('The calls list did not appear')
      await new Promise(requestAnimationFrame)
    }
    const firstCall = performance.now()
    await new Promise(requestAnimationFrame)
    const paintedAt = Date.now()
    const loaded = performance.getEntriesByType('resource') as PerformanceResourceTiming[] // As asked for.
    const isScript = ({ name, startTime }: PerformanceResourceTiming) => /\.js$/.test(name) && startTime < firstCall
    return { paintedAt, scripts: loaded.filter(isScript).length }
  }, LIST_LIMIT_MS)
  await app.quit()
  return { ms: paintedAt - startedAt, scripts }
}
