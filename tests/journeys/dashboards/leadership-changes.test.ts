/*
 * Edits the gallery's saved leadership board and follows a change through its stages: typed or
 * dragged, sent, then accepted, contested, lost or withdrawn. The gallery has its own controls for
 * this, one that makes Noor change the first retainer and radio buttons that choose how saves are
 * answered, and they must be used before the edit they are meant to affect. The tests watch three
 * things in particular: the value in the cell, where focus lands, and whether the month's button
 * is disabled while a change is open.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { button, expectFocusOn, press } from '../controls'
import { expectAccessible } from '../expect-accessible'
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
/**
 * Chooses how the saves that follow are answered. The choice stays until another is made.
 */
const server = (page: Page, answers: string) => page.getByRole('radio', { name: answers, exact: true }).click()

/**
 * Selects the old amount first, so that the typed one replaces it, and Enter sends it. Focus stays
 * on the page's first retainer, which the gallery's other person changes too.
 */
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
  // Seeing the prompt isn't enough: the same words must also stand in a polite live region, which
  // is what a screen reader announces.
  await expect
    .poll(() => page.locator('[aria-live=polite]', { hasText: 'Noor changed this to $10,100' }).count())
    .toBeGreaterThan(0)
  await prompt.getByRole('button', { name: 'Use mine' }).focus()
  await page.keyboard.press('Enter')
  await expect.poll(() => retainer(page).inputValue()).toBe('12000')
  expect(await prompt.count()).toBe(0)

  await server(page, 'Answer is lost')
  await type(page, '13000')
  await page.getByText('this change may have been saved').waitFor()
  // A lost answer leaves the typed amount in place. Going back to 12000 would present it as a
  // failure.
  await expect.poll(() => retainer(page).inputValue()).toBe('13000')

  await server(page, 'Slow')
  await type(page, '14000')
  await type(page, '15000') // Waits for the first one.
  await expect.poll(() => retainer(page).inputValue()).toBe('15000')
  // The month's button is no longer disabled once both saves are through. Only then does the
  // missing prompt show that the second save wasn't taken for a conflict with the first.
  await page.getByRole('button', { name: 'March 2026' }).and(page.locator(':not([aria-disabled=true])')).waitFor()
  expect([await retainer(page).inputValue(), await prompt.count()]).toEqual(['15000', 0])
})

const cell = (page: Page, client: string, label: string) => page.locator(`[data-client="${client}"]`).getByLabel(label)
const figure = (page: Page, line: string) => page.locator(`[data-line="${line}"]`).textContent()

test('the keyboard changes a month without losing its place', async () => {
  const page = await openSavedBoard()
  const mix = cell(page, 'harbour', 'Service mix')
  const pill = page.getByRole('button', { name: 'March 2026' })
  await mix.focus()
  // ArrowUp only tries out a value: it goes from both to retention and holds the month's button
  // disabled. Escape brings both back, while Enter, further down, keeps the choice and marks the
  // client as changed.
  await press(page, 'ArrowUp')
  expect(await mix.inputValue()).toBe('retention')
  await page.locator('[aria-haspopup="menu"][aria-disabled="true"]', { hasText: 'March 2026' }).waitFor()
  await press(page, 'Escape')
  expect(await mix.inputValue()).toBe('both')
  await press(page, 'ArrowUp', 'Enter')
  await page
    .locator('[data-client="harbour"]')
    .getByRole('img', { name: /^Changed on this board/ })
    .waitFor()
  await expectFocusOn(mix)

  await button(page, 'Remove: Alameda School').focus()
  await press(page, 'Enter')
  await button(page, 'Remove client').waitFor()
  // Nothing focuses the confirming button here, so Enter works only if the question took the focus
  // itself.
  await press(page, 'Enter')
  // The row that had focus is gone, so focus goes to another client's name. Restoring puts it on
  // the name of the client that came back.
  await expectFocusOn(cell(page, 'kiyose', 'Client name'))
  await button(page, 'Restore Alameda School').focus()
  await press(page, 'Enter')
  await expectFocusOn(cell(page, 'alameda', 'Client name'))

  await button(page, 'Add a co-strategist to CRO strategist').first().focus()
  await press(page, 'Enter')
  await expectFocusOn(page.getByLabel('Co-CRO strategist'))
  await press(page, 'Escape')
  // Escape closes the new field and hands focus back to the button that opened it.
  await expectFocusOn(button(page, 'Add a co-strategist to CRO strategist').first())

  await button(page, 'Noor changes the first retainer').click()
  const retainer = cell(page, 'harbour', 'Retainer per month')
  await retainer.fill('9000')
  await press(page, 'Enter')
  await button(page, 'Changed by somebody else').press('Enter')
  await expectFocusOn(button(page, 'Keep theirs'))
  await expectAccessible(page, '[data-leadership-board-root]')
  // Focus starts on Keep theirs, so Tab moves to the other answer, and Enter there keeps the typed
  // 9000.
  await press(page, 'Tab', 'Enter')
  await expectFocusOn(retainer)
  await expect.poll(() => retainer.inputValue()).toBe('9000')
  await expect.poll(() => pill.getAttribute('aria-disabled')).toBeNull()
})

test('the board follows a dragged slider, and Escape lets go of it', async () => {
  const page = await openSavedBoard()
  const slider = page.getByRole('slider')
  const before = await figure(page, 'required_monthly_revenue')
  // The box is measured in the window's coordinates, the same ones the mouse uses, so the slider
  // has to be in view before it is measured.
  await slider.scrollIntoViewIfNeeded()
  const box = await slider.boundingBox()
  if (!box) throw new Error('The slider has no place.')
  // Starts a third of the way along, where the handle stands at 20%, and leaves the button down so
  // the caller can press Escape or let go. The expected values fit a track that ends at 60%: 0.8 ×
  // 60 is 48, and 0.5 × 60 is 30.
  const drag = async (share: number) => {
    await page.mouse.move(box.x + box.width / 3, box.y + box.height / 2)
    await page.mouse.down()
    await page.mouse.move(box.x + box.width * share, box.y + box.height / 2, { steps: 4 })
  }
  await drag(0.8)
  await expect.poll(() => slider.getAttribute('aria-valuetext')).toBe('48%')
  await press(page, 'Escape')
  await expect.poll(() => slider.getAttribute('aria-valuetext')).toBe('20%')
  expect(await figure(page, 'required_monthly_revenue')).toBe(before)
  // Escape ended the drag for the board, but the mouse button is still down. It has to be released
  // before the next drag can press it.
  await page.mouse.up()
  await drag(0.5)
  await page.mouse.up()
  await expect.poll(() => slider.getAttribute('aria-valuetext')).toBe('30%')
  await page
    .locator('[data-parity-region="target"]')
    .getByRole('img', { name: /^Changed on this board/ })
    .waitFor()
})
