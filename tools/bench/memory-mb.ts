import { createWriteStream } from 'node:fs'
import type { Page } from 'playwright-core'
import type { RunningApp } from '../../tests/journeys/launch-app'

/** What the page's scripts hold after a garbage collection, with their byte arrays. */
export async function memoryMb(page: Page): Promise<number> {
  const session = await page.context().newCDPSession(page)
  await session.send('HeapProfiler.collectGarbage')
  const { usedSize, backingStorageSize } = await session.send('Runtime.getHeapUsage')
  await session.detach()
  return (usedSize + backingStorageSize) / 1024 / 1024
}

/** The same for the main process. */
export async function mainMemoryMb(app: RunningApp): Promise<number> {
  await app.press('reportMemory')
  const [bytes] = await app.takeRecorded('process.memory')
  return Number(bytes) / 1024 / 1024
}

/** For the memory panel of Chromium's developer tools: `<path>-page.heapsnapshot` and `<path>-main.heapsnapshot`. */
export async function writeHeapSnapshots(page: Page, app: RunningApp, path: string) {
  await app.press('writeHeapSnapshot', `${path}-main.heapsnapshot`)
  const file = createWriteStream(`${path}-page.heapsnapshot`)
  const session = await page.context().newCDPSession(page)
  session.on('HeapProfiler.addHeapSnapshotChunk', ({ chunk }) => file.write(chunk))
  await session.send('HeapProfiler.takeHeapSnapshot', { reportProgress: false })
  await session.detach()
  await new Promise<void>((resolve) => file.end(resolve))
}
