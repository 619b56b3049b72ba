/*
 * Pictures one page of the stores board in a narrow window. The size is set first, so the board is
 * laid out at that width from the start.
 */
import { BOARD } from '../../../stand_in/platform/dashboards/boards/stores-and-clients'
import { openDashboard, openPage } from '../../../tests/journeys/dashboards/open-dashboard'
import type { Picture } from '../picture'

export const PICTURES: readonly Picture[] = [
  {
    name: 'stores-narrow',
    async show(page) {
      await page.setViewportSize({ width: 900, height: 3200 })
      await openDashboard(page, BOARD.name)
      await openPage(page, BOARD, 'Together')
    },
  },
]
