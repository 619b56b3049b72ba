/*
 * Takes one board through a review in a window of 960 × 580: an ad's drawer, a wide table, two
 * more tabs and a copied summary. Besides the contents it checks what a small window easily
 * breaks, which is overflow and the place of the focus.
 */
import { expect, test } from 'vitest'
import { BOARD } from '../../../stand_in/platform/dashboards/boards/brand-ads'
import { expectAccessible } from '../expect-accessible'
import { signedInApp } from '../signed-in-app'
import { openDashboard, openPage } from './open-dashboard'

test('a winning ad is reviewed by keyboard alone, in a small window', async () => {
  const { page } = await signedInApp()
  await page.setViewportSize({ width: 960, height: 580 })
  await openDashboard(page, BOARD.name)
  await page.getByRole('button', { name: /^Winning ads/ }).press('Enter')
  const review = page.getByRole('button', { name: /^Review ad/ }).first()
  await review.press('Enter')
  const drawer = page.getByRole('dialog', { name: /^HH-/ })
  await drawer.getByText('Why it works').waitFor()
  await expectAccessible(page)
  await drawer.getByRole('rowheader', { name: 'CPA' }).click()
  // The drawer itself must have nothing to scroll, whatever scrolls inside it.
  expect(await drawer.evaluate(({ scrollHeight, clientHeight }) => scrollHeight - clientHeight)).toBe(0)
  await page.keyboard.press('Escape')
  await drawer.waitFor({ state: 'detached' })
  // After Escape the focus returns to the button that opened the drawer, so a keyboard user goes
  // on from the same ad.
  await expect.poll(() => review.evaluate((button) => button === document.activeElement)).toBe(true)

  await page.getByRole('button', { name: /^Client health/ }).press('Enter')
  const table = page.getByRole('table').last()
  const room = (element: Element | null) => (element ? element.scrollWidth - element.clientWidth : 0)
  // The table keeps more than 900 px, too much for this window beside the rest, while the page and
  // its body must not scroll sideways.
  expect(await table.evaluate((element) => element.getBoundingClientRect().width)).toBeGreaterThan(900)
  expect(await page.locator('main').evaluate(room)).toBe(0)
  expect(await page.locator('body').evaluate(room)).toBe(0)
  await page.getByRole('button', { name: /^Messaging/ }).press('Enter')
  await page.getByRole('button', { name: /^Per client/ }).press('Enter')
  await expectAccessible(page)

  await openPage(page, BOARD, 'Internal')
  await page.getByRole('button', { name: 'Copy for Slack' }).press('Enter')
  await page.getByText('Copied', { exact: true }).waitFor()
})
