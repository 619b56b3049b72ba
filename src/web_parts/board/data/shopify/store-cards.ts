/*
 * Turns a Shopify orders payload into one card per store, with texts ready to show. The payload is
 * split by store, the stores are ranked, and each one is worked out against values shared by the
 * whole set: the window's days and a currency to borrow. One check settles whether a store mixed
 * its currencies, and the ranking, the sales figure, the change and the notes rely on it.
 */
import { CHANGE_ARROW } from '../../contract/change-words'
import { formatFigure, formatMetricValue, formatMoneyMetric, moneyFigure } from '../../contract/figure-format'
import { COMPARISON_COPY } from '../../series/comparison/comparison-copy'
import { a2uiChangePercentText } from '../../series/comparison/movement'
import {
  combinedStoreRate,
  readShopifyOrdersByStore,
  SHOPIFY_ORDERS_STORE_RATE_DECIMALS,
  type ShopifyStoreLine,
} from '../../series/stores/store-split'
import type { TrendSeries } from '../../series/trends/trend-series'
import { calendarDays } from '../../series/weeks/calendar-days'
import { SHOPIFY_ORDERS_ZERO_ORDERS_NOTE, shopifyOrdersCountLabel } from '../measures/shopify-orders-measures'

/**
 * `none` covers another source as well as data that can't be split by store.
 */
export type ShopifyStoreCards =
  | { readonly kind: 'none' }
  /** A shared view doesn't show the stores one by one. */
  | { readonly kind: 'withheld' }
  | { readonly kind: 'cards'; readonly cards: readonly ShopifyStoreCard[]; readonly notes: readonly string[] }

export type ShopifyStoreCard = {
  readonly id: string
  readonly label: string
  readonly address: string | null
  readonly addressLine: string | null
  readonly clientId: string | null
  /**
   * Null whenever `salesMissing` is set, as are `compactSales` and `trend`.
   */
  readonly sales: string | null
  /** Without cents. */
  readonly compactSales: string | null
  /** The store's place before sorting, which keeps its colour. */
  readonly seriesIndex: number
  readonly orders: string
  readonly change: string
  readonly conversion: string
  readonly emptyCaption: string | null
  readonly trend: TrendSeries | null
  readonly salesMissing: 'mixed_currency' | 'not_synced' | null
}

const NOTHING = '—'

export function shopifyStoreCards(source: string, data: unknown): ShopifyStoreCards {
  const split = source === 'shopify.orders' ? readShopifyOrdersByStore(data) : null
  if (!split) return { kind: 'none' }
  const { stores, total, window } = split
  if (!stores) return { kind: 'withheld' }
  // Past currencies count too. With EUR alone, a store without a currency can show its 0 in EUR;
  // with EUR and GBP there is no telling which, so nothing is borrowed.
  const known = new Set([...total.currencies, ...stores.flatMap((store) => store.lastCurrency || [])])
  const fallbackCurrency = known.size === 1 ? ([...known][0] ?? null) : null
  const days = calendarDays(window.startDate, window.endDate)
  // A sorted copy of the same objects, so `indexOf` on `stores` still finds a store's first place.
  const sorted = sortStores(stores)
  return {
    kind: 'cards',
    cards: sorted.map((store) => storeCard(store, stores.indexOf(store), days, fallbackCurrency)),
    notes: sorted.filter(hasMixedCurrency).map((store) => shopifyStoreCardMixedCurrencyNote(store.label)),
  }
}

