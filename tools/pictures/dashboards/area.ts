/*
 * Pictures the dashboards area: its home, single dashboards, two window widths, a lost connection
 * and a gallery section. The ones that show the app go through areaEntry or openDashboard, while
 * the gallery one rewrites the address and reloads.
 */
import { openDashboard } from '../../../tests/journeys/dashboards/open-dashboard'
import { areaEntry } from '../../../tests/journeys/inbox/open-inbox'
import type { Picture } from '../picture'

export const PICTURES: readonly Picture[] = [
  { name: 'dashboard-leadership', show: (page) => openDashboard(page, 'Leadership') },
  {
    name: 'dashboards-home',
    async show(page) {
      await areaEntry(page, 'Dashboards').click()
      await page
        .getByRole('button', { name: /Updated/ })
        .first()
        .waitFor()
    },
  },
  ...([960, 1920].map((width) => ({
    name: `dashboards-overview-${width}`,
    // Made once for each width in the list, so 960 gives "dashboards-overview-960" and 1920 gives
    // "dashboards-overview-1920".
    async show(page) {
      await page.setViewportSize({ width, height: 2600 })
      await openDashboard(page, 'Company overview')
    },
  })) satisfies Picture[]),
  {
    name: 'dashboards-offline',
    async show(page, _app, platform) {
      await openDashboard(page, 'Weekly figures')
      // The dashboard is first opened while its path still answers. Going to another area and back
      // opens it a second time, now with the fault in place, which brings up the message about
      // refreshing.
      await areaEntry(page, 'Calls').click()
      platform.faults.add({ kind: 'drop', path: '/api/desktop/dashboards' })
      await openDashboard(page, 'Weekly figures')
      await page.getByText('Couldn’t refresh this dashboard.').waitFor()
      await page.getByRole('button', { name: 'Weekly figures actions' }).first().click()
      await page.getByRole('menuitem', { name: 'Rename' }).click()
      await page.getByRole('textbox', { name: 'Name' }).fill('Our week')
      await page.getByRole('button', { name: 'Save' }).click()
      // The fault is still in place when Save is pressed, so the renaming gets no answer and the
      // message leaves the outcome open.
      await page.getByText('The dashboard may have been renamed.').waitFor()
    },
  },
  {
    name: 'dashboards-gallery',
    signedOut: true,
    async show(page) {
      // Replacing the address loads nothing by itself; the reload makes the app start at the
      // gallery.
      await page.evaluate(() => history.replaceState(null, '', '#gallery/overview'))
      await page.reload()
      await page.getByRole('heading', { name: 'Overview board' }).waitFor()
    },
  },
]
