/*
 * Holds lists of pictures, grouped by how the app must stand before they are taken: signed out,
 * cut off from the platform, choosing a workspace or signed in. The signed-out list depends on its
 * order, since a picture can start from what the one before left behind. The signed-in list passes
 * through afterLoading, which puts the same wait in front of each picture.
 */
import type { Page } from 'playwright-core'
import { LOCAL_PASSWORD, PEOPLE } from '../../stand_in/platform/company/people'
import { openCall } from '../../tests/journeys/calls/open-call'
import type { RunningApp } from '../../tests/journeys/launch-app'

/**
 * The wait for the wanted state belongs in show itself, because afterLoading waits only before it.
 */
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
      // Any password but the right one would do; the alert is the refusal to be pictured.
      await page.getByLabel('Password').fill('forgotten')
      await page.keyboard.press('Enter')
      await page.getByRole('alert').waitFor()
    },
  },
  {
    name: 'sign-in-second-factor',
    // The password is right here, so the sign-in stops halfway at the code. The next picture has
    // to undo that.
    async show(page) {
      await page.getByLabel('Email').fill(PEOPLE.noor.email)
      await page.getByLabel('Password').fill(LOCAL_PASSWORD)
      await page.keyboard.press('Enter')
      await page.getByLabel('Authentication code').waitFor()
    },
  },
  {
    name: 'sign-in-in-browser',
    async show(page) {
      await page.evaluate(() => vemra.auth.signOut()) // Half signed in, by the picture before.
      await page.getByRole('button', { name: 'Continue with Google' }).click()
      // The Cancel button shows that the app is now waiting for the browser.
      await page.getByRole('button', { name: 'Cancel' }).waitFor()
    },
  },
]

/** With Maren signed in and the platform away. */
export const OUT_OF_REACH: readonly Picture[] = [
  { name: 'out-of-reach', show: (page) => page.getByRole('heading', { name: "Can't reach Vemra" }).waitFor() },
]

/** What somebody with several workspaces sees before anything else. */
export const FIRST_SIGN_IN: readonly Picture[] = [
  {
    name: 'choose-a-workspace',
    show: (page) => page.getByRole('list', { name: 'Your workspaces' }).getByRole('button').first().waitFor(),
  },
]

/** With Maren signed in at Tidewell, each from a newly opened window. */
export const SIGNED_IN: readonly Picture[] = afterLoading([
  { name: 'home', show: async () => {} },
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
      // Switches to the team's calls before the filter is opened, so the filter is the one of that
      // list.
      await page.getByRole('button', { name: 'Team calls' }).click()
      await page.getByRole('button', { name: 'Filter' }).click()
    },
  },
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
  {
    name: 'column-narrow',
    async show(page) {
      // Exact, because other buttons may have "chat" within a longer name.
      await page.getByRole('button', { name: 'Chat', exact: true }).click()
      const edge = await page.getByRole('separator', { name: 'Resize sidebar' }).boundingBox()
      // The box is null when the separator isn't visible. Stopping here gives a clear message
      // instead of a failure on edge.x.
      if (!edge) throw new Error('The column has no edge')
      // Takes hold of the middle of the edge: at x 240 and 8 wide, that is 244. The height stays
      // at 400 throughout, so the drag is purely sideways.
      await page.mouse.move(edge.x + edge.width / 2, 400)
      await page.mouse.down()
      // The column's edge is dragged to 160 from the left of the window, and the button is let go
      // only after that.
      await page.mouse.move(160, 400)
      await page.mouse.up()
    },
  },
  { name: 'column-hidden', show: (page) => page.keyboard.press('Control+\\') },
  { name: 'call', show: (page) => showCall(page, 'Measurement review') },
  { name: 'call-running', show: (page) => showCall(page, 'Harbour Hall: panels for the side walls') },
  {
    name: 'call-playing',
    async show(page) {
      await showCall(page, 'Measurement review')
      await page.getByText('We measure one row with blankets').click()
      // A line is marked as current once the recording has reached it, so this shows that the
      // click moved the playback.
      await page.locator('li[aria-current=time]').waitFor()
      // Stopped so that the mark stays on this line and the frame doesn't change while the picture
      // is taken.
      await page.locator('video').evaluate((recording: HTMLVideoElement) => recording.pause())
    },
  },
  {
    name: 'call-search',
    async show(page) {
      await showCall(page, 'Measurement review')
      await page.getByRole('button', { name: 'Search the transcript' }).click()
      // Typed to whatever has the focus, so the button before must have put it in the search
      // field.
      await page.keyboard.type('blankets')
    },
  },
  { name: 'call-sound-only', show: (page) => showCall(page, 'Maren and Noor') },
  { name: 'call-on-its-way', show: (page) => showCall(page, 'Grain Street Offices: open floor, three options') },
  // These two leave the window changed: they stay the last.
  {
    name: 'small-window',
    async show(page, app) {
      // The window is made small first, so that the menu is laid out in the space that is left.
      await app.press('resizeWindow', 960, 600)
      await page.getByRole('button', { name: /Solberg/ }).click()
    },
  },
  {
    name: 'text-at-200-percent',
    async show(_page, app) {
      // The picture before left the window at 960 by 600. Enlarged text is to be seen at the
      // ordinary size.
      await app.press('resizeWindow', 1280, 800)
      // The app zooms by steps, not to a given size, so the steps are taken one after another.
      for (let step = 0; step < 8; step += 1) await app.press('zoom', 'in')
    },
  },
])

/** The area that the window opens with has come to rest before anything is pressed. */
function afterLoading(pictures: readonly Picture[]): readonly Picture[] {
  // SIGNED_IN calls this while the module loads, before this point is reached. That works for a
  // function declaration; an arrow function in a constant would throw there.
  return pictures.map(({ name, show }) => ({
    name,
    async show(page, app) {
      // An article has to exist before the network is watched, or a quiet moment before the list
      // was asked for could pass for the end of loading.
      await page.getByRole('article').first().waitFor()
      await page.waitForLoadState('networkidle') // The calls' own pictures.
      // Passes on the page of another window if show gave one. Otherwise the answer is undefined,
      // which also settles the type where show returns nothing.
      return (await show(page, app)) ?? undefined
    },
  }))
}

async function showCall(page: Page, title: string) {
  // Opens the call first, since the quiet network waited for next has to be that of the call and
  // not of the list.
  await openCall(page, title)
  await page.waitForLoadState('networkidle') // The recording.
}

/** Every shared piece in every state. */
async function openGallery(page: Page) {
  await page.evaluate(() => history.replaceState(null, '', '#gallery'))
  // The address was replaced without loading anything, so the app sees the gallery only after
  // this.
  await page.reload()
  await page.getByRole('heading', { name: 'Gallery' }).waitFor({ timeout: 10_000 })
  // Takes the hash away without a reload, so the gallery stays on screen for its own picture and
  // is gone at the next load.
  await page.evaluate(() => history.replaceState(null, '', location.pathname)) // The next picture starts elsewhere.
}
