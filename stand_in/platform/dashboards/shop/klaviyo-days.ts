/*
 * Turns the ledger's orders into daily email revenue per client, but only for boards with client
 * cards or a series by client; others get an empty object. One read of the ledger covers both
 * kinds of account. Its days are then grouped by client, and each group passes through `lineOf`,
 * as does the whole for the total.
 */
import { KLAVIYO_DAILY_KEY } from '../../../../src/web_parts/board/series/lines/klaviyo-daily'
import type { BoardRead } from '../board-source'
import { klaviyoAccounts } from './klaviyo-clients'
import { byPeriod, grouped } from './shop-figures'
import { revenueCents, type ShopDay, shopLedger } from './shop-ledger'

/** Each client's sales by email, day by day, for their cards and for charts with a line for each. */
export function klaviyoDaysOf(read: BoardRead) {
  const isSplit = read.nodes.some((node) => {
    return node.component === 'KlaviyoClientCards' || ('series' in node && node.series === 'client')
  })
  if (!isSplit) return {}
  const { stores, emailsOnly } = klaviyoAccounts(read)
  const days = shopLedger(read.state).days(read.days, [...stores, ...emailsOnly])
  // One emails-only store in a group is enough to drop its store line, and the total's with it,
  // since that shop's other sales are unknown.
  const hasStore = (of: readonly ShopDay[]) => !of.some(({ store }) => emailsOnly.includes(store))
  const block = {
    window: { startDate: read.days.start, endDate: read.days.end },
    status: 'ok',
    days: byPeriod(days).map(([date]) => date),
    currency: 'EUR',
    clients: [...grouped(days, ({ store }) => store.client.id)].map(([clientId, of]) => {
      return { clientId, name: of[0]?.store.client.name, currency: 'EUR', ...lineOf(of, hasStore(of)) }
    }),
    total: lineOf(days, hasStore(days)),
  }
  return { [KLAVIYO_DAILY_KEY]: block }
}

/** Without a single sale there is nothing that emails could have a share of. */
function lineOf(days: readonly ShopDay[], hasStore: boolean) {
  const hasSold = days.some(({ orders }) => orders.length > 0)
  // The ledger yields a day for each store on each date, so a client's values line up with the
  // block's `days`. A date without orders gives 0 if another date of the group has some.
  const valuesOf = (email?: 'campaign' | 'flow') =>
    byPeriod(days).map(([, of]) => {
      const orders = of.flatMap((day) => day.orders).filter((order) => !email || order.email === email)
      return hasSold ? revenueCents(orders) / 100 : null
    })
  return { campaign: valuesOf('campaign'), flow: valuesOf('flow'), store: hasStore ? valuesOf() : null }
}
