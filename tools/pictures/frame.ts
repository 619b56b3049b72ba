/*
 * Pictures what surrounds the content: menus, the search palette, a hidden column, a small window
 * and enlarged text. The states are written without any waiting of their own at the start; the
 * exported list wraps each so that the calls list has loaded first.
 */
import type { Page } from 'playwright-core'
import { listLoaded } from './calls/library'
import type { Picture } from './picture'

const FRAME_STATES: readonly Picture[] = [
  { name: 'account-menu', show: openAccountMenu },
  { name: 'theme-menu', show: (page) => page.getByRole('button', { name: 'Theme' }).click() },
  { name: 'search-palette', show: (page) => page.keyboard.press('Control+k') },
  {
    name: 'sign-out',
    async show(page) {
      await openAccountMenu(page)
      await page.getByRole('menuitem', { name: 'Sign out' }).click()
    },
  },
  { name: 'column-hidden', show: (page) => page.keyboard.press('Control+\\') },
  {
    name: 'small-window',
    async show(page, app) {
      // Resizes the app's real window, where other pictures only set the size of the page.
      await app.press('resizeWindow', 960, 600)
      await openAccountMenu(page)
    },
  },
  {
    name: 'text-at-200-percent',
    async show(_page, app) {
      for (let step = 0; step < 8; step += 1) await app.press('zoom', 'in')
    },
  },
]

/** The frame is shown around the calls list, which the window opens with. */
export const PICTURES = FRAME_STATES.map(
  (picture): Picture => ({
    ...picture,
    // The answer of the inner show is awaited but not passed on, so these pictures are always of
    // the main window.
    async show(page, app, platform) {
      await listLoaded(page)
      await picture.show(page, app, platform)
    },
  }),
)

function openAccountMenu(page: Page) {
  return page.getByRole('button', { name: /Solberg/ }).click()
}
