/*
 * Pictures the list of own work: as it opens, filtered by priority in a narrow window, and with a
 * task's panel open.
 */
import { openerOf, openMyWork } from '../../../tests/journeys/inbox/open-inbox'
import type { Picture } from '../picture'

export const PICTURES: readonly Picture[] = [
  { name: 'my-work', show: openMyWork },
  {
    name: 'my-work-narrow',
    async show(page) {
      await page.setViewportSize({ width: 960, height: 640 })
      await openMyWork(page)
      await page.getByRole('button', { name: /^High priority/ }).click()
      // This text belongs to the filtered list, so it shows that the press on the priority has
      // taken effect.
      await page.getByText('Showing only').waitFor()
    },
  },
  {
    name: 'my-work-panel',
    async show(page) {
      await openMyWork(page)
      await openerOf(page, 'Agree on the stage reflector height').click()
      await page.getByRole('textbox', { name: 'Task name' }).waitFor()
    },
  },
]