function storeCard(
  store: ShopifyStoreLine,
  seriesIndex: number,
  days: readonly string[] | null,
  fallbackCurrency: string | null,
): ShopifyStoreCard {
  const { totals, traffic = [], trafficState } = store
  const isMixed = hasMixedCurrency(store)
  const ownCurrency = store.currency || store.lastCurrency
  // Own currency first, then the workspace's. The shared fallback applies just where the store has
  // no `workspaceCurrency` key; a key with no value gives null.
  const currency = ownCurrency || ('workspaceCurrency' in store ? (store.workspaceCurrency ?? null) : fallbackCurrency)
  // No orders and no currency from anywhere: a 0 couldn't be given a currency, so the card reports
  // the store as not synced.
  const isUnsynced = !isMixed && totals.orders === 0 && !currency
  const showsSales = !isMixed && !isUnsynced
  // Without orders, or with `trafficState` set, the rate is left out rather than shown as 0%.
  const rate = trafficState || totals.orders === 0 ? null : combinedStoreRate('conversion_rate', traffic)
  const wholeUnits = { ...moneyFigure(totals.revenue, currency), fractionDigits: 0 }
  return {
    id: store.id,
    label: store.label,
    address: store.address,
    addressLine: storeCardAddressLine(store),
    clientId: store.clientId ?? null,
    sales: showsSales ? formatMoneyMetric(totals.revenue, currency) : null,
    compactSales: showsSales ? formatFigure(wholeUnits) : null,
    seriesIndex,
    orders: shopifyStoreCardOrdersText(totals.orders),
    change: storeChange(store),
    conversion:
      rate === null ? NOTHING : formatMetricValue(rate, 'percent', undefined, SHOPIFY_ORDERS_STORE_RATE_DECIMALS),
    emptyCaption: showsSales && totals.orders === 0 && 'lastCurrency' in store ? SHOPIFY_ORDERS_ZERO_ORDERS_NOTE : null,
    trend: showsSales ? salesTrend(store, days, currency) : null,
    salesMissing: isMixed ? 'mixed_currency' : isUnsynced ? 'not_synced' : null,
  }
}

/** The store took orders, and not in one currency: their sum means nothing. */
function hasMixedCurrency({ currency, totals }: ShopifyStoreLine): boolean {
  return !currency && totals.orders > 0
}

/** By revenue, where that can be compared. Otherwise by orders. */
function sortStores(stores: readonly ShopifyStoreLine[]): ShopifyStoreLine[] {
  const currencies = new Set(stores.flatMap((store) => store.currency || []))
  // Amounts in EUR and GBP can't be ranked against each other, and a mixed store's revenue is no
  // real sum, so either one switches the whole list to order counts.
  const byRevenue = currencies.size <= 1 && !stores.some(hasMixedCurrency)
  const rank = ({ totals }: ShopifyStoreLine) => (byRevenue ? totals.revenue : totals.orders)
  return stores.toSorted((a, b) => rank(b) - rank(a))
}

/** "▲ 12.5% vs last year". */
function storeChange(store: ShopifyStoreLine): string {
  const { benchmarkNoData, priorRevenue, priorBenchmark, totals } = store
  if (benchmarkNoData) return COMPARISON_COPY.benchmarkNoData(benchmarkNoData)
  // The store's own currency, without the card's fallback: the earlier amount has to match it to
  // be compared.
  const currency = store.currency || store.lastCurrency
  const isComparable = priorRevenue && priorRevenue.value > 0 && priorRevenue.currency === currency
  if (!isComparable || hasMixedCurrency(store)) return NOTHING
  const change = totals.revenue - priorRevenue.value
  const percent = a2uiChangePercentText(change, priorRevenue.value)
  // Taken from the rounded text, so that the arrow agrees with it: 200.04 against 200 is up by
  // 0.02%, reads 0.0% and counts as flat.
  const direction = percent === '0.0%' ? 'flat' : change > 0 ? 'up' : 'down'
  const benchmark = priorBenchmark ? COMPARISON_COPY.vsBenchmark(priorBenchmark) : 'vs benchmark'
  return `${CHANGE_ARROW[direction]} ${percent} ${benchmark}`
}

/** The store's sales by day. A day without an order is 0. */
function salesTrend(
  store: Pick<ShopifyStoreLine, 'days'>,
  days: readonly string[] | null,
  currency: string | null,
): TrendSeries | null {
  if (!days || days.length < 2) return null
  const revenue = new Map(store.days.map((day) => [day.date, day.revenue]))
  // The window's days set the points, so a sale dated outside the window is dropped.
  const points = days.map((day) => ({ label: day, value: revenue.get(day) ?? 0 }))
  return { points, isMoney: true, currency, unit: null, grain: 'day' }
}

/** The shop's own name and its address, where they say more than the label. */
function storeCardAddressLine({ label, shopName, address }: ShopifyStoreLine): string | null {
  // Compared without case or outer spaces: for the label "Steady", a shop name of " steady " is
  // left out.
  const isNews = (text: string | null | undefined) =>
    text?.trim() && text.trim().toLowerCase() !== label.trim().toLowerCase()
  return [shopName, address].filter(isNews).join(' · ') || null
}

export function shopifyStoreCardOrdersText(orders: number): string {
  return shopifyOrdersCountLabel(orders)
}

function shopifyStoreCardMixedCurrencyNote(label: string): string {
  return `${label} took payments in more than one currency, so no sales figure is shown for it.`
}
