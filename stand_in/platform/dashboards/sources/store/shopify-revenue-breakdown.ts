/*
 * Splits the revenue of the chosen days and stores by product category, and gives the revenue from
 * first orders beside it.
 */
import { type BoardSource, bound } from '../../board-source'
import { grouped, storesToRead } from '../../shop/shop-figures'
import { revenueCents, shopLedger } from '../../shop/shop-ledger'

export const SOURCE: BoardSource = {
  id: 'shopify.revenue_breakdown',
  read(read) {
    const orders = shopLedger(read.state)
      .days(read.days, storesToRead(read))
      .flatMap((day) => day.orders)
    const categories = grouped(orders, ({ product }) => product.category)
    // The first orders are also part of the category rows, so new_revenue must not be added to
    // them.
    return bound({
      ...{ source: 'shopify.revenue_breakdown', currency: 'EUR' },
      new_revenue: revenueCents(orders.filter(({ isFirst }) => isFirst)) / 100,
      rows: Array.from(categories, ([category, of]) => ({ category, revenue: revenueCents(of) / 100 })),
    })
  },
}
