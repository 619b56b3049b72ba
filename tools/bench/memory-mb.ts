import type { Page } from 'playwright-core'

/** What the page's scripts hold after a garbage collection, with their byte arrays. */
export async function memoryMb(page: Page): Promise<number> {
  const session = await page.context().newCDPSession(page)
  await session.send('HeapProfiler.collectGarbage')
  const { usedSize, backingStorageSize } = await session.send('Runtime.getHeapUsage')
  await session.detach()
  return (usedSize + backingStorageSize) / 1024 / 1024
}
