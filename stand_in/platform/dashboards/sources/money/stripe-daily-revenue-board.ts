/*
 * Passes on only the state, so the chosen days have no effect.
 */
import { type BoardSource, bound } from '../../board-source'
import { dailyRevenue } from '../../shop/shop-daily-revenue'

export const SOURCE: BoardSource = {
  id: 'stripe.daily_revenue_board',
  read: ({ state }) => bound(dailyRevenue(state)),
}
