/*
 * Works the controls above one board by keyboard, and then looks at a page drawn with other
 * choices. Buttons are found by names that contain their current choice, so finding the same name
 * again after a choice also proves that nothing has changed.
 */
import { expect, test } from 'vitest'
import { BOARD } from '../../../stand_in/platform/dashboards/boards/every-control'
import { expectAccessible } from '../expect-accessible'
import { signedInApp } from '../signed-in-app'
import { openDashboard, openPage } from './open-dashboard'

test('a board shows the choices that it was drawn with, and its pickers work by keyboard and change nothing', async () => {
  const { page } = await signedInApp()
  await openDashboard(page, BOARD.name)
  const controls = page.getByRole('region', { name: 'Board controls' })
  const picker = (name: string) => controls.getByRole('button', { name })
  const isFocused = (name: string) => picker(name).evaluate((button) => button === document.activeElement)
  await expectAccessible(page)

  for (const name of ['Source: Shopify', 'Channel: All', 'Account: All accounts', 'Client: All clients']) {
    await picker(name).focus()
    await page.keyboard.press('Enter')
    // The arrow key must not come before the list is open, and the next check must not come before
    // it has closed.
    await page.locator('[data-overlay-primitive]').waitFor()
    await page.keyboard.press('ArrowDown')
    await page.keyboard.press('Enter')
    await page.locator('[data-overlay-primitive]').waitFor({ state: 'detached' })
    // Closing a list gives the focus back to its button. It is polled, because that can happen a
    // moment after the list has gone.
    await expect.poll(() => isFocused(name)).toBe(true)
  }

  const shown = 'Figures shown: Last 28 days vs the previous period · All stores'
  await picker(shown).focus()
  await page.keyboard.press('Enter')
  const dialog = page.getByRole('dialog')
  await expect.poll(() => dialog.getByRole('radio', { name: 'Last 28 days' }).isChecked()).toBe(true)
  await expectAccessible(page)
  await page.keyboard.press('Escape')
  await expect.poll(() => isFocused(shown)).toBe(true)
  await page.getByText('The store choice does not apply here.').waitFor({ state: 'detached' })

  await openPage(page, BOARD, 'With other choices')
  await picker('Figures shown: Last 90 days vs last year · Harbour Hall').waitFor()
  await picker('Channel: Email').waitFor()
  await page.getByText('Figures of the website').waitFor()
  await page.getByText('The filter does not apply here. The store choice does not apply here.').first().waitFor()

  // What a small window has left for large text.
  await page.setViewportSize({ width: 700, height: 900 })
  // Content wider than the row would make this difference positive, so 0 means that no control is
  // cut off or has to be scrolled to.
  await expect.poll(() => controls.evaluate((row) => row.scrollWidth - row.clientWidth)).toBe(0)
})
