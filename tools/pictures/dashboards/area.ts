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
]
