import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { signedOutApp } from '../signed-in-app'

/** The saved board of the gallery, which can be changed. */
async function openSavedBoard() {
  const { page } = await signedOutApp()
  await page.evaluate(() => history.replaceState(null, '', '#gallery/leadership/gallery/saved-board'))
  await page.reload()
  await page.locator('[data-leadership-board-root]').waitFor()
  return page
}

const retainer = (page: Page) => page.getByLabel('Retainer per month').first()
const server = (page: Page, answers: string) => page.getByRole('radio', { name: answers, exact: true }).click()

async function type(page: Page, value: string) {
  await retainer(page).focus()
  await page.keyboard.press('ControlOrMeta+a')
  await page.keyboard.type(value)
  await page.keyboard.press('Enter')
}

test('a conflict is read out and answered by keyboard, and no answer is ever taken for a failure', async () => {
  const page = await openSavedBoard()
  await page.getByRole('button', { name: 'Noor changes the first retainer' }).click()
  await type(page, '12000')
  const prompt = page.getByRole('group', { name: 'Changed by somebody else' })
  await prompt.getByText('Noor changed this to $10,100').waitFor()
  await expect
    .poll(() => page.locator('[aria-live=polite]', { hasText: 'Noor changed this to $10,100' }).count())
    .toBeGreaterThan(0)
  await prompt.getByRole('button', { name: 'Use mine' }).focus()
  await page.keyboard.press('Enter')
  await expect.poll(() => retainer(page).inputValue()).toBe('12,000')
  expect(await prompt.count()).toBe(0)

  await server(page, 'Answer is lost')
  await type(page, '13000')
  await page.getByText('this change may have been saved').waitFor()
  await expect.poll(() => retainer(page).inputValue()).toBe('13,000')

  await server(page, 'Slow')
  await type(page, '14000')
  await type(page, '15000') // Waits for the first one.
  await expect.poll(() => retainer(page).inputValue()).toBe('15,000')
  await page.getByRole('button', { name: 'March 2026' }).and(page.locator(':not([aria-disabled=true])')).waitFor()
  expect([await retainer(page).inputValue(), await prompt.count()]).toEqual(['15,000', 0])
})
