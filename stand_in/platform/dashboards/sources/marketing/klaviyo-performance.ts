/*
 * Answers a read with email results by campaign or by flow, worked back from the orders in the
 * shop ledger. The orders of the chosen days and stores are narrowed to one kind of email and
 * grouped under a name, and rowOf turns each group into a row. The rows are then sorted and cut to
 * the limit, while the totals are summed from the uncut list.
 */
import { KLAVIYO_PERFORMANCE_FIGURES } from '../../../../../src/web_parts/board/data/klaviyo/klaviyo-performance'
import { SOURCE_DEFAULT_READ_ROWS } from '../../../../../src/web_parts/board/data/sources/default-read-rows'
import { weekStartOf } from '../../../../../src/web_parts/board/series/weeks/iso-weeks'
import { type BoardSource, bound } from '../../board-source'
import { chance } from '../../chance'
import { grouped, storesToRead } from '../../shop/shop-figures'
import { revenueCents, type ShopOrder, shopLedger } from '../../shop/shop-ledger'

const FLOWS = ['Welcome', 'Abandoned cart', 'After the purchase', 'Back in stock'] as const

/** One row for each campaign or flow that brought an order. The totals cover them all, also those that are cut. */
export const SOURCE: BoardSource = {
  id: 'klaviyo.performance',
  read(read) {
    const view = read.params.view === 'flows' ? 'flows' : 'campaigns'
    const orders = shopLedger(read.state)
      .days(read.days, storesToRead(read))
      .flatMap((day) => day.orders)
      .filter((order) => order.email === (view === 'flows' ? 'flow' : 'campaign'))
    // A flow is drawn from the order's id: with four flows, a chance of 0.6 gives floor(2.4) = 2,
    // 'After the purchase'. A campaign is named after the week of the order's date, so the orders
    // of one week share a row.
    const nameOf = ({ id, date }: ShopOrder) =>
      view === 'flows' ? (FLOWS[Math.floor(chance(id) * FLOWS.length)] ?? FLOWS[0]) : `News of ${weekStartOf(date)}`
    const results = [...grouped(orders, nameOf)].map(([name, of]) => rowOf(name, of))
    const { limit = SOURCE_DEFAULT_READ_ROWS.get('klaviyo.performance'), order_by: asked, order } = read.params
    // An unknown or missing order_by falls back to conversion_value, and ranked_by tells the
    // caller which figure was really used.
    const figure = KLAVIYO_PERFORMANCE_FIGURES.find((known) => known === asked) ?? 'conversion_value'
    results.sort((a, b) => (order === 'asc' ? a[figure] - b[figure] : b[figure] - a[figure]))
    const sum = (key: Exclude<keyof (typeof results)[number], 'name'>) =>
      results.reduce((all, row) => all + row[key], 0)
    // The conversion value is rounded to cents once more, since adding euros as fractions can
    // leave floating point remainders.
    return bound({
      ...{ source: 'klaviyo.performance', view, channel: 'email', currency: 'EUR', ranked_by: figure },
      results: results.slice(0, Number(limit)),
      totals: {
        recipients: sum('recipients'),
        delivered: sum('delivered'),
        opens_unique: sum('opens_unique'),
        clicks_unique: sum('clicks_unique'),
        conversion_value: Math.round(sum('conversion_value') * 100) / 100,
      },
      ...{ complete: true, revenue_available: true },
    })
  },
}

/**
 * Works up the funnel from the orders, so that clicks, opens and deliveries stay in proportion.
 * Two orders with a chance of 0.5 at each step give 2 * 13 = 26 clicks, 26 * 8 = 208 opens, 208 *
 * 2.5 = 520 delivered and 525 recipients.
 */
function rowOf(name: string, orders: readonly ShopOrder[]) {
  const clicks = orders.length * (9 + Math.floor(8 * chance(name)))
  const opens = clicks * (6 + Math.floor(4 * chance(`${name} opens`)))
  const delivered = Math.round(opens * (2 + chance(`${name} delivered`)))
  return {
    name,
    recipients: Math.round(delivered * 1.01),
    delivered,
    opens_unique: opens,
    clicks_unique: clicks,
    conversion_value: revenueCents(orders) / 100,
  }
}
