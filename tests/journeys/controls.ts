// Finding and working controls, for journeys and pictures of any area.
import type { Locator, Page } from 'playwright-core'

/** A text must be the button's whole name. */
export const button = (within: Page | Locator, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true })

/** One key after the other. */
export async function press(page: Page, ...keys: string[]) {
  for (const key of keys) await page.keyboard.press(key)
}

/** Opens the search, and closes it again. */
export async function lookAtSearch(page: Page) {
  const search = page.getByRole('dialog').getByRole('combobox')
  await press(page, 'Control+k')
  await search.waitFor()
  await press(page, 'Escape')
  await search.waitFor({ state: 'detached' })
}

export const expectFocusOn = (control: Locator) => control.and(control.page().locator(':focus')).waitFor()

/** Waits until nothing fades or slides any more. Spinners and countdowns, which go on for long, aren't waited for. */
export async function transitionsEnded(page: Page) {
  await page.waitForFunction(() =>
    document
      .getAnimations()
      .every(({ playState, effect }) => playState !== 'running' || Number(effect?.getComputedTiming().endTime) > 1000),
  )
}

/** Runs in the page: from now on, each return to the window comes after two minutes elsewhere. */
export function returnAfterMinutes() {
  const now = Date.now
  let awayMs = 0
  Date.now = () => now() + awayMs
  window.addEventListener('focus', () => (awayMs += 120_000), { capture: true })
}
