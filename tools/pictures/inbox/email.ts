/*
 * Pictures a drafted email as it opens, and another being edited in a narrow window. Both rely on
 * openEmailTo to find the email by its recipient.
 */
import { openEmailTo, openerOf } from '../../../tests/journeys/inbox/open-inbox'
import type { Picture } from '../picture'

export const PICTURES: readonly Picture[] = [
  { name: 'email-draft', show: (page) => openEmailTo(page, 'Sunniva Lie') },
  {
    name: 'email-editing-narrow',
    async show(page) {
      await page.setViewportSize({ width: 960, height: 640 })
      await openEmailTo(page, 'Femke Visser')
      await openerOf(page, 'Edit').click()
    },
  },
]
