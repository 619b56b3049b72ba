/*
 * Tests the shared interface parts in the gallery: how overlays stack, close and hand back the
 * focus, and how the emoji and icon picker works. Each test opens the gallery in one theme, begins
 * at the normal window size and ends in a very small one. Helpers passed to `evaluate` are sent to
 * the page as text, so they can use nothing of this module.
 */
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { transitionsEnded } from '../controls'
import { expectAccessible } from '../expect-accessible'
import { signedOutApp } from '../signed-in-app'

/** The smallest window, at 200 % zoom. */
const ZOOMED = { width: 480, height: 300 }

test('overlays stack over both kinds of dialog and a drawer, and each Escape closes one', async () => {
  const page = await openGallery('dark')
  const button = (name: string) => page.getByRole('button', { name, exact: true })

  // The same stack is built over each base, so that none of them treats the overlays above it
  // differently.
  for (const name of ['Modal', 'Shared dialog', 'Non-modal drawer']) {
    await button(name).press('Enter')
    const base = page.getByRole('dialog', { name, exact: true })
    if (name === 'Modal') await expectFocusOn(base.getByRole('textbox'))
    await base.getByRole('button', { name: 'Options' }).click()
    await button('More').click()
    // Ticking this item must leave the menu open, as Delete is clicked in it next.
    await page.getByRole('menuitemcheckbox').click()
    await page.getByRole('menuitem', { name: 'Delete' }).click()
    await expectFocusOn(button('Delete view'))
    // Undo lies outside the stack. Clicking it mustn't close anything, because the steps below
    // expect every layer to be there still.
    await button('Undo').click()

    // From the top layer down: what one Escape closes, and what gets the focus back. It is the
    // control that opened the layer.
    const steps: [closes: Locator, focuses: Locator][] = [
      [page.getByRole('dialog', { name: 'Delete this view?' }), page.getByRole('menuitem', { name: 'Delete' })],
      [page.getByRole('menu'), button('More')],
      [page.getByRole('dialog', { name: 'View options' }), base.getByRole('button', { name: 'Options' })],
      [base, button(name)],
    ]
    for (const [closes, focuses] of steps) {
      await page.keyboard.press('Escape')
      await closes.waitFor({ state: 'detached' })
      await expectFocusOn(focuses)
    }
  }

  await page.setViewportSize(ZOOMED)
  await button('Large modal').click()
  await page.getByRole('dialog').getByRole('button', { name: 'Options' }).click()
  await button('More').waitFor()
  await transitionsEnded(page) // The menu would follow its button, which is still sliding in.
  // One place means that the menu appeared where it stays. None would mean that it never showed,
  // and two that it jumped.
  expect(await button('More').evaluate(menuPlacesAfterClick)).toHaveLength(1)
  await expectInsideWindow(page.getByRole('dialog', { name: 'View options' }))
  await expectInsideWindow(page.getByRole('menu'))
  await expectAccessible(page)
})

test('an emoji and an icon are picked by keyboard, and a picture that is none is refused', async () => {
  const page = await openGallery('light')
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const picked = () => page.getByLabel('Picked').textContent()
  // By attribute: looking through 2,000 buttons by role is slow.
  const emoji = (name: string) => page.locator(`[data-emoji-pos][aria-label="${name}"]`).first()

  await button('Pick an emoji').press('Enter')
  await expectFocusOn(emoji('grinning face'))
  // Going to a group moves the focus to its first emoji. One step right of the chequered flag is
  // 🚩.
  await page.getByLabel('Flags', { exact: true }).last().click()
  await expectFocusOn(emoji('chequered flag'))
  await page.keyboard.press('ArrowRight')
  await page.keyboard.press('Enter')
  expect(await picked()).toBe('🚩')
  await expectFocusOn(button('Pick an emoji'))

  await page.setViewportSize(ZOOMED)
  await button('Pick an icon').press('Enter')
  // The emoji picked above now counts as recent, so this section has to exist.
  await page.locator('[data-emoji-section="recent"] button').waitFor()
  await expectInsideWindow(page.locator('[data-overlay-primitive]').first())
  await page.keyboard.type('rocket')
  await expectAccessible(page)
  await page.getByRole('tab', { name: 'Icons' }).click()
  // The search text stays when the tab changes, so Enter takes the first icon found for it.
  await page.keyboard.press('Enter')
  expect(await picked()).toBe('icon:rocket')

  await button('Pick an icon').press('Enter')
  await page.keyboard.type('zzzz')
  await page.getByText('No emoji found').waitFor()
  await page.keyboard.press('Escape') // Only clears the search.
  await page.getByText('Upload', { exact: true }).click()
  // Name and type claim a PNG, but the bytes are text, so a check of the name or type alone would
  // let it pass.
  await page.locator('[type=file]').setInputFiles({ name: 'a.png', mimeType: 'image/png', buffer: Buffer.from('text') })
  await page.getByRole('alert').getByText("That file isn't a picture").waitFor()
  // The search is already empty, so this Escape closes the picker and the focus returns to its
  // button.
  await page.keyboard.press('Escape')
  await expectFocusOn(button('Pick an icon'))
})

/** Runs in the page. The different places at which the menu stands in its first frames. */
async function menuPlacesAfterClick(anchor: HTMLElement): Promise<string[]> {
  // Clicks from within the page, so that not even the first frame is missed.
  anchor.click()
  const places = new Set<string>()
  for (let frame = 0; frame < 5; frame++) {
    await new Promise(requestAnimationFrame)
    const menu = document.querySelector<HTMLElement>('[role=menu]')
    // A set keeps equal places once: five frames at the same spot give one entry.
    if (menu) places.add(`${menu.offsetLeft} ${menu.offsetTop}`)
  }
  return [...places]
}

async function openGallery(theme: 'light' | 'dark'): Promise<Page> {
  const { page } = await signedOutApp({ app: { theme } })
  // Only changes the address. The reload starts the app at the gallery.
  await page.evaluate(() => history.replaceState(null, '', '#gallery/kit'))
  await page.reload()
  return page
}

/**
 * Polls, since the focus may move only after an overlay has finished opening or closing.
 */
async function expectFocusOn(element: Locator) {
  await expect.poll(() => element.evaluate((node) => node === document.activeElement)).toBe(true)
}

async function expectInsideWindow(panel: Locator) {
  // `innerHeight` and `innerWidth` are the page's own, measured like the box in CSS pixels. A
  // panel that touches the edge is still inside.
  const isInside = (node: Element) => {
    const { top, left, bottom, right } = node.getBoundingClientRect()
    return top >= 0 && left >= 0 && bottom <= innerHeight && right <= innerWidth
  }
  await expect.poll(() => panel.evaluate(isInside)).toBe(true)
}
