/*
 * Answers with order totals, a row for each day and a series in the requested grain, then adds the
 * prior period, the benchmark comparisons and the split by store. The sums come from totalsOf
 * throughout, so revenue and order counts mean the same in each part.
 */
import { type BoardSource, bound } from '../../board-source'
import { trendPriorPeriodOf } from '../../earlier-periods'
import { byPeriod, comparisonsOf, grainOf, storesToRead, totalsOf } from '../../shop/shop-figures'
import { type Days, shopLedger } from '../../shop/shop-ledger'
import { storeSplitOf } from '../../shop/store-split'

/** Days without an order have no row, as in the shop's own reports. */
export const SOURCE: BoardSource = {
  id: 'shopify.orders',
  read(read) {
    const stores = storesToRead(read)
    const currencies = new Set(stores.flatMap((store) => store.currencies))
    // A currency is named only if the stores share exactly one. Otherwise it is null, and with
    // several the answer lists them under currencies.
    const currency = currencies.size === 1 ? ([...currencies][0] ?? null) : null
    const daysOf = (days: Days) => shopLedger(read.state).days(days, stores)
    // Filtered before grouping, so a longer period without any order has no entry in the series
    // either.
    const days = daysOf(read.days).filter((day) => day.orders.length > 0)
    const grain = grainOf(read)
    const totals = totalsOf(days)
    // Each figure is a function of a range, so comparisonsOf can work it out for the ranges it
    // compares.
    const figures = {
      revenue: { unit: 'money', of: (range: Days) => totalsOf(daysOf(range)).grossRevenue },
      orders: { unit: 'count', name: 'orders', of: (range: Days) => totalsOf(daysOf(range)).orderCount },
      average_order_value: {
        unit: 'money',
        of(range: Days) {
          // Divides the sums of the range: 300 in revenue from 4 orders gives 75, and no orders
          // give null.
          const { grossRevenue, orderCount } = totalsOf(daysOf(range))
          return orderCount > 0 ? grossRevenue / orderCount : null
        },
      },
    }
    return bound({
      source: 'shopify.orders',
      currency,
      ...(currencies.size > 1 && { currencies: [...currencies] }),
      totals,
      groupBy: grain,
      days: byPeriod(days).map(([date, of]) => ({ date, ...totalsOf(of) })),
      series: byPeriod(days, grain).map(([period, of]) => ({ period, ...totalsOf(of) })),
      ...trendPriorPeriodOf(read, (range) => ({
        currencies: [...currencies],
        series: byPeriod(daysOf(range)).map(([period, of]) => ({ period, ...totalsOf(of) })),
      })),
      ...comparisonsOf(figures, read.days, read.benchmark, currency),
      ...storeSplitOf(read),
    })
  },
}
