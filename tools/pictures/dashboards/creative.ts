/*
 * Pictures the pages of one advertising board with their cards unfolded, and one ad under review.
 * showOpen does the shared work in a fixed order: window size, dashboard, page, cards, then images
 * and videos. The gallery picture at the end doesn't use it.
 */
import type { Page } from 'playwright-core'
import { BOARD } from '../../../stand_in/platform/dashboards/boards/brand-ads'
import { openDashboard, openPage } from '../../../tests/journeys/dashboards/open-dashboard'
import { galleryPicture, imagesLoaded, type Picture } from '../picture'

/** A page of the board, with all its cards open. */
async function showOpen(page: Page, name: string, width: number) {
  await page.setViewportSize({ width, height: 3400 })
  await openDashboard(page, BOARD.name)
  await openPage(page, BOARD, name)
  const closed = page.locator('main section[data-open="false"] > h3 > button')
  // The locator is looked up afresh each time, so a card that has opened drops out and first() is
  // the next closed one. Three closed cards give counts of 3, 2, 1 and 0; with none, nothing is
  // clicked.
  while ((await closed.count()) > 0) await closed.first().click()
  await imagesLoaded(page)
  // Above 1 means that a video has a frame to show. A page without videos passes at once.
  await page.waitForFunction(() => [...document.querySelectorAll('video')].every(({ readyState }) => readyState > 1))
}

export const PICTURES: readonly Picture[] = [
  { name: 'creative-leadership', show: (page) => showOpen(page, 'Leadership', 1440) },
  { name: 'creative-internal', show: (page) => showOpen(page, 'Internal', 1440) },
  { name: 'creative-narrow', show: (page) => showOpen(page, 'Leadership', 960) },
  {
    name: 'creative-review',
    async show(page) {
      await showOpen(page, 'Client', 1280)
      // showOpen left the window 3400 high. The review is opened in one of ordinary height.
      await page.setViewportSize({ width: 1280, height: 900 })
      await page
        .getByRole('button', { name: /^Review ad/ })
        .first()
        .click()
      // The wait inside showOpen was over before the review opened, so the review's images need
      // their own.
      await imagesLoaded(page)
    },
  },
  galleryPicture('creative-gallery', 'saved-board.gallery', [], 'Weekly report', { width: 1280, height: 1500 }),
]
