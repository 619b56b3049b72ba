/*
 * Drives the organizing of calls through the app's own controls and checks the outcome on the
 * screen, in the platform's store, and once in a second person's app. The first journey follows
 * one call from client and tag through sharing to deletion. The second makes and deletes a
 * playlist, then reorders another by mouse and by keyboard. Both look at where the focus lands
 * after a menu, dialog or row is done with, and the steps build on each other, so their order
 * matters.
 */
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { callStore } from '../../../stand_in/platform/calls/call-store'
import { FULL_REVIEW_CALL_ID } from '../../../stand_in/platform/calls/create-call-history'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { expectAccessible } from '../expect-accessible'
import { launchApp } from '../launch-app'
import { signInAs } from '../sign-in-as'
import { signedInApp } from '../signed-in-app'
import { chooseFromCallMenu, openFullReviewCall } from './open-call'

const TITLE = 'Harbour Hall: the echo from the balcony'

const focusedName = (page: Page) =>
  page.evaluate(() => document.activeElement?.getAttribute('aria-label') ?? document.activeElement?.textContent)

test('a call gets its client and its tag, is shared from its card, and is deleted', async () => {
  const { page, platform } = await signedInApp()
  // Looks the call up anew each time, so that a poll sees the change once it has arrived.
  const stored = () => callStore(platform).find(FULL_REVIEW_CALL_ID)
  // Set before the call is opened: the client must still be a suggestion to confirm, and the call
  // must be unshared, or Priya could see it without the sharing below.
  callStore(platform).change(FULL_REVIEW_CALL_ID, { clientProposed: true, sharedWithTeam: false })
  await openFullReviewCall(page)

  await chooseFromCallMenu(page, 'Set client')
  await page.getByRole('radio', { name: 'Harbour Hall', checked: true }).waitFor()
  expect(await page.getByRole('radio', { name: 'Riverside Studios' }).count()).toBe(0)
  await expectAccessible(page)
  await page.getByRole('button', { name: 'Confirm the suggestion' }).click()
  await expect.poll(() => page.getByText('Suggested', { exact: true }).count()).toBe(0)
  await expect.poll(() => focusedName(page)).toBe('More actions for this call')

  await page.getByRole('button', { name: /^Change tag/ }).click()
  await page.getByRole('menuitemradio', { name: 'Sales' }).click()
  await expect.poll(() => stored()?.tag?.name).toBe('Sales')
  await page.getByRole('button', { name: 'Back to calls' }).click()

  await page.getByRole('button', { name: `Share ${TITLE}` }).click()
  await page.getByRole('searchbox', { name: 'Add people' }).fill('priya')
  await page.getByRole('button', { name: 'Priya Raman', exact: true }).click()
  await page.getByText('Shared with Priya Raman.').waitFor()
  await expectAccessible(page)
  await page.keyboard.press('Escape')
  await expect.poll(() => focusedName(page)).toBe(`Share ${TITLE}`)

  // A second app with the same platform's environment, signed in as Priya. It shows that the
  // sharing reached the platform and not just the first screen.
  const priyasApp = await launchApp({ env: platform.env })
  onTestFinished(() => priyasApp.stop())
  await signInAs(priyasApp.page, PEOPLE.priya)
  await priyasApp.page.getByRole('article').filter({ hasText: TITLE }).first().waitFor()

  await page.getByRole('radio', { name: 'Table' }).click()
  const row = page.getByRole('row').filter({ hasText: TITLE })
  await row.getByRole('button', { name: 'Change tag: Sales' }).click()
  await page.getByRole('menuitemradio', { name: 'No tag' }).click()
  // Null means that the call is there without a tag. A call that was not found would give
  // undefined and fail.
  await expect.poll(() => stored()?.tag).toBe(null)

  await row.getByRole('button', { name: TITLE }).click()
  await chooseFromCallMenu(page, 'Delete recording')
  // Has to be in place before the deletion is confirmed. With reads of the calls refused, the row
  // can only go because the app takes it out itself.
  platform.faults.add({ kind: 'refuse', status: 503, code: 'unavailable', method: 'GET', path: '/api/desktop/calls' })
  await page.getByRole('button', { name: 'Delete recording' }).click()
  await page.getByText('Recording deleted').waitFor()
  await row.waitFor({ state: 'detached' }) // Without a new read.
})

