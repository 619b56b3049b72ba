import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { runCommand } from '../../../stand_in/platform/commands'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { BOARD } from '../../../stand_in/platform/dashboards/boards/leadership'
import { button } from '../controls'
import { expectAccessible } from '../expect-accessible'
import { signInAs } from '../sign-in-as'
import { signedInApp, signedOutApp } from '../signed-in-app'
import { openDashboard, openPage } from './open-dashboard'

const SECTIONS = [
  'Clients',
  'Team roster',
  'From revenue to profit',
  'Revenue target',
  'Production hours',
  'Role demand',
]

const section = (page: Page, name: string) => page.getByRole('region', { name, exact: true })

test('Maren reads a month in every layout, and tables scroll in their own boxes', async () => {
  const { page } = await signedInApp()
  await page.setViewportSize({ width: 960, height: 700 })
  await openDashboard(page, BOARD.name)
  for (const { name } of BOARD.pages) {
    await openPage(page, BOARD, name)
    for (const heading of SECTIONS) await section(page, heading).waitFor()
    const wide = await page.evaluate(() => {
      const board = document.querySelector('[data-leadership-board-root]')
      // Takes the board, what it stands in and what it holds, as a sideways scrollbar could sit on
      // any of them. Boxes beside the board are left out.
      const around = [...document.querySelectorAll('*')].filter((box) => box.contains(board) || board?.contains(box))
      return around
        .filter((box) => !box.closest('[data-leadership-table-scroll]') && box.scrollWidth > box.clientWidth + 1)
        .filter((box) => /auto|scroll/.test(getComputedStyle(box).overflowX))
        .map(({ className }) => className)
    })
    expect(wide, `"${name}" scrolls sideways`).toEqual([])
    await expectAccessible(page)
  }
})

test('a control that can’t be used says why, also by keyboard', async () => {
  const { page } = await signedInApp()
  await openDashboard(page, BOARD.name)
  const add = button(section(page, 'Clients'), 'Add client')
  await page.keyboard.press('Tab') // What follows is seen as the keyboard's.
  await add.focus()
  await page.getByRole('tooltip', { name: 'People who may edit this board change it in Vemra on the web.' }).waitFor()
  await page.keyboard.press('Enter')
  // Enter on the button must not open anything to edit, although the button can take focus.
  expect(await page.locator('[data-editable]').count()).toBe(0)
})

test('where a cell takes a value, its refused save brings the old one back everywhere', async () => {
  const { page } = await signedInApp({ prepare: (platform) => runCommand('leadership editable', platform) })
  await openDashboard(page, BOARD.name)
  const retainer = page.getByLabel('Retainer per month').first()
  const revenue = page.locator('[data-waterfall="revenue"]')
  // Keeps the cell and a total that depends on it. Both are compared as a pair at the end, so one
  // coming back without the other isn't enough.
  const before = [await retainer.inputValue(), await revenue.textContent()]
  await retainer.fill('99000')
  await retainer.press('Enter')
  await page.getByText('This change is made in Vemra on the web.').waitFor()
  await retainer.blur() // While it is edited, an amount has no comma.
  await expect.poll(async () => [await retainer.inputValue(), await revenue.textContent()]).toEqual(before)
})

test('Priya gets no leadership figures', async () => {
  const { page } = await signedOutApp()
  await signInAs(page, PEOPLE.priya)
  await openDashboard(page, BOARD.name)
  // Counting doesn't wait, but openDashboard has already seen the heading and the end of the
  // skeletons, so 0 isn't just a page still loading.
  expect(await page.locator('[data-leadership-board-root]').count()).toBe(0)
})
