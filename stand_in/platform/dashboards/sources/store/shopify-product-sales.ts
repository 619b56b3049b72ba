/*
 * Ranks products by what they sold in the chosen days and stores, and gathers those past the limit
 * in one sum.
 */
import { type BoardSource, bound } from '../../board-source'
import { grouped, storesToRead } from '../../shop/shop-figures'
import { type ShopOrder, shopLedger } from '../../shop/shop-ledger'

const DEFAULT_ROWS = 50

/** What customers kept and paid for. The products beyond the limit are added up. */
export const SOURCE: BoardSource = {
  id: 'shopify.product_sales',
  read(read) {
    const { params, days, state } = read
    // An order with any refund is left out whole, even if only part was paid back, so neither its
    // amount nor its units count.
    const orders = shopLedger(state)
      .days(days, storesToRead(read))
      .flatMap((day) => day.orders)
      .filter(({ refundedCents }) => refundedCents === 0)
    // The title is the key, so products with the same title would share a row.
    const rows = Array.from(
      grouped(orders, ({ product }) => product.title),
      ([productTitle, of]) => ({ productTitle, ...salesOf(of) }),
    ).toSorted((a, b) => b.netSales - a.netSales)
    const limit = typeof params.limit === 'number' ? params.limit : DEFAULT_ROWS
    // Uses the same cut as the rows, so each remaining order counts either in a row or in
    // otherSales. With 60 titles and a limit of 50, the last ten are merged.
    const titles = new Set(rows.slice(0, limit).map(({ productTitle }) => productTitle))
    const others = orders.filter(({ product }) => !titles.has(product.title))
    return bound({
      ...{ source: 'shopify.product_sales', since: days.start, until: days.end, limit, currency: 'EUR' },
      rows: rows.slice(0, limit),
      ...(others.length > 0 && { otherSales: salesOf(others) }),
    })
  },
}

function salesOf(orders: readonly ShopOrder[]) {
  return {
    netSales: orders.reduce((sum, { amountCents }) => sum + amountCents, 0) / 100,
    netItemsSold: orders.reduce((sum, { units }) => sum + units, 0),
  }
}