test('a playlist is made from a call, and another is reordered by mouse and keyboard', async () => {
  const { page, platform } = await signedInApp()
  await openFullReviewCall(page)
  await chooseFromCallMenu(page, 'Add to playlist')
  await page.getByRole('combobox', { name: 'Add to playlist' }).fill('Echoes')
  await page.getByRole('option', { name: 'Create “Echoes”' }).waitFor()
  await page.keyboard.press('Enter')
  await page.getByText('Added to “Echoes”.').waitFor()
  await page.getByRole('button', { name: 'Back to calls' }).click()

  await page.getByRole('tab', { name: 'Playlists 5' }).click()
  await page.getByRole('button', { name: 'Actions for Echoes' }).click()
  await page.getByRole('menuitem', { name: 'Delete playlist' }).click()
  await page.getByRole('button', { name: 'Delete playlist' }).click()
  await page.getByRole('tab', { name: 'Playlists 4' }).waitFor()
  await expect.poll(() => focusedName(page)).toBe('New playlist')
  await expectAccessible(page)

  await page.getByRole('button', { name: 'Good first talks', exact: true }).click()
  const rows = page.getByRole('list', { name: 'Calls in this playlist' }).getByRole('listitem')
  // The ids of the rows from top to bottom, which tell the order even where two titles are alike.
  const order = () => rows.evaluateAll((items) => items.map((item) => item.getAttribute('data-item-id')))
  const saved = () => page.locator('ol[aria-busy=false]').waitFor()
  await rows.first().waitFor()
  // Read after the first row is there, as an empty list would leave both names undefined and the
  // comparisons below without meaning.
  const [first, second, ...rest] = await order()

  await rows
    .first()
    .getByRole('button', { name: /^Reorder/ })
    .hover()
  await page.mouse.down()
  const target = await rows.nth(1).boundingBox()
  // Moves in eight steps, so that the page gets moves in between and not one jump. The goal is 14
  // pixels in from the second row's left edge, at half its height: a row at x 100, y 200 and 60
  // high gives 114, 230.
  await page.mouse.move((target?.x ?? 0) + 14, (target?.y ?? 0) + (target?.height ?? 0) / 2, { steps: 8 })
  // The button is released only after the position was announced, or the drop could come before
  // the drag has reached the second row. The text need only be in the page, not visible.
  await page.getByText(/is over position 2 of 4/).waitFor({ state: 'attached' })
  await page.mouse.up()
  await expect.poll(order).toEqual([second, first, ...rest])
  await saved()
  await expectAccessible(page)

  // The answer is lost, and the read that follows shows that the move was made.
  platform.faults.add({ kind: 'lose', method: 'PUT', times: 1 })
  // The second row is now the one that was dragged down, so moving it up brings back the order
  // read at the start.
  await rows
    .nth(1)
    .getByRole('button', { name: /^Move up/ })
    .press('Enter')
  await saved()
  await page.getByText(/to position 1 of 4/).waitFor({ state: 'attached' })
  await expect.poll(order).toEqual([first, second, ...rest])
  // The focus went in with “Move up” and must come out on a “Move down” button.
  await expect.poll(() => focusedName(page)).toMatch(/^Move down/)

  await rows.first().locator('[data-open-call]').click()
  await page.getByRole('heading', { name: 'Recording', exact: true }).waitFor()
  await page.getByRole('button', { name: 'Back to the playlist' }).click()
  await page.getByRole('button', { name: 'Back to playlists' }).click()
  // Going back twice must return the focus to the playlist that was opened.
  await expect.poll(() => focusedName(page)).toBe('Good first talks')
})
