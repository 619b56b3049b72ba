/*
 * Exercises the page of a single call: its panes, its error messages, its scrolling, and the
 * controls of a notetaker that is still running. `beforeEach` signs in, opens the list of calls
 * and waits for the first one, so the tests start from there and usually go on with `open`.
 * Trouble comes from faults on the calls path, and the platform's clock can be moved ahead through
 * `aheadMs`. Many checks look at the focus, since the page has to work by keyboard.
 */
import type { Locator, Page } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import type { Platform } from '../../../stand_in/platform/start-platform'
import { expectAccessible } from '../expect-accessible'
import type { RunningApp } from '../launch-app'
import { signedInApp } from '../signed-in-app'

const RUNNING = 'Harbour Hall: panels for the side walls'
const ENDED = 'Grain Street Offices: open floor, three options'
const CALLS = '/api/desktop/calls/'

let platform: Platform
let app: RunningApp
let page: Page
let aheadMs: number

beforeEach(async () => {
  // The platform's `now` reads this variable at every call, so raising it in mid-test moves the
  // clock without waiting. Setting it back to zero keeps one test's jump out of the next.
  aheadMs = 0
  const now = () => Date.now() + aheadMs
  ;({ platform, app, page } = await signedInApp({ platform: { now }, app: { reducedMotion: true } }))
  await page.getByRole('button', { name: 'Calls', exact: true }).click()
  await page.getByRole('article').first().waitFor()
})

const title = (name: string) => page.getByRole('heading', { level: 1, name })
const back = () => page.getByRole('button', { name: 'Back to calls' })
/**
 * Several status regions can hold the same text; `first` keeps the wait from failing on more than
 * one match.
 */
const announced = (text: string) => page.getByRole('status').filter({ hasText: text }).first().waitFor()
const focused = () => page.evaluate(() => document.activeElement?.getAttribute('aria-label'))

async function open(name: string) {
  await page.getByRole('button', { name, exact: true }).click()
  await title(name).waitFor()
}

test('a call opens with the focus on the back button, and its panes keep their size', async () => {
  await open(ENDED)
  expect(await focused()).toBe('Back to calls')
  await expectAccessible(page)

  const divider = page.getByRole('separator', { name: 'Resize the panes' })
  const share = async () => Number(await divider.getAttribute('aria-valuenow'))
  const before = await share()
  // One arrow key must move the divider, so that resizing doesn't depend on a mouse.
  await divider.press('ArrowLeft')
  expect(await share()).toBeLessThan(before)
  const { x = 0, y = 0 } = (await divider.boundingBox()) ?? {}
  const panel = await page.getByRole('tabpanel').first().boundingBox()
  expect(panel && panel.x + panel.width).toBeLessThanOrEqual(x) // Its scroll bar is at its right edge.
  // The grip starts 12 pixels inside the divider's box, clear of the panel's scroll bar, and the
  // drag goes 60 pixels to the right, from x + 12 to x + 72.
  await page.mouse.move(x + 12, y + 200)
  await page.mouse.down()
  await page.mouse.move(x + 72, y + 200)
  await page.mouse.up()
  const chosen = await share()
  expect(chosen).toBeGreaterThan(before)

  await back().click()
  await open(RUNNING)
  // The chosen size belongs to the page and not to one call, so it holds for another call as well.
  // A double click goes back to the share from before any resizing.
  expect(await share()).toBe(chosen)
  await divider.dblclick()
  expect(await share()).toBe(before)
})

test('a deleted call and a failed load each show their message', async () => {
  platform.faults.add({ kind: 'refuse', status: 404, code: 'not_found', path: CALLS })
  await page.getByRole('button', { name: ENDED, exact: true }).click()
  await page.getByRole('heading', { name: "This call isn't here" }).waitFor()
  await expectAccessible(page)
  await back().press('Enter')

  platform.faults.clear()
  // Unlike the 404 above, which says that the call is gone, a 503 may pass, so this message comes
  // with a button to try again.
  platform.faults.add({ kind: 'refuse', status: 503, code: 'upstream_error', path: CALLS })
  await page.getByRole('button', { name: ENDED, exact: true }).click()
  await page.getByRole('alert').filter({ hasText: "Couldn't load this call." }).waitFor()
  await expectAccessible(page)
  platform.faults.clear()
  await page.getByRole('button', { name: 'Try again' }).press('Enter')
  await title(ENDED).waitFor()
  // Once the retry has worked, its button is gone, and the focus goes where it would be after a
  // normal opening.
  expect(await focused()).toBe('Back to calls')
})

