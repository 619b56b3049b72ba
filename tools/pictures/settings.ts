/*
 * Pictures each settings page, each state of the update row and the card that offers a restart.
 * Two tables hold the data, and the exported list turns each entry into a picture through
 * showPage. The update states are pushed to the page by the app, so no real update is needed for
 * them.
 */
import type { Page } from 'playwright-core'
import type { UpdateState } from '../../src/bridge/updates/update-state'
import type { RunningApp } from '../../tests/journeys/launch-app'
import { openSettings } from '../../tests/journeys/settings/open-settings'
import { listLoaded } from './calls/library'
import { imagesLoaded, type Picture } from './picture'

/** A text that each page shows once it has loaded. */
const PAGES = {
  Profile: 'Europe/Oslo',
  Appearance: 'Light',
  Notifications: 'Meeting reminders',
  'Desktop app': 'Up to date',
  Workspace: 'Monday',
  Team: 'Noor Haddad',
  Clients: 'Harbour Hall',
  Models: 'Default model',
  Billing: 'Seats',
  Usage: 'By agent',
}
/**
 * The constant type keeps the status as the literal "ready", which UpdateState needs; it is shared
 * by two rows below.
 */
const READY = { status: 'ready', version: '0.2.0', dismissed: true, installFailed: false } as const
/**
 * The key ends up in the picture's name. The pair holds the state to push and a text that must
 * appear because of it.
 */
const UPDATE_ROWS: Readonly<Record<string, readonly [UpdateState, string]>> = {
  unavailable: [{ status: 'unavailable' }, "doesn't update itself"],
  checking: [{ status: 'checking' }, 'Checking for updates'],
  failed: [{ status: 'failed' }, 'tries again later'],
  downloading: [{ status: 'downloading', version: '0.2.0' }, 'Downloading'],
  ready: [READY, 'is ready'],
  'install-failed': [{ ...READY, installFailed: true }, "Couldn't restart"],
}

async function showPage(page: Page, app: RunningApp, name: string, text: string) {
  await openSettings(app, name)
  // Looked for in the main part only, so that a label in the navigation can't pass for the page.
  // The text may occur several times there, hence the first.
  await page.getByRole('main').getByText(text).first().waitFor()
  await imagesLoaded(page)
}

/**
 * The names are made from the page titles: "Desktop app" becomes "settings-desktop-app". Only the
 * first space is replaced, so a title of three words would keep one.
 */
export const PICTURES: readonly Picture[] = [
  ...Object.entries(PAGES).map(
    ([name, text]): Picture => ({
      name: `settings-${name.toLowerCase().replace(' ', '-')}`,
      show: (page, app) => showPage(page, app, name, text),
    }),
  ),
  ...Object.entries(UPDATE_ROWS).map(
    ([name, [state, text]]): Picture => ({
      name: `update-row-${name}`,
      async show(page, app) {
        await showPage(page, app, 'Desktop app', PAGES['Desktop app'])
        // Pushed only once the page shows its resting text, so the page is there to receive the
        // state.
        await app.press('pushToPage', 'updates.onStateChanged', state)
        await page.getByText(text).waitFor()
      },
    }),
  ),
  {
    name: 'update-card',
    app: { env: { VEMRA_SIMULATE_UPDATE_VERSION: '0.2.0' } },
    // The version in the environment makes the app offer the update by itself; nothing is pressed
    // or pushed here.
    async show(page) {
      await page.getByRole('button', { name: 'Restart to update' }).waitFor()
      await listLoaded(page)
    },
  },
]
