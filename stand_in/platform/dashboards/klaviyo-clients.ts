/*
 * Answers a read of email revenue with totals, a row for each client and comparisons with a
 * benchmark period. The ledger's days are narrowed to the stores of the read, grouped by client,
 * and turned into figures by one function, so that totals and rows follow the same rules. Without
 * a benchmark the rows carry no `changes`.
 */
import { CHANGE_ARROW } from '../../../src/web_parts/board/contract/change-words'
import { A2UI_BENCHMARK_NOUN } from '../../../src/web_parts/board/contract/control-values'
import { OWNED_PCT_UNAVAILABLE_COPY } from '../../../src/web_parts/board/data/klaviyo/klaviyo-revenue-copy'
import type { BoardRead } from './board-source'
import { comparisonsOf, grouped, storesToRead } from './shop-figures'
import { type Days, revenueCents, type ShopDay, shopLedger } from './shop-ledger'

/** "klaviyo.revenue" for some days: over all clients, and for each. */
export function klaviyoClients(read: BoardRead) {
  const stores = storesToRead(read)
  const daysOf = (days: Days) => shopLedger(read.state).days(days, stores)
  const current = daysOf(read.days)
  // Stays falsy without a benchmark, which later leaves `changes` out of each row.
  const earlier = read.benchmark && grouped(daysOf(read.benchmark), (day) => day.store.client.id)
  // The current days decide which clients are listed. One that has only earlier days gets no row.
  const clients = [...grouped(current, (day) => day.store.client.id)].map(([clientId, days]) => {
    const figures = figuresOf(days)
    // A client without earlier days is worked out over an empty list. That gives zeros and null
    // shares, and so null for each change.
    const before = earlier && figuresOf(earlier.get(clientId) ?? [])
    const changeOf = (key: keyof typeof figures) =>
      before && read.benchmark && changeText(figures[key], before[key], read.benchmark.kind)
    return {
      ...{ clientId, name: days[0]?.store.client.name, currency: 'EUR', ...figures },
      status: figures.storeRevenue === 0 ? 'empty' : 'ok',
      ...(figures.ownedPct === null && { ownedPctNote: OWNED_PCT_UNAVAILABLE_COPY.no_sales }),
      ...(before && {
        changes: {
          klaviyoRevenue: changeOf('klaviyoRevenue'),
          ownedPct: changeOf('ownedPct'),
          campaignRevenue: changeOf('campaignRevenue'),
          flowRevenue: changeOf('flowRevenue'),
        },
      }),
    }
  })
  // Hands over a function rather than a number, so that the same figure can be worked out for any
  // days it is given.
  const money = (key: 'klaviyoRevenue' | 'campaignRevenue' | 'flowRevenue') => {
    return { unit: 'money', of: (days: Days) => figuresOf(daysOf(days))[key] }
  }
  const figures = {
    klaviyo_revenue: money('klaviyoRevenue'),
    campaign_revenue: money('campaignRevenue'),
    flow_revenue: money('flowRevenue'),
    owned_pct: { unit: 'percent', of: (days: Days) => figuresOf(daysOf(days)).ownedPct },
  }
  return {
    ...{ source: 'klaviyo.revenue', status: 'ok', currency: 'EUR', totals: figuresOf(current), clients },
    ...comparisonsOf(figures, read.days, read.benchmark, 'EUR'),
  }
}

/**
 * Adds up in cents and divides by 100 at the end, so that sums stay whole numbers. Campaigns of
 * 12,000, flows of 8,000 and a store total of 50,000 cents give 200 in email revenue, shares of 60
 * and 40 percent, and 40 percent owned. Orders with another `email` value count for the store
 * only.
 */
function figuresOf(days: readonly ShopDay[]) {
  const orders = days.flatMap((day) => day.orders)
  const campaigns = revenueCents(orders.filter((order) => order.email === 'campaign'))
  const flows = revenueCents(orders.filter((order) => order.email === 'flow'))
  const store = revenueCents(orders)
  // Null says that there is nothing to take a share of, which differs from a share of 0.
  const share = (part: number, whole: number) => (whole > 0 ? (part / whole) * 100 : null)
  return {
    klaviyoRevenue: (campaigns + flows) / 100,
    campaignRevenue: campaigns / 100,
    flowRevenue: flows / 100,
    campaignPct: share(campaigns, campaigns + flows),
    flowPct: share(flows, campaigns + flows),
    storeRevenue: store / 100,
    ownedPct: share(campaigns + flows, store),
  }
}

function changeText(now: number | null, before: number | null, benchmark: keyof typeof A2UI_BENCHMARK_NOUN) {
  // An earlier 0 is turned away along with null, as there is nothing to divide by. A current 0
  // does pass, and reads as 100.0% down.
  if (now === null || !before) return null
  // The change is relative, for percentages too: an owned share that goes from 40 to 44 is up
  // 10.0%, not 4. The direction is chosen after rounding, so 1000.4 against 1000 is "flat" and no
  // arrow stands beside 0.0%.
  const percent = Math.abs((now / before - 1) * 100).toFixed(1)
  const direction = percent === '0.0' ? 'flat' : now > before ? 'up' : 'down'
  return `${CHANGE_ARROW[direction]} ${percent}% vs ${A2UI_BENCHMARK_NOUN[benchmark]}`
}
