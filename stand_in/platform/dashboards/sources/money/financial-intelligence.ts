import { type BoardSource, bound } from '../../board-source'
import { booksByMonth } from '../../shop/shop-books'

const CASH = 340_000

/** Worked out of the books of the chosen months. A shop that earns money has no runway. */
export const SOURCE: BoardSource = {
  id: 'financial.intelligence',
  read(read) {
    const { series } = booksByMonth(read)
    const sum = (figures: readonly number[]) => figures.reduce((all, figure) => all + figure, 0)
    const income = sum(series.income)
    const net = sum(series.net)
    if (read.params.metric === 'runway') {
      const burn = -net / Math.max(1, series.net.length)
      return burn > 0
        ? bound({ metric: 'runway', value: CASH / burn, unit: 'months' })
        : bound({ metric: 'runway', value: null, reason: 'burn_unavailable' })
    }
    return income > 0
      ? bound({ metric: 'margin', value: (net / income) * 100, unit: 'percent' })
      : bound({ metric: 'margin', value: null, reason: 'margin_unavailable' })
  },
}
