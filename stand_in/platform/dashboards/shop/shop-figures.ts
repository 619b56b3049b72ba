import type { A2uiBenchmarkKind } from '../../../../src/web_parts/board/contract/control-values'
import { weekStartOf } from '../../../../src/web_parts/board/series/weeks/iso-weeks'
import { type BoardRead, controlOf } from '../board-source'
import { type Days, revenueCents, type ShopDay, type ShopStore, sellsInOneCurrency, shopLedger } from './shop-ledger'

/** What several shop sources work out of the ledger in the same way. */

/**
 * The stores that an entry reads: one, those of a client, or all that sell in one currency. `abroad` adds the others, for
 * whoever shows each store by itself.
 */
export function storesToRead({ state, params, controls }: BoardRead, abroad = false): readonly ShopStore[] {
  const { stores } = shopLedger(state)
  const address = controlOf(controls, 'store')?.store ?? params.store
  const client = controlOf(controls, 'client')?.client ?? params.client_id
  if (typeof address === 'string') return stores.filter((store) => store.address === address)
  const combined = abroad ? stores : stores.filter(sellsInOneCurrency)
  return typeof client === 'string' && client !== 'all'
    ? combined.filter((store) => store.client.id === client)
    : combined
}

export type ShopTotals = { readonly grossRevenue: number; readonly orderCount: number }

export function totalsOf(days: readonly ShopDay[]): ShopTotals {
  const cents = days.reduce((sum, day) => sum + revenueCents(day.orders), 0)
  return { grossRevenue: cents / 100, orderCount: days.reduce((sum, day) => sum + day.orders.length, 0) }
}

export type Grain = 'day' | 'week' | 'month'

/** The days of each period, by its first day. A month is named "2026-03". */
export function byPeriod(days: readonly ShopDay[], grain: Grain = 'day'): [string, ShopDay[]][] {
  return [...grouped(days, ({ date }) => periodOf(date, grain))]
}

function periodOf(date: string, grain: Grain): string {
  if (grain === 'month') return date.slice(0, 7)
  return grain === 'week' ? weekStartOf(date) : date
}

export function grouped<Item>(items: readonly Item[], keyOf: (item: Item) => string): Map<string, Item[]> {
  const groups = new Map<string, Item[]>()
  for (const item of items) {
    const key = keyOf(item)
    const group = groups.get(key)
    if (group) group.push(item)
    else groups.set(key, [item])
  }
  return groups
}

/** By how long a time the entry's charts ask for one point. */
export function grainOf({ params, nodes }: BoardRead): Grain {
  const asked = [params.grain, ...nodes.map((node) => ('groupBy' in node ? node.groupBy : null))]
  return asked.find((grain) => grain === 'day' || grain === 'week' || grain === 'month') ?? 'day'
}

/** The change of each figure, as `comparisons` of a payload. */
export function comparisonsOf(
  figures: Readonly<
    Record<string, { readonly unit: string; readonly name?: string; readonly of: (days: Days) => number | null }>
  >,
  current: Days,
  benchmark: (Days & { readonly kind: A2uiBenchmarkKind }) | null,
  currency: string | null,
) {
  if (!benchmark) return {}
  const readPeriod = (days: Days, gross: number | null, unit: string) => ({
    startDate: days.start,
    endDate: days.end,
    gross,
    currency: unit === 'money' ? currency : null,
    ...(gross === null && { unmeasuredReason: 'no_orders' }),
  })
  const pairs = Object.entries(figures).map(([id, { unit, name, of }]) => [
    id,
    {
      currentPeriod: readPeriod(current, of(current), unit),
      priorPeriod: readPeriod(benchmark, of(benchmark), unit),
      comparable: true,
      measureUnit: unit,
      measureId: id,
      ...(name && { measureName: name }),
    },
  ])
  return { comparisons: Object.fromEntries(pairs) }
}
