/*
 * Answers with one sales figure, chosen by the `metric` param, from the closed deals. Both
 * averages cover won deals only, whereas the win rate sets them against all closed deals.
 */
import { type BoardSource, bound } from '../../board-source'
import { CLOSED_DEALS } from '../../sales-pipeline'

export const SOURCE: BoardSource = {
  id: 'hubspot.sales_kpis',
  read({ params }) {
    const won = CLOSED_DEALS.filter(({ isWon }) => isWon)
    // Rounds to a whole number and needs at least one won deal to divide by.
    const average = (of: (deal: (typeof won)[number]) => number) =>
      Math.round(won.reduce((sum, deal) => sum + of(deal), 0) / won.length)
    const of = { source: 'hubspot.sales_kpis', currency: 'USD' }
    if (params.metric === 'avg_deal_size') {
      return bound({ ...of, metric: params.metric, value: average(({ value }) => value) })
    }
    if (params.metric === 'sales_cycle_days') {
      return bound({ ...of, metric: params.metric, value: average(({ days }) => days) })
    }
    // Any other metric ends up here. The rate is a fraction, so 3 won of 12 closed gives 0.25.
    return bound({ ...of, metric: 'win_rate', value: won.length / CLOSED_DEALS.length })
  },
}
