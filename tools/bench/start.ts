import { execFileSync } from 'node:child_process'
import type { Page } from 'playwright-core'
import { launchApp } from '../../tests/journeys/launch-app'
import { type Figure, median } from './figure'

const STARTS = 5
const SETTLE_MS = 500 // What is still to come after the window has loaded comes within it.
const EMPTY_WINDOW = { entry: 'stand_in/desktop/empty-window.ts' }

/** From the start of the process to what a person sees, against a window with nothing in it. */
export async function measureStart(env: Record<string, string>): Promise<Figure[]> {
  const app: Start[] = []
  const empty: Start[] = []
  for (let start = 0; start < STARTS; start += 1) {
    empty.push(await startOnce(EMPTY_WINDOW))
    app.push(await startOnce({ env }))
  }
  const figure = (name: string, unit: Figure['unit'], part: keyof Start, emptyPart = part): Figure => ({
    name,
    unit,
    measured: median(app.map((start) => start[part])),
    baseline: { name: 'an empty window', measured: median(empty.map((start) => start[emptyPart])) },
  })
  return [
    figure('Start to the first paint', 'ms', 'firstPaintMs', 'loadedMs'),
    figure('Start to a usable window', 'ms', 'usableMs', 'loadedMs'),
    figure('Memory of the main process', 'MB', 'memoryMb'),
  ]
}

type Start = Awaited<ReturnType<typeof startOnce>>

async function startOnce(options: Parameters<typeof launchApp>[0]) {
  const startedAt = Date.now()
  const app = await launchApp(options)
  try {
    const { loadedAt, firstPaintAt, usableAt } = await momentsOf(app.page)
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

/** The page kept them itself, so it doesn't matter that we ask late. Usable: its largest content is painted. */
function momentsOf(page: Page) {
  return page.evaluate(async (settleMs) => {
    let largest: PerformanceEntry | undefined
    const observer = new PerformanceObserver((list) => {
      largest = list.getEntries().at(-1)
    })
    observer.observe({ type: 'largest-contentful-paint', buffered: true })
    await new Promise((resolve) => setTimeout(resolve, settleMs))

    const [loaded] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
    const [firstPaint] = performance.getEntriesByName('first-contentful-paint')
    return {
      loadedAt: performance.timeOrigin + (loaded?.loadEventEnd ?? 0),
      firstPaintAt: performance.timeOrigin + (firstPaint?.startTime ?? 0), // An empty window paints nothing.
      usableAt: performance.timeOrigin + (largest?.startTime ?? 0),
    }
  }, SETTLE_MS)
}
