/*
 * Measures what a pointer move costs while a card is held in mid-drag, on a small board and on a
 * large one. Each size gets its own app and platform, and the cards are loaded before the drag
 * starts, which keeps that work out of the figures. The moves are synthetic events sent inside the
 * page, so the time for Playwright's own call is not counted.
 */
import type { Page } from 'playwright-core'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { column, holdOver, openBoard } from '../../../tests/journeys/tasks/board-cards'
import { type Figure, median } from '../figure'
import { timed } from './long-list'

const FRAMES = 90
const LOAD_LIMIT_MS = 120_000

/** A frame of a drag, on a board with 1,000 cards loaded and on one of 20. */
export async function measure(): Promise<Figure[]> {
  const small = await measureDrag(20)
  const large = await measureDrag(1_000)
  return [
    { name: 'Drag frame among 1,000 cards', unit: 'ms', value: large, baseline: { name: 'among 20', value: small } },
  ]
}

async function measureDrag(tasks: number): Promise<number> {
  const { page, platform, stop } = await launchWithPlatform({ platform: { tasks } })
  try {
    await signInAsMaren(page, platform)
    await openBoard(page, 'Harbour Hall', 'Seat measurements')
    await loadAll(page)

    const cards = column(page, 'open').locator('[data-task-id]')
    await holdOver(cards.first(), cards.nth(1))
    const { x = 0, y = 0 } = (await cards.nth(1).boundingBox()) ?? {}
    const frames: number[] = []
    // Measured from the top of the second card, the pointer goes from 300 px at frame 0 up to 60
    // px at frame 6, then back to 260 px at frame 11, and starts over at frame 12.
    for (let frame = 0; frame < FRAMES; frame++) {
      // Down and up the column, half a card a frame, so that many frames find a new target.
      const point = `clientX: ${x + 100}, clientY: ${y + 60 + 40 * Math.abs((frame % 12) - 6)}`
      frames.push(await page.evaluate(timed(`document.dispatchEvent(new PointerEvent('pointermove', { ${point} }))`)))
    }
    return median(frames)
  } finally {
    await stop()
  }
}

/**
 * Each poll clicks the load buttons it finds, and the first poll that finds none ends the wait.
 * Past the limit `waitForFunction` throws.
 */
async function loadAll(page: Page) {
  const pressLoadMore = `(() => {
    const buttons = [...document.querySelectorAll('[data-board-scroll] button')]
    const waiting = buttons.filter(({ textContent }) => /^Load/.test(textContent))
    for (const button of waiting) button.click()
    return waiting.length === 0
  })()`
  await page.waitForFunction(pressLoadMore, null, { timeout: LOAD_LIMIT_MS, polling: 100 })
}
