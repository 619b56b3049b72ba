/*
 * Builds an email report from the shop's orders, since the orders are the only real events here.
 * Orders that came by a flow or a campaign are grouped under a name, and rowOf works backwards
 * from their number to clicks, opens and deliveries. The rows are ranked by revenue, and only then
 * cut to the limit.
 */
import { weekStartOf } from '../../../../src/web_parts/board/series/weeks/iso-weeks'
import { type BoardSource, bound } from '../board-source'
import { chance } from '../chance'
import { grouped, storesToRead } from '../shop-figures'
import { revenueCents, type ShopOrder, shopLedger } from '../shop-ledger'

const FLOWS = ['Welcome', 'Abandoned cart', 'After the purchase', 'Back in stock'] as const
const DEFAULT_ROWS = 50

/** One row for each campaign or flow that brought an order. The totals cover them all, also those that are cut. */
export const SOURCE: BoardSource = {
  id: 'klaviyo.performance',
  read(read) {
    // Anything but "flows" is read as campaigns.
    const view = read.params.view === 'flows' ? 'flows' : 'campaigns'
    const orders = shopLedger(read.state)
      .days(read.days, storesToRead(read))
      .flatMap((day) => day.orders)
      .filter((order) => order.email === (view === 'flows' ? 'flow' : 'campaign'))
    // A flow is picked by the order's id, a campaign by the week of its date, so all campaign
    // orders of one week share a row.
    const nameOf = ({ id, date }: ShopOrder) =>
      view === 'flows' ? (FLOWS[Math.floor(chance(id) * FLOWS.length)] ?? FLOWS[0]) : `News of ${weekStartOf(date)}`
    const results = [...grouped(orders, nameOf)].map(([name, of]) => rowOf(name, of))
    // Sorting must come before the cut, or the limit would drop rows regardless of their revenue.
    results.sort((a, b) => b.conversion_value - a.conversion_value)
    // Runs over `results` before the cut. The revenue is a sum of fractions, which is why its
    // total is rounded to cents again.
    const sum = (key: Exclude<keyof (typeof results)[number], 'name'>) =>
      results.reduce((all, row) => all + row[key], 0)
    const limit = typeof read.params.limit === 'number' ? read.params.limit : DEFAULT_ROWS
    return bound({
      ...{ source: 'klaviyo.performance', view, channel: 'email', currency: 'EUR', ranked_by: 'conversion_value' },
      results: results.slice(0, limit),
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
 * Goes up the funnel from the orders, each step a multiple of the one before. If every chance were
 * 0.5, 2 orders would make 26 clicks, 208 opens, 520 delivered and 525 recipients. The suffixes
 * give each step a chance of its own.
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
