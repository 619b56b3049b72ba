// What the benchmarks over a long list share.
import type { Page } from 'playwright-core'

const LOAD_LIMIT_MS = 300_000
export const BOX = `document.querySelector('[data-column-key]').closest('.overflow-auto')`

/** Stays at the end of the list until it has no further page. */
export async function loadAll(page: Page) {
  const isAtEnd = `(() => {
    ${BOX}.scrollTop = ${BOX}.scrollHeight
    return document.querySelector('[data-item-key^="add:"]') && !document.querySelector('[data-item-key^="more:"]')
  })()`
  const giveUpAt = Date.now() + LOAD_LIMIT_MS
  while (!(await page.evaluate(`Boolean(${isAtEnd})`))) {
    if (Date.now() > giveUpAt) throw new Error('The list did not load to its end')
    await page.evaluate('new Promise(requestAnimationFrame)')
  }
}

/** The page's work from the action to the end of the frame that shows it, without the wait for that frame. */
export const timed = (action: string) => `(async () => {
  await new Promise(requestAnimationFrame)
  const startedAt = performance.now()
  ;${action}
  await new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = resolve
    port2.postMessage(null)
  })
  return performance.now() - startedAt
})()`
