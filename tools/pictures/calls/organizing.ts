/*
 * Pictures the menus, pickers and share panels for sorting and sharing calls, and the playlists.
 * Every screen is taken twice, at the window's usual size and again at 960 by 600. The helpers
 * bring the page to a common starting point, and each entry adds its last few steps.
 */
import type { Page } from 'playwright-core'
import { chooseFromCallMenu, openFullReviewCall } from '../../../tests/journeys/calls/open-call'
import { imagesLoaded, type Picture } from '../picture'

const SCREENS: readonly Picture[] = [
  onCallPage('call-menu', (page) => page.getByRole('button', { name: 'More actions for this call' }).click()),
  onCallPage('call-tag-menu', (page) => page.getByRole('button', { name: /^Change tag/ }).click()),
  onCallPage('call-client-picker', async (page) => {
    await chooseFromCallMenu(page, 'Set client')
    await page.getByRole('radiogroup', { name: 'Client of this call' }).waitFor()
  }),
  onCallPage('call-playlist-picker', async (page) => {
    await chooseFromCallMenu(page, 'Add to playlist')
    await page.getByRole('listbox').waitFor()
  }),
  onCallPage('call-share-panel', async (page) => {
    await page.getByRole('button', { name: /^Share/ }).click()
    await addPriya(page)
  }),
  {
    name: 'call-share-dialog',
    async show(page) {
      await page.getByRole('button', { name: 'Share Harbour Hall: the echo' }).click()
      await addPriya(page)
    },
  },
  { name: 'playlists-tab', show: showPlaylists },
  {
    name: 'playlist-page',
    async show(page) {
      await showPlaylists(page)
      await page.getByRole('button', { name: /^For new colleagues/ }).click()
      await page.getByRole('article').first().waitFor()
      await imagesLoaded(page)
    },
  },
]

/**
 * The list is built while the module loads, which works because the helpers below are hoisted
 * function declarations. A screen named call-menu yields call-menu and call-menu-small.
 */
export const PICTURES: readonly Picture[] = [...SCREENS, ...SCREENS.map(inSmallestWindow)]

/**
 * Carries over just the name and show of a screen. An entry in SCREENS that needs further set-up,
 * such as signedOut, would lose it in its small version unless it is passed on here.
 */
function inSmallestWindow({ name, show }: Picture): Picture {
  return {
    name: `${name}-small`,
    async show(page, app, platform) {
      await app.press('resizeWindow', 960, 600)
      // The resize reaches the page with a delay. Going on earlier would open menus and panels in
      // the old layout.
      await page.waitForFunction(() => innerWidth === 960)
      await show(page, app, platform)
    },
  }
}

/**
 * Wraps the steps so that they begin on the opened call, and the entries needn't open it
 * themselves.
 */
function onCallPage(name: string, show: (page: Page) => Promise<void>): Picture {
  return {
    name,
    async show(page) {
      await openFullReviewCall(page)
      await show(page)
    },
  }
}

async function addPriya(page: Page) {
  const search = page.getByRole('searchbox', { name: 'Add people' })
  await search.fill('priya')
  await page.getByRole('button', { name: 'Priya Raman', exact: true }).click()
  await page.getByText('Shared with Priya Raman.').waitFor()
  // Typing again after the share has gone through puts both into one picture: Priya Raman as a
  // person added, and a new search under way.
  await search.fill('el')
}

async function showPlaylists(page: Page) {
  await page.getByRole('tab', { name: /^Playlists/ }).click()
  await page.getByRole('list', { name: 'Playlists' }).waitFor()
}
