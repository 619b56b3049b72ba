/*
 * Ranks customers by what they spent within the chosen days, highest first.
 */
import { type BoardSource, bound } from '../../board-source'
import { shopCustomers } from '../../shop/shop-customers'
import { revenueCents } from '../../shop/shop-ledger'

const DEFAULT_ROWS = 50

export const SOURCE: BoardSource = {
  id: 'shopify.customer_spend',
  read({ state, params, days }) {
    const rows = shopCustomers(state)
      .all()
      .flatMap(({ name, orders }) => {
        // Both the first and the last day count. A customer without an order between them gets no
        // row.
        const of = orders.filter(({ date }) => date >= days.start && date <= days.end)
        return of.length > 0 ? [{ customer: name, orders: of.length, spend: revenueCents(of) / 100 }] : []
      })
      .toSorted((a, b) => b.spend - a.spend)
    // A limit that is not a number, such as the text '10', is ignored and 50 rows are returned.
    const limit = typeof params.limit === 'number' ? params.limit : DEFAULT_ROWS
    return bound({ source: 'shopify.customer_spend', currency: 'EUR', window: 'range', rows: rows.slice(0, limit) })
  },
}
