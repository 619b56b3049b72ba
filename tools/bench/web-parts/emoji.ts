import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { type Figure, median } from '../figure'

/** An arrow key in the grid of all emoji, against one among a few search results. */
export async function measure(): Promise<Figure[]> {
  const { page, stop } = await launchWithPlatform()
  try {
    await page.evaluate(() => history.replaceState(null, '', '#gallery/pickers'))
    await page.reload()
    await page.getByRole('button', { name: 'Pick an icon' }).click()
    const pressArrows = async () => {
      await page.locator('[data-emoji-pos]').first().focus()
      return median(await page.evaluate<number[]>(PRESS_ARROWS))
    }
    const amongAll = await pressArrows()
    await page.getByLabel('Search emoji').fill('book')
    const results = await page.locator('[data-emoji-pos]').count()
    const baseline = { name: `among ${results} results`, value: await pressArrows() }
    return [{ name: 'An arrow key among all emoji, painted', unit: 'ms', value: amongAll, baseline }]
  } finally {
    await stop()
  }
}

/** From a key at the start of a frame to the first task after that frame's paint. */
const PRESS_ARROWS = `(async () => {
  const times = []
  for (let press = 0; press < 200; press++) {
    await new Promise(requestAnimationFrame)
    const startedAt = performance.now()
    const key = press % 10 < 5 ? 'ArrowRight' : 'ArrowLeft'
    document.activeElement.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
    await scheduler.postTask(() => {}, { priority: 'user-blocking' })
    times.push(performance.now() - startedAt)
  }
  return times
})()`
