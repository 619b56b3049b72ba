import type { Page } from 'playwright-core'

/** What the page's main thread spends on script, style, layout and paint while `run` lasts. */
export async function mainThreadMs(page: Page, run: () => Promise<unknown>): Promise<number> {
  const session = await page.context().newCDPSession(page)
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  const busyMs = async () => {
    const { metrics } = await session.send('Performance.getMetrics')
    return (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN) * 1_000
  }
  const before = await busyMs()
  await run()
  const spent = (await busyMs()) - before
  await session.detach()
  return spent
}
