/*
 * Loads the gallery signed out, one section at a time, and drives its plots and cards by keyboard
 * and mouse. Both tests start to collect console messages, plain logs aside, before showSection
 * reloads the page, and end by expecting none, so a warning during loading fails them too. What a
 * plot tells its reader is taken from whichever element has focus, so focus has to be placed
 * before a reading is taken.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { expectAccessible } from '../expect-accessible'
import { signedOutApp } from '../signed-in-app'

async function showSection(page: Page, name: string) {
  // replaceState changes the address without navigating or firing hashchange, so the reload is
  // what brings up the section.
  await page.evaluate((hash) => history.replaceState(null, '', hash), `#gallery/${name}`)
  await page.reload()
  await page.locator('main section').first().waitFor()
  // Charts load in any order, and a locator counts those that are there.
  await page.waitForFunction(() => !document.querySelector('main [data-skeleton-bone]'))
}

const focusedReading = (page: Page) =>
  page.evaluate(() => [...(document.activeElement?.children ?? [])].map((row) => row.textContent).join('\n'))

test('a plot is one tab stop, its keys walk it, and its chip says what a screen reader hears', async () => {
  const { page } = await signedOutApp()
  const messages: string[] = []
  page.on('console', (message) => message.type() !== 'log' && messages.push(message.text()))
  await showSection(page, 'trends.gallery')

  // Matches only boxes whose own child list holds data-span buttons. The indexes below count these
  // in page order, so a plot added earlier in the gallery shifts them.
  const plots = page.locator('.relative:has(> ul button[data-span])')
  for (const [index, first] of [
    [0, /^2026-03-02: €4,000\.00/],
    [6, /^Mar 2: €4,000\.00/],
    [9, /^W10/],
  ] as const) {
    const plot = plots.nth(index)
    await plot.getByRole('button').first().focus()
    expect(await focusedReading(page)).toMatch(first)
    await page.keyboard.press('ArrowRight')
    await page.keyboard.press('End')
    // One step beyond the end must not wrap round: landing on the first reading again would fail
    // the check below.
    await page.keyboard.press('ArrowRight')
    const last = await focusedReading(page)
    expect(last).not.toMatch(first)
    const chip = plot.locator('> [aria-hidden]').last()
    if (index !== 9) expect(await chip.textContent()).toBe(last)
    await page.keyboard.press('Tab')
    // A single Tab has to leave the plot. Were its buttons separate tab stops, focus would still
    // be inside.
    expect(await plot.evaluate((element) => element.contains(document.activeElement))).toBe(false)
    await chip.waitFor({ state: 'detached' })
  }
  await expectAccessible(page)
  expect(messages).toEqual([])
})

test('a changing figure keeps to the content policy, and cards are found by their link', async () => {
  const { page } = await signedOutApp()
  const messages: string[] = []
  page.on('console', (message) => message.type() !== 'log' && messages.push(message.text()))
  await showSection(page, 'cards.gallery')
  await page.getByRole('button', { name: 'Change' }).click()
  await page.getByText('$9,011.85').first().waitFor()
  // Blocked, its style would leave all ten digits of each place in view.
  const figure = page.locator('number-flow-react').first()
  await expect.poll(async () => (await figure.boundingBox())?.height ?? 0).toBeLessThan(60)

  await page.getByRole('button', { name: 'Link to card-12' }).click()
  expect(await page.evaluate(() => document.activeElement?.textContent)).toContain('card-12')
  await page.getByRole('button', { name: /^Open full text/ }).press('Enter')
  await page.getByRole('dialog', { name: 'Note' }).getByText('Ask Noor').waitFor()
  await expectAccessible(page)
  expect(messages).toEqual([])
})
