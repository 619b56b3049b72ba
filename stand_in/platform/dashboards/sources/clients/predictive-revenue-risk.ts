/*
 * Turns the change in gross revenue against the previous period into one of three signals. Both
 * periods are read for the same stores, so only the days differ.
 */
import { a2uiBenchmarkWindow } from '../../../../../src/web_parts/board/controls/days/benchmarks'
import { type BoardSource, bound } from '../../board-source'
import { storesToRead, totalsOf } from '../../shop/shop-figures'
import { type Days, shopLedger } from '../../shop/shop-ledger'

/** The shop's sales against those of the days before. */
export const SOURCE: BoardSource = {
  id: 'predictive.revenue_risk',
  read(read) {
    const revenue = (days: Days) => totalsOf(shopLedger(read.state).days(days, storesToRead(read))).grossRevenue
    const change = revenue(read.days) / revenue(a2uiBenchmarkWindow(read.days, { kind: 'previous_period' })) - 1
    // From 1,000, a fall to 850 is "at_risk" and one to 950 is "watch". No change counts as
    // "healthy".
    const signal = change < -0.1 ? 'at_risk' : change < 0 ? 'watch' : 'healthy'
    return bound({ signal, basis: ['Shopify', 'Stripe'], confidence: 'full' })
  },
}
