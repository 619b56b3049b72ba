import {
  type ShopifyOrdersMeasureId,
  shopifyOrdersMeasureIsCurrency,
} from '../../data/measures/shopify-orders-measures'
import { SHOPIFY_ORDERS_STORE_LINES_MAX } from './store-measures'
import type { ShopifyOrdersStoreSplit, ShopifyStoreLine } from './store-split'

/** Which stores get a line, whether a total does, and why others don't. */
export type StorePlan = {
  /** In the order of the payload. */
  readonly drawn: readonly ShopifyStoreLine[]
  /** Left out of a chart of money: they were paid in several currencies. */
  readonly mixedCurrency: readonly ShopifyStoreLine[]
  /** Left out of a chart of money in several currencies: they sold nothing that would tell theirs. */
  readonly quiet: readonly ShopifyStoreLine[]
  /** How many more stores could be drawn than have room. */
  readonly omitted: number
  readonly drawsTotal: boolean
  readonly totalRefused: string | null
  readonly withheld: boolean
  /** The only currency of all stores. */
  readonly fallbackCurrency: string | null
  /** Why there is no chart at all. */
  readonly refusal: string | null
}

export function planStoreLines(split: ShopifyOrdersStoreSplit, measure: ShopifyOrdersMeasureId): StorePlan {
  const isMoney = shopifyOrdersMeasureIsCurrency(measure)
  const { currencies } = split.total
  const withheld = split.stores === null
  const stores = split.stores ?? []

  const mixedCurrency = isMoney ? stores.filter(({ currency, days }) => currency === null && days.length > 0) : []
  const hasSeveralCurrencies = isMoney && currencies.length > 1
  const quiet = hasSeveralCurrencies
    ? stores.filter(({ currency, days }) => currency === null && days.length === 0)
    : []
  const drawable = stores.filter((store) => !mixedCurrency.includes(store) && !quiet.includes(store))
  const most = new Set(drawable.toSorted(byMostOrders).slice(0, SHOPIFY_ORDERS_STORE_LINES_MAX))
  const drawn = drawable.filter((store) => most.has(store))

  const wantsTotal = withheld || stores.length > 1
  const drawsTotal = wantsTotal && !hasSeveralCurrencies
  const plan = {
    ...{ drawn, mixedCurrency, quiet, withheld, drawsTotal },
    omitted: drawable.length - drawn.length,
    totalRefused:
      wantsTotal && hasSeveralCurrencies
        ? `The stores took payments in different currencies (${currencies.join(', ')}), so there is no total line — amounts in different currencies can't be added together.`
        : null,
    fallbackCurrency: currencies.length === 1 ? (currencies[0] ?? null) : null,
  }
  return { ...plan, refusal: nothingToDraw(plan, split) ?? (isMoney ? differentScales(plan) : null) }
}

function nothingToDraw(
  { drawn, drawsTotal, withheld, mixedCurrency }: Omit<StorePlan, 'refusal'>,
  { total }: ShopifyOrdersStoreSplit,
): string | null {
  if (drawn.length > 0 || drawsTotal || !total.days.some(({ orders }) => orders > 0)) return null
  const currencies = total.currencies.join(', ')
  if (withheld) {
    return `Sales by store can't be shown in a shared view, and these stores took payments in different currencies (${currencies}), which can't be added into one line.`
  }
  const [mixed, ...others] = mixedCurrency
  if (!mixed) return null
  return others.length === 0
    ? `${mixed.label} took payments in more than one currency in this period (${currencies}), so its sales can't be drawn as one line.`
    : `Every store took payments in more than one currency in this period (${currencies}), so no store's sales can be drawn as one line.`
}

/** Two lines have a scale each. A third one has none. */
function differentScales({ drawn, drawsTotal, fallbackCurrency }: Omit<StorePlan, 'refusal'>): string | null {
  const currencies = [...new Set(drawn.flatMap(({ currency }) => currency ?? fallbackCurrency ?? []))].sort()
  if (currencies.length < 2 || drawn.length + (drawsTotal ? 1 : 0) <= 2) return null
  return `These stores took payments in different currencies (${currencies.join(', ')}), so their lines can't share one scale — the same number in two currencies would be drawn at the same height. Narrow the chart to stores that sell in one currency, or show orders instead.`
}

function byMostOrders({ totals: a }: ShopifyStoreLine, { totals: b }: ShopifyStoreLine): number {
  return b.orders - a.orders || b.revenue - a.revenue
}
