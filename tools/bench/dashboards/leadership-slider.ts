/*
 * Times one arrow key on the slider of a leadership board in the gallery, with 300 clients and
 * then with 30. The two cases share a page, which is reloaded in between with another number of
 * rows.
 */
import type { Page } from 'playwright-core'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { type Figure, median } from '../figure'

const CLIENTS = 300
const FEW_CLIENTS = 30

/** The whole board follows the target margin while it is moved. */
export async function measure(): Promise<Figure[]> {
  const { page, stop } = await launchWithPlatform()
  try {
    const value = await stepMs(page, CLIENTS)
    const baseline = { name: `with ${FEW_CLIENTS}`, value: await stepMs(page, FEW_CLIENTS) }
    return [{ name: `A step of the target margin, with ${CLIENTS} clients`, unit: 'ms', value, baseline }]
  } finally {
    await stop()
  }
}

async function stepMs(page: Page, clients: number): Promise<number> {
  await page.evaluate((count) => {
    // The number is stored before the reload because session storage outlasts it, whereas the
    // state of the running app does not.
    sessionStorage.setItem('gallery-rows', String(count))
    history.replaceState(null, '', '#gallery/leadership/gallery/saved-board')
  }, clients)
  await page.reload()
  await page.getByRole('slider').scrollIntoViewIfNeeded()
  // Forty keys go right and left in turn, so the slider stays within a step of where it began.
  return median(await page.evaluate<number[]>(MOVE_SLIDER))
}

/** From a key at the start of a frame to the first task after that frame's paint. */
const MOVE_SLIDER = `(async () => {
  const slider = document.querySelector('[role="slider"]')
  const times = []
  for (let step = 0; step < 40; step += 1) {
    await new Promise(requestAnimationFrame)
    const startedAt = performance.now()
    slider.dispatchEvent(new KeyboardEvent('keydown', { key: step % 2 ? 'ArrowLeft' : 'ArrowRight', bubbles: true }))
    await scheduler.postTask(() => {}, { priority: 'user-blocking' })
    times.push(performance.now() - startedAt)
  }
  return times
})()`
