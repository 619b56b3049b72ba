/*
 * Prepares an app with clips on disk and finds its way around the clips page. withClips returns a
 * set-up whose prepare step fills the same folder that the app is given as its user data, and the
 * other helpers work on the page once it is open.
 */
import { randomUUID } from 'node:crypto'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { type ClipSeed, seedClips } from '../../../stand_in/clips/seed-clips'
import type { SetUp } from '../launch-with-platform'

/** An app that has these clips, or the samples. */
export function withClips(seeds?: readonly ClipSeed[]): SetUp {
  // A random name gives each set-up a folder of its own, so tests never see each other's clips.
  const userData = join(tmpdir(), `vemra-journey-${randomUUID()}`)
  return { app: { userData }, prepare: () => seedClips(userData, seeds) }
}

export const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
export const clipList = (page: Page) => page.getByRole('navigation', { name: 'Your clips' })

export async function openClips(page: Page) {
  await page.getByRole('navigation', { name: 'Main' }).getByRole('button', { name: 'Clips' }).click()
}

export async function openClip(page: Page, title: string) {
  await clipList(page).getByRole('button', { name: title }).click()
}

/** Waits until the page's video knows its length and shows a frame. */
export async function videoReady(page: Page) {
  // A readyState of 2 means that the current frame is there. The length can be Infinity at first,
  // hence the finite check.
  await page.waitForFunction(() => {
    const video = document.querySelector('video')
    return video && Number.isFinite(video.duration) && video.readyState >= 2 && !video.seeking && !video.ended
  })
}
