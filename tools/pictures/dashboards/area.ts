import { openDashboard } from '../../../tests/journeys/dashboards/open-dashboard'
import { areaEntry } from '../../../tests/journeys/inbox/open-inbox'
import type { Picture } from '../picture'

export const PICTURES: readonly Picture[] = [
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
    async show(page) {
      await page.setViewportSize({ width, height: 2600 })
      await openDashboard(page, 'Company overview')
    },
  })) satisfies Picture[]),
  {
    name: 'dashboards-gallery',
    signedOut: true,
    async show(page) {
      await page.evaluate(() => history.replaceState(null, '', '#gallery/overview'))
      await page.reload()
      await page.getByRole('heading', { name: 'Overview board' }).waitFor()
    },
  },
]