test('the connection drops while a call is open, and recovers', async () => {
  await open(RUNNING)
  platform.faults.add({ kind: 'drop', path: CALLS })
  // Nothing is clicked after the fault is added: the open page has to notice the loss by itself,
  // and the recovery too.
  await announced("Can't see the notetaker right now")
  await expectAccessible(page)
  platform.faults.clear()
  await page.getByRole('button', { name: 'Stop', exact: true }).waitFor()
})

test('in a small window the whole page scrolls, and the header with its buttons stays', async () => {
  await app.press('resizeWindow', 960, 600)
  await open(RUNNING)
  const top = async (part: Locator) => (await part.boundingBox())?.y
  const transcript = page.getByRole('region', { name: 'Transcript' })
  await transcript.hover()
  await page.mouse.wheel(0, 2_000)
  await expect.poll(() => top(transcript)).toBeLessThan(0)
  // Focusing a button scrolls it into view if it is hidden. That the transcript stays above the
  // window's edge shows that the header had never left.
  await page.getByRole('button', { name: 'Pause', exact: true }).focus()
  expect(await top(transcript)).toBeLessThan(0)
  expect(await top(title(RUNNING))).toBeGreaterThan(0)
})

test('the notetaker is paused, resumed and stopped on a slow platform, and no older state flickers back', async () => {
  await open(RUNNING)
  await expectAccessible(page)
  await page.evaluate(() => {
    const seen = [document.querySelector('[data-live-state]')?.getAttribute('data-live-state')]
    // Kept on `window` because separate `evaluate` calls share no variables, only the page's
    // globals.
    Object.assign(window, { seen })
    new MutationObserver(() => {
      const state = document.querySelector('[data-live-state]')?.getAttribute('data-live-state')
      // The observer fires for any change in the body, so a state is noted only when it differs
      // from the last one.
      if (state !== seen.at(-1)) seen.push(state)
    }).observe(document.body, { subtree: true, childList: true, attributes: true })
  })
  const seen = () => page.evaluate(() => (window as unknown as { seen: string[] }).seen)
  const press = (name: string) => page.getByRole('button', { name, exact: true }).press('Enter')

  // With answers 1.2 seconds late, one requested before a click can arrive after it and carry the
  // old state.
  platform.faults.add({ kind: 'slow', ms: 1_200, path: CALLS })
  await press('Pause')
  await page.getByRole('button', { name: 'Resume' }).waitFor()
  await press('Resume')
  await expectAccessible(page)
  await press('Record again')
  await page.getByRole('button', { name: 'Pause', exact: true }).waitFor()
  await page.waitForTimeout(3_500) // Long enough for one poll and its response.
  // If a late answer brought the old state back after "Pause", the list would read recording,
  // paused, recording, paused, recording.
  expect(await seen()).toEqual(['recording', 'paused', 'recording'])

  await press('Stop')
  // The dialog starts on the harmless choice, so a second Enter by mistake doesn't end the
  // recording. Escape gives the focus back to the button that opened it.
  expect(await page.evaluate(() => document.activeElement?.textContent)).toBe('Keep recording')
  await page.keyboard.press('Escape')
  expect(await page.evaluate(() => document.activeElement?.textContent)).toBe('Stop')
  await press('Stop')
  await press('Stop recording')
  await announced('Recording stopped')
  await announced('Writing notes')
  await expectAccessible(page)

  platform.faults.clear()
  aheadMs += 30_000
  // After the jump of 30 seconds the platform has finished processing. The final `undefined` means
  // that no element with a live state is left on the page.
  await expect.poll(seen).toEqual(['recording', 'paused', 'recording', 'processing', undefined])
  await page.locator('video[src]').waitFor() // There was none yet when the page was opened.
})
