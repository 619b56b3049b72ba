import { type BoardSource, bound } from '../../board-source'
import { booksByMonth, booksTotals } from '../../shop/shop-books'

const CASH = 340_000

/** The margin of the chosen days, and the runway of their months. A shop that earns money has no runway. */
export const SOURCE: BoardSource = {
  id: 'financial.intelligence',
  read(read) {
    if (read.params.metric === 'runway') {
      const months = booksByMonth(read).series.net
      const burn = -months.reduce((all, net) => all + net, 0) / Math.max(1, months.length)
      return burn > 0
        ? bound({ metric: 'runway', value: CASH / burn, unit: 'months' })
        : bound({ metric: 'runway', value: null, reason: 'burn_unavailable' })
    }
    const { income, net } = booksTotals(read)
    return income > 0
      ? bound({ metric: 'margin', value: (net / income) * 100, unit: 'percent' })
      : bound({ metric: 'margin', value: null, reason: 'margin_unavailable' })
  },
}
