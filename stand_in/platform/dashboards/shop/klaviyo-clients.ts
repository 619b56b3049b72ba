/*
 * Answers how much revenue came through emails, for each client and over all of them.
 * `klaviyoAccounts` sorts the clients into those with a store, those with emails only and those
 * that can't be read. The days of the first two kinds are grouped by client and summed by
 * `figuresOf`, and a benchmark period adds the changes. Clients that can't be read appear without
 * figures and are named in the coverage.
 */
import { A2UI_ALL_CLIENTS_COVERAGE_KEY } from '../../../../src/web_parts/board/blocks/tile-links/client-coverage'
import { A2UI_ALL_CLIENTS } from '../../../../src/web_parts/board/contract/control-values'
import { OWNED_PCT_UNAVAILABLE_COPY } from '../../../../src/web_parts/board/data/klaviyo/klaviyo-revenue-copy'
import { type BoardRead, controlOf } from '../board-source'
import { comparisonsOf, grouped, storesToRead } from './shop-figures'
import { type Days, revenueCents, type ShopDay, type ShopStore, shopLedger } from './shop-ledger'

/** "klaviyo.revenue" for some days: over all clients, and for each. */
export function klaviyoClients(read: BoardRead) {
  const { stores, emailsOnly, unread } = klaviyoAccounts(read)
  // One client without a store is enough to leave the overall owned share out, since the revenue
  // it would be a share of isn't complete.
  const hasEveryStore = emailsOnly.length === 0
  const daysOf = (days: Days) => shopLedger(read.state).days(days, [...stores, ...emailsOnly])
  const current = daysOf(read.days)
  const earlier = read.benchmark && grouped(daysOf(read.benchmark), (day) => day.store.client.id)
  const clients = [...grouped(current, (day) => day.store.client.id)].map(([clientId, days]) => {
    const hasStore = stores.some(({ client }) => client.id === clientId)
    const figures = figuresOf(days, hasStore)
    // A client without earlier days gets sums of 0 here, which `changeText` turns into null.
    // Without a benchmark there are no changes at all.
    const before = earlier && figuresOf(earlier.get(clientId) ?? [], hasStore)
    const changeOf = (key: keyof typeof figures) => before && changeText(figures[key], before[key])
    // "empty" means a store that sold nothing. A client without a store has null there, not 0, and
    // stays "ok".
    return {
      ...{ clientId, name: days[0]?.store.client.name, currency: 'EUR', ...figures },
      status: figures.storeRevenue === 0 ? 'empty' : 'ok',
      ...(figures.ownedPct === null && {
        ownedPctNote: OWNED_PCT_UNAVAILABLE_COPY[hasStore ? 'no_sales' : 'no_store'],
      }),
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
  const money = (key: 'klaviyoRevenue' | 'campaignRevenue' | 'flowRevenue') => {
    // Reads the ledger for whatever days it is given, so one figure can serve both periods.
    return { unit: 'money', of: (days: Days) => figuresOf(daysOf(days), hasEveryStore)[key] }
  }
  const figures = {
    klaviyo_revenue: money('klaviyoRevenue'),
    campaign_revenue: money('campaignRevenue'),
    flow_revenue: money('flowRevenue'),
    ...(hasEveryStore && {
      owned_pct: { unit: 'percent', of: (days: Days) => figuresOf(daysOf(days), hasEveryStore).ownedPct },
    }),
  }
  const totals = {
    ...figuresOf(current, hasEveryStore),
    ...(!hasEveryStore && { ownedPctNote: OWNED_PCT_UNAVAILABLE_COPY.some_clients_no_store }),
  }
  const missing = unread.map(({ client }) => ({ clientId: client.id, name: client.name, status: 'unavailable' }))
  // Five clients read and one not gives 5 of 6.
  const coverage = {
    covered: clients.length,
    total: clients.length + missing.length,
    notConnected: missing.map(({ name }) => name),
  }
  return {
    ...{ source: 'klaviyo.revenue', status: 'ok', currency: 'EUR', totals, clients: [...clients, ...missing] },
    ...(missing.length > 0 && { [A2UI_ALL_CLIENTS_COVERAGE_KEY]: coverage }),
    ...comparisonsOf(figures, read.days, read.benchmark, 'EUR'),
  }
}

/**
 * Those of the clients in the board's view. An entry for "all" clients reads those without a store here, too. The last of
 * them doesn't answer.
 */
export function klaviyoAccounts(read: BoardRead) {
  const viewed = controlOf(read.controls, 'view')?.clients
  const isInView = ({ client }: ShopStore) => !viewed || viewed.some(({ id }) => id === client.id)
  const stores = storesToRead(read).filter(isInView)
  const others = read.params.client_id === A2UI_ALL_CLIENTS ? shopLedger(read.state).emailsOnly : []
  // Cut before filtering, so the client that doesn't answer is the same one in each view. If the
  // view leaves it out, nothing is unread.
  return { stores, emailsOnly: others.slice(0, -1).filter(isInView), unread: others.slice(-1).filter(isInView) }
}

/** Without the store's own revenue there is no share of it. */
function figuresOf(days: readonly ShopDay[], hasStore: boolean) {
  // Added in whole cents and divided at the end, which avoids rounding errors. With 30 from
  // campaigns, 20 from flows and 200 in the store, campaigns make up 60% and the owned share is
  // 25%. A whole of 0 gives null.
  const orders = days.flatMap((day) => day.orders)
  const campaigns = revenueCents(orders.filter((order) => order.email === 'campaign'))
  const flows = revenueCents(orders.filter((order) => order.email === 'flow'))
  const store = revenueCents(orders)
  const share = (part: number, whole: number) => (whole > 0 ? (part / whole) * 100 : null)
  return {
    klaviyoRevenue: (campaigns + flows) / 100,
    campaignRevenue: campaigns / 100,
    flowRevenue: flows / 100,
    campaignPct: share(campaigns, campaigns + flows),
    flowPct: share(flows, campaigns + flows),
    storeRevenue: hasStore ? store / 100 : null,
    ownedPct: hasStore ? share(campaigns + flows, store) : null,
  }
}

/** "+12.5%", or "−3.0%". */
function changeText(now: number | null, before: number | null) {
  // `!before` covers null and 0, as there is no growth from nothing.
  if (now === null || !before) return null
  const percent = Math.abs((now / before - 1) * 100).toFixed(1)
  // Compared after rounding, so 1,000.4 against 1,000 shows "0.0%" without a sign. The sign is put
  // in by hand because the minus isn't a hyphen.
  return percent === '0.0' ? '0.0%' : `${now > before ? '+' : '−'}${percent}%`
}
