/*
 * Builds the orders and traffic of each store, and of the stores together, for the period that a
 * board reads. storeSplitOf first checks whether a node needs the split and otherwise adds nothing
 * to the answer. The stores' figures come from ledger days grouped by store id, the total from a
 * second reading with its own choice of stores. Sales and traffic each drop their empty days
 * before these are gathered by period.
 */
import { SHOPIFY_ORDERS_BY_STORE_KEY } from '../../../../src/web_parts/board/series/stores/store-split'
import type { BoardRead } from '../board-source'
import { byPeriod, grouped, storesToRead, totalsOf } from './shop-figures'
import { type ShopDay, sellsInOneCurrency, shopLedger } from './shop-ledger'

/** The orders told apart by store, for the cards of the stores and for charts with a line for each. */
export function storeSplitOf(read: BoardRead) {
  const isSplit = read.nodes.some((node) => {
    return node.component === 'StoreCards' || ('series' in node && node.series === 'store')
  })
  if (!isSplit) return {}
  // The flag is true only when the board has store cards. The total further down chooses its
  // stores without it, so the two lists needn't be the same.
  const stores = storesToRead(
    read,
    read.nodes.some((node) => node.component === 'StoreCards'),
  )
  const ledger = shopLedger(read.state)
  const byStore = grouped(ledger.days(read.days, stores), ({ store }) => store.id)
  const days = ledger.days(read.days, storesToRead(read))
  // Days without orders are left out before the grouping, so they add no entry with zeros.
  const salesOf = (of: readonly ShopDay[]) =>
    byPeriod(of.filter(({ orders }) => orders.length > 0)).map(([date, sold]) => {
      const { grossRevenue: revenue, orderCount: orders } = totalsOf(sold)
      return { date, revenue, orders }
    })
  const split = {
    window: { startDate: read.days.start, endDate: read.days.end },
    stores: stores.map((store) => {
      // A store without days in the period still gets its entry, made from an empty list.
      const of = byStore.get(store.id) ?? []
      const { grossRevenue: revenue, orderCount: orders } = totalsOf(of)
      // Null unless the store sells in one currency and has visits. A store that qualifies but
      // sold nothing in this period has `currency` null and `lastCurrency` set, and its earlier
      // revenue can still be compared.
      const ownCurrency = sellsInOneCurrency(store) && store.visits > 0 ? store.currencies[0] : null
      return {
        ...{ id: store.id, label: store.label, address: store.address, clientId: store.client.id },
        ...{ days: salesOf(of), totals: { revenue, orders }, traffic: trafficOf(of) },
        currency: orders > 0 ? ownCurrency : null,
        lastCurrency: ownCurrency,
        ...(read.benchmark &&
          ownCurrency && {
            priorRevenue: {
              value: totalsOf(ledger.days(read.benchmark, [store])).grossRevenue,
              currency: ownCurrency,
            },
            priorBenchmark: read.benchmark.kind,
          }),
      }
    }),
    total: {
      currencies: [...new Set(days.flatMap(({ orders }) => orders.map(({ currency }) => currency)))],
      days: salesOf(days),
      traffic: trafficOf(days),
    },
  }
  return { [SHOPIFY_ORDERS_BY_STORE_KEY]: split }
}

/**
 * Filters by sessions and not by orders, so a day with visits but no sales counts here though the
 * sales leave it out.
 */
function trafficOf(days: readonly ShopDay[]) {
  return byPeriod(days.filter(({ sessions }) => sessions > 0)).map(([date, of]) => {
    const sum = (count: (day: ShopDay) => number) => of.reduce((all, day) => all + count(day), 0)
    return {
      date,
      sessions: sum(({ sessions }) => sessions),
      bouncedSessions: sum(({ bouncedSessions }) => bouncedSessions),
      completedCheckouts: sum(({ orders }) => orders.length),
    }
  })
}
