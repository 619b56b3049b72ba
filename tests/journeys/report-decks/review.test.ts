/*
 * Checks the review of a report deck in a running page: that the keyboard alone is enough to
 * decide its spots, and that the boxes stay on the slide's text at different sizes. Both tests
 * begin with openReview, which shows a gallery entry without signing in. The locators below it
 * tell a spot's state by its data-overlay-state or by its accessible name. Both change as
 * decisions are made, so a locator can match other boxes after a step than before it.
 */
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { button, expectFocusOn, press } from '../controls'
import { expectAccessible } from '../expect-accessible'
import { signedOutApp } from '../signed-in-app'

async function openReview() {
  const { page } = await signedOutApp()
  // Changing the address like this loads nothing and fires no hashchange, so it takes the reload
  // to start the page from it.
  await page.evaluate(() => history.replaceState(null, '', '#gallery/review.gallery'))
  await page.reload()
  await boxes(page).first().waitFor()
  return page
}
const boxes = (page: Page) => page.locator('[data-overlay-state] > button')
const undecided = (page: Page) =>
  page.locator(
    ':is([data-overlay-state=needs-review], [data-overlay-state=conflict], [data-overlay-state=drift]) > button',
  )
/**
 * For 1 the pattern is `^Slide 1\b`, which takes 'Slide 1' with anything after it, but not 'Slide
 * 10'.
 */
const slide = (page: Page, number: number) => page.getByRole('button', { name: new RegExp(`^Slide ${number}\\b`) })
const popover = (page: Page) => page.getByRole('dialog', { name: 'Decide about this spot' })

/** Tabs on until the control has the focus. */
async function tabTo(page: Page, control: Locator) {
  // The check comes before the key, so a control that already has the focus takes no Tab. The
  // tenth and last check follows nine presses.
  for (let presses = 0; presses < 10; presses++) {
    if (await control.evaluate((element) => element === document.activeElement)) return
    await page.keyboard.press('Tab')
  }
  throw new Error('The Tab key doesn’t lead there')
}

test('by keyboard alone, every spot of a deck is decided', async () => {
  const page = await openReview()
  await slide(page, 2).press('Enter')
  // Matched by the amount alone, as the rest of the name changes with the decision.
  const wholesale = button(page, /^\$18,400\.00/)
  await wholesale.press('Enter')
  const choose = button(popover(page), 'Choose a field')
  await expectFocusOn(choose)
  await press(page, 'Enter')
  await expectFocusOn(page.getByRole('searchbox', { name: 'Search fields' }))
  await press(page, 'Escape')
  // Escape closes just the search. The popover must stay, with the focus on the button that led
  // there.
  await expectFocusOn(choose)
  await press(page, 'Enter')
  await page.keyboard.type('gross sales last year')
  await expectAccessible(page)
  await press(page, 'Tab', 'ArrowUp') // From the first row to the last one, which is bound at once.
  await expectFocusOn(wholesale)
  expect(await wholesale.getAttribute('aria-label')).toBe('$18,400.00 — filled by a field')
  // Taken back, so that the loop below meets this spot undecided again.
  await button(page, 'Undo the last decision').press('Enter')
  await button(page, '$18,400.00 — needs your decision').waitFor()

  for (const number of [1, 2, 3, 4, 5]) {
    await slide(page, number).press('Enter')
    // The count is read anew after each decision and has to fall each time, which is what ends the
    // loop.
    for (let left = await undecided(page).count(); left > 0; left = await undecided(page).count()) {
      // The box is pinned by its key. `undecided(page).first()` would mean the next box as soon as
      // this one is decided, and the check of the focus would look at the wrong one.
      const boxKey = await undecided(page).first().locator('..').getAttribute('data-box')
      const box = page.locator(`[data-box="${boxKey}"] > button`)
      await box.press('Enter')
      await popover(page).waitFor()
      const dismiss = button(popover(page), 'Not a spot')
      await tabTo(page, dismiss)
      await press(page, 'Enter')
      await expectFocusOn(box)
      await expect.poll(() => undecided(page).count()).toBeLessThan(left)
    }
  }
  expect(await page.getByRole('button', { name: /attention$/ }).count()).toBe(0)
  await expectAccessible(page)
})

test('boxes lie on their text at every width and zoom, and a drawn region finds what was missed', async () => {
  const page = await openReview()
  await slide(page, 3).click()
  const picture = page.getByRole('img', { name: 'Current slide' })
  const first = button(page, /^20,861/)
  // Gives left, top and width as shares of the slide, so they stay equal when it is scaled. A box
  // 200 px from the left of a slide 800 px wide gives 0.25 and so 125, as does one at 100 px of
  // 400.
  async function placeOnSlide() {
    const [box, whole] = [await first.boundingBox(), await picture.boundingBox()]
    if (!box || !whole) throw new Error('Nothing is shown')
    const place = [(box.x - whole.x) / whole.width, (box.y - whole.y) / whole.height, box.width / whole.width]
    return place.map((share) => Math.round(share * 500)) // To a fifth of a percent.
  }
  const place = await placeOnSlide()
  await page.getByRole('radio', { name: 'Left, larger' }).click()
  await expect.poll(placeOnSlide).toEqual(place)
  await page.setViewportSize({ width: 700, height: 700 })
  await expect.poll(placeOnSlide).toEqual(place)
  await page.getByRole('radio', { name: 'Whole slide' }).click()
  await expect.poll(placeOnSlide).toEqual(place)

  await page.getByRole('radio', { name: 'Mark missed figures' }).click()
  const direct = button(page, 'Make this a spot: 4,991')
  // The mouse moves by coordinates of the viewport and scrolls nothing, so the figures must be in
  // view before they are measured.
  await direct.scrollIntoViewIfNeeded()
  const [from, to] = [await direct.boundingBox(), await button(page, 'Make this a spot: 3,744').boundingBox()]
  if (!from || !to) throw new Error('Nothing was missed')
  // The region begins 6 px outside the first figure and ends 6 px right of the second. It covers
  // both, so the page has to ask which one is meant.
  await page.mouse.move(from.x - 6, from.y - 6)
  await page.mouse.down()
  await page.mouse.move(to.x + to.width + 6, to.y + to.height, { steps: 4 })
  await page.mouse.up()
  const choices = page.getByRole('group', { name: 'Choose which text the drawn region covers' })
  await button(choices, '3,744').click()
  await button(popover(page), 'Not a spot').click()
  await expectFocusOn(button(page, '3,744 — not a spot'))
  await expectAccessible(page)
})
