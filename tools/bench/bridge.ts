/*
 * Times 300 calls from a page to main, once through the app's own bridge and once through a
 * minimal app whose handler returns null. Each app is launched, timed and stopped before the next
 * starts, and the two medians become the figure and its baseline.
 */
import type { Page } from 'playwright-core'
import { launchApp } from '../../tests/journeys/launch-app'
import { type Figure, median } from './figure'

const CALLS = 300

/** A page's question to main and back, against the channel that carries it. */
export async function measureBridge(env: Record<string, string>): Promise<Figure[]> {
  return [
    {
      name: 'A bridge call',
      unit: 'ms',
      measured: await timeCalls({ env }, 'vemra.app.getInfo()'),
      baseline: {
        name: 'the bare channel',
        measured: await timeCalls({ entry: 'tools/bench/bare-channel.ts' }, 'bareChannel()'),
      },
    },
  ]
}

async function timeCalls(options: Parameters<typeof launchApp>[0], call: string): Promise<number> {
  const app = await launchApp(options)
  try {
    return median(await callTimes(app.page, call))
  } finally {
    await app.stop()
  }
}

function callTimes(page: Page, call: string): Promise<number[]> {
  // The loop runs inside the page, so no time holds a round trip of the test driver. `call` is
  // pasted in as source text and must be an expression to await.
  return page.evaluate(`(async () => {
    const times = []
    while (times.length < ${CALLS}) {
      const askedAt = performance.now()
      await ${call}
      times.push(performance.now() - askedAt)
    }
    return times
  })()`)
}
