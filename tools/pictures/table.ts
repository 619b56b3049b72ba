import type { Page } from 'playwright-core'
import { LOCAL_PASSWORD, PEOPLE } from '../../stand_in/platform/company/people'
import type { RunningApp } from '../../tests/journeys/launch-app'

export type Picture = {
  /** Says what is to be seen, and names the file. */
  readonly name: string
  /** What a person does after the window opened. Without a page in answer, the picture is of the main window. */
  readonly show: (page: Page, app: RunningApp) => Promise<Page | undefined> | Promise<void>
}

/** Before anybody signs in. */
export const SIGNED_OUT: readonly Picture[] = [
  { name: 'sign-in', show: async () => {} },
  { name: 'gallery', show: openGallery },
  {
    name: 'sign-in-refused',
    async show(page) {
      await page.getByLabel('Email').fill(PEOPLE.maren.email)
      await page.getByLabel('Password').fill('forgotten')
      await page.keyboard.press('Enter')
      await page.getByRole('alert').waitFor()
    },
  },
  {
    name: 'sign-in-second-factor',
    async show(page) {
      await page.getByLabel('Email').fill(PEOPLE.noor.email)
      await page.getByLabel('Password').fill(LOCAL_PASSWORD)
      await page.keyboard.press('Enter')
      await page.getByLabel('Authentication code').waitFor()
    },
  },
]

/** With Maren signed in at Tidewell, each from a newly opened window. */
export const SIGNED_IN: readonly Picture[] = [
  { name: 'home', show: async () => {} },
  { name: 'account-menu', show: (page) => page.getByRole('button', { name: /Solberg/ }).click() },
  { name: 'theme-menu', show: (page) => page.getByRole('button', { name: 'Theme' }).click() },
  { name: 'search-palette', show: (page) => page.keyboard.press('Control+k') },
  {
    name: 'sign-out',
    async show(page) {
      await page.getByRole('button', { name: /Solberg/ }).click()
      await page.getByRole('menuitem', { name: 'Sign out' }).click()
    },
  },
  {
    name: 'settings',
    async show(page) {
      await page.getByRole('button', { name: /Solberg/ }).click()
      await page.getByRole('menuitem', { name: 'Settings' }).click()
    },
  },
  { name: 'column-hidden', show: (page) => page.keyboard.press('Control+\\') },
  {
    name: 'small-window',
    async show(page, app) {
      await app.press('resizeWindow', 960, 600)
      await page.getByRole('button', { name: /Solberg/ }).click()
    },
  },
  {
    name: 'text-at-200-percent',
    async show(_page, app) {
      await app.press('resizeWindow', 1280, 800)
      for (let step = 0; step < 8; step += 1) await app.press('zoom', 'in')
    },
  },
]

/** Every shared piece in every state. */
async function openGallery(page: Page) {
  await page.evaluate(() => history.replaceState(null, '', '#gallery'))
  await page.reload()
  await page.getByRole('heading', { name: 'Gallery' }).waitFor({ timeout: 10_000 })
  await page.evaluate(() => history.replaceState(null, '', location.pathname)) // The next picture starts elsewhere.
}
