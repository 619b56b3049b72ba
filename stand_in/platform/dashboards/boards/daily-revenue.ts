/*
 * Draws a daily revenue card from one source on two pages. The second page shares the surface and
 * replaces the answer, to show the card with data it can't read.
 */
import type { A2uiSurface } from '../../../../src/web_parts/board/spec/catalogue/component-schema'
import { PEOPLE } from '../../company/people'
import type { Board } from '../board'
import { drawPage } from '../draw-page'

const PAGE: A2uiSurface = {
  components: [
    { id: 'root', component: 'Column', children: ['board'] },
    { id: 'board', component: 'DailyRevenueBoard', title: 'Daily revenue', data: { path: '/sources/revenue' } },
  ],
  dataModel: { sources: { revenue: { source: 'stripe.daily_revenue_board' } } },
}

export const BOARD: Board = {
  name: 'Daily revenue',
  owner: PEOPLE.maren,
  sharedWith: [PEOPLE.daniel],
  pages: [
    { name: 'Month', read: (state, caller) => drawPage(state, caller, PAGE) },
    {
      name: 'Unreadable',
      // The callback can ignore the key, since the surface has a single source.
      read: (state, caller) => drawPage(state, caller, PAGE, { change: () => ({ view: { month: 'March' } }) }),
    },
  ],
}
