/*
 * Times a call from the page to main through the app's bridge, and the same trip over a bare
 * channel. `timeCalls` launches an app for each, so the two never share a process, and `callTimes`
 * loops inside the page. The calls run one after another, so none waits behind another.
 */
import type { Page } from 'playwright-core'
import { launchApp } from '../../../tests/journeys/launch-app'
import { type Figure, median } from '../figure'

const CALLS = 300

/** A round trip from a page to main, against the bare IPC channel. */
export async function measure(): Promise<Figure[]> {
  return [
    {
      name: 'A bridge call',
      unit: 'ms',
      value: await timeCalls({}, 'vemra.app.getInfo()'),
      baseline: {
        name: 'the bare channel',
        value: await timeCalls({ entry: 'tools/bare-channel/main.ts' }, 'bareChannel()'),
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
  // The call is pasted in as source and timed by the page's own clock, which keeps Playwright's
  // messages out of the result.
  return page.evaluate(`(async () => {
    const times = []
    while (times.length < ${CALLS}) {
      const startedAt = performance.now()
      await ${call}
      times.push(performance.now() - startedAt)
    }
    return times
  })()`)
}
