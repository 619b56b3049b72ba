/*
 * Pictures of the list of calls and of single calls, recorded, running or on their way.
 * `listLoaded` and `showRecordedCall` hold the waits that several pictures share, and the home
 * pictures use the first as well.
 */
import type { Page } from 'playwright-core'
import { openCall } from '../../../tests/journeys/calls/open-call'
import { imagesLoaded, type Picture } from '../picture'

export const PICTURES: readonly Picture[] = [
  { name: 'calls', show: listLoaded },
  {
    name: 'calls-table',
    async show(page) {
      await page.getByRole('radio', { name: 'Table' }).click()
      await page.getByRole('table').first().waitFor()
    },
  },
  {
    name: 'calls-filter',
    async show(page) {
      await page.getByRole('button', { name: 'Team calls' }).click()
      await listLoaded(page)
      await page.getByRole('button', { name: 'Filter' }).click()
    },
  },
  { name: 'call', show: showRecordedCall },
  { name: 'call-running', show: (page) => openCall(page, 'Harbour Hall: panels for the side walls') },
  {
    name: 'call-playing',
    async show(page) {
      await showRecordedCall(page)
      await page
        .getByRole('listitem')
        .filter({ hasText: 'We measure one row with blankets' })
        .getByRole('button')
        .click()
      await page.locator('li[aria-current=time]').waitFor()
      // Paused, so that the light and the dark picture show the same moment.
      await page.locator('video').evaluate((recording: HTMLVideoElement) => recording.pause())
    },
  },
  {
    name: 'call-search',
    async show(page) {
      await showRecordedCall(page)
      await page.getByRole('button', { name: 'Search the transcript' }).click()
      // Typed to whatever has the focus, so the click above must have moved it to the search
      // field.
      await page.keyboard.type('blankets')
    },
  },
  {
    name: 'call-sound-only',
    async show(page) {
      await openCall(page, 'Maren and Noor')
      await page.getByRole('list', { name: 'In this call' }).waitFor()
    },
  },
  { name: 'call-on-its-way', show: (page) => openCall(page, 'Grain Street Offices: open floor, three options') },
]

export async function listLoaded(page: Page) {
  // Until an article is there, the list has no images to wait for.
  await page.getByRole('article').first().waitFor()
  await imagesLoaded(page)
}

async function showRecordedCall(page: Page) {
  await openCall(page, 'Measurement review')
  // `readyState` is 0 until the video's metadata has loaded, and undefined while there is no
  // video; both keep this waiting.
  await page.waitForFunction(() => document.querySelector<HTMLVideoElement>('video[src]')?.readyState)
  await page.waitForTimeout(1_500) // The player's own spinner finishes its turn, and nothing signals that.
}
