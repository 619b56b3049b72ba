/*
 * Turns the untyped per-store part of a payload into typed figures, and works out rates from the
 * traffic it holds. The frame is checked first: when the window, the total or the store list has
 * the wrong form, the whole split is null. Below that frame the reading goes entry by entry, so a
 * bad store, day or optional field drops out by itself. The total and the single stores share one
 * traffic reader, and its days are what the rate function adds up.
 */
import { isRecord } from '../../contract/bound-answer'
import { A2UI_BENCHMARKS, type A2uiBenchmarkKind } from '../../contract/control-values'

/** The part of a "shopify.orders" payload that tells its figures apart by store. A bad entry costs itself alone. */
export type ShopifyOrdersStoreSplit = {
  readonly window: { readonly startDate: string; readonly endDate: string }
  /** Nothing in a shared view, which doesn't show the stores one by one. */
  readonly stores: readonly ShopifyStoreLine[] | null
  readonly total: {
    /** Those in which the stores took payments. */
    readonly currencies: readonly string[]
    readonly days: readonly { readonly date: string; readonly revenue: number | null; readonly orders: number }[]
    readonly traffic?: readonly StoreTrafficDay[]
    /** The traffic is that of some stores only. */
    readonly trafficPartial?: true
  }
}

export type ShopifyStoreLine = {
  readonly id: string
  readonly label: string
  readonly days: readonly { readonly date: string; readonly revenue: number; readonly orders: number }[]
  readonly totals: { readonly revenue: number; readonly orders: number }
  readonly address: string | null
  readonly clientId?: string
  readonly shopName?: string
  /** Nothing for a store that sold in several, and for one that sold nothing. */
  readonly currency: string | null
  readonly lastCurrency?: string | null
  readonly workspaceCurrency?: string | null
  readonly priorRevenue?: { readonly value: number; readonly currency: string }
  readonly priorBenchmark?: A2uiBenchmarkKind
  readonly benchmarkNoData?: A2uiBenchmarkKind
  readonly traffic?: readonly StoreTrafficDay[]
  readonly trafficState?: StoreTrafficState
}

export type StoreTrafficDay = {
  readonly date: string
  readonly sessions: number
  /** Nothing when the source sent no figure for the day. */
  readonly bouncedSessions: number | null
  readonly completedCheckouts: number
  /** Of how many sessions the bounced ones are, where that isn't all. */
  readonly bounceSessions?: number
}

export const SHOPIFY_ORDERS_BY_STORE_KEY = 'byStore'
export const SHOPIFY_ORDERS_STORE_RATE_DECIMALS = 1
/**
 * One list serves both the type and the check in `readStore`, so a state added here is accepted
 * there at once.
 */
export const SHOPIFY_ORDERS_STORE_TRAFFIC_STATES = ['reports_permission_needed', 'unavailable'] as const
export type StoreTrafficState = (typeof SHOPIFY_ORDERS_STORE_TRAFFIC_STATES)[number]
export const SHOPIFY_ORDERS_STORE_RATE_MEASURES = ['bounce_rate', 'conversion_rate'] as const
export type ShopifyOrdersStoreRate = (typeof SHOPIFY_ORDERS_STORE_RATE_MEASURES)[number]

type PayloadRecord = Readonly<Record<string, unknown>>

/**
 * Tests the form only, not whether the calendar has such a day.
 */
const DAY = /^\d{4}-\d\d-\d\d$/

export function readShopifyOrdersByStore(data: unknown): ShopifyOrdersStoreSplit | null {
  const split = isRecord(data) ? data[SHOPIFY_ORDERS_BY_STORE_KEY] : null
  if (!isRecord(split) || !isRecord(split.window) || !isRecord(split.total)) return null
  const { startDate, endDate } = split.window
  const { currencies, days, traffic, trafficPartial } = split.total
  // Days written year first sort as text in the order of time, so a plain comparison finds a
  // window that ends before it starts. A window of a single day passes.
  if (!isDay(startDate) || !isDay(endDate) || startDate > endDate) return null
  if (!Array.isArray(currencies) || !Array.isArray(days)) return null
  // Null and an empty list stay distinct in the result. A missing `stores` is neither null nor a
  // list, so it costs the whole split.
  if (split.stores !== null && !Array.isArray(split.stores)) return null
  // A refused entry becomes an empty list, which `flatMap` removes. A day of the total whose
  // revenue can't be read stays, with null for revenue, as long as its date and orders are good.
  return {
    window: { startDate, endDate },
    stores: split.stores && recordsIn(split.stores).flatMap((entry) => readStore(entry) ?? []),
    total: {
      currencies: currencies.filter((code) => typeof code === 'string'),
      days: recordsIn(days).flatMap(({ date, revenue, orders }) =>
        isDay(date) && isNumber(orders) ? [{ date, revenue: isNumber(revenue) ? revenue : null, orders }] : [],
      ),
      ...(Array.isArray(traffic) && { traffic: readTraffic(traffic) }),
      ...(trafficPartial === true && { trafficPartial }),
    },
  }
}

/** In percent, over all days together. Nothing without sessions. */
export function combinedStoreRate(measure: ShopifyOrdersStoreRate, days: readonly StoreTrafficDay[]): number | null {
  // Adds up first and divides once, so that a day weighs by its sessions: 1 bounce of 2 sessions
  // and 10 of 98 make 11 of 100, which is 11, not the mean of the two daily rates.
  let part = 0
  let base = 0
  for (const day of days) {
    if (measure === 'conversion_rate') {
      part += day.completedCheckouts
      base += day.sessions
    } else if (day.bouncedSessions !== null) {
      // A day without a bounce figure adds to neither side. Its sessions alone would pull the rate
      // down.
      part += day.bouncedSessions
      base += day.bounceSessions ?? day.sessions
    }
  }
  // The base is 0 for an empty list, for days without sessions, and for a bounce rate when no day
  // has a bounce figure.
  return base > 0 ? (part / base) * 100 : null
}

/**
 * Needs an id, a label, a list of days and finite totals; otherwise the store is null and the
 * caller drops it. The totals are taken as sent, not added up from the days that were kept.
 */
function readStore(entry: PayloadRecord): ShopifyStoreLine | null {
  const { id, label, days, totals, address, clientId, shopName, currency, priorRevenue, traffic } = entry
  if (typeof id !== 'string' || typeof label !== 'string' || !Array.isArray(days) || !isRecord(totals)) return null
  const { revenue, orders } = totals
  if (!isNumber(revenue) || !isNumber(orders)) return null
  // A name of nothing but spaces becomes empty, and the spread below then adds no `shopName` at
  // all.
  const name = typeof shopName === 'string' ? shopName.trim() : ''
  const trafficState = SHOPIFY_ORDERS_STORE_TRAFFIC_STATES.find((state) => state === entry.trafficState)
  return {
    id,
    label,
    days: recordsIn(days).flatMap((day) =>
      isDay(day.date) && isNumber(day.revenue) && isNumber(day.orders)
        ? [{ date: day.date, revenue: day.revenue, orders: day.orders }]
        : [],
    ),
    totals: { revenue, orders },
    address: typeof address === 'string' ? address : null,
    ...(typeof clientId === 'string' && clientId && { clientId }),
    ...(name && { shopName: name }),
    currency: typeof currency === 'string' ? currency : null,
    ...textOrNull(entry, 'lastCurrency'),
    ...textOrNull(entry, 'workspaceCurrency'),
    ...(isRecord(priorRevenue) &&
      isNumber(priorRevenue.value) &&
      typeof priorRevenue.currency === 'string' && {
        priorRevenue: { value: priorRevenue.value, currency: priorRevenue.currency },
      }),
    ...benchmarkIn(entry, 'priorBenchmark'),
    ...benchmarkIn(entry, 'benchmarkNoData'),
    ...(Array.isArray(traffic) && { traffic: readTraffic(traffic) }),
    ...(trafficState && { trafficState }),
  }
}

/**
 * `bouncedSessions` has to be null or a count. Null keeps the day, but a missing figure is
 * undefined and drops it.
 */
function readTraffic(days: readonly unknown[]): StoreTrafficDay[] {
  return recordsIn(days).flatMap(({ date, sessions, bouncedSessions, completedCheckouts, bounceSessions }) => {
    const isRead = isDay(date) && isCount(sessions) && isCount(completedCheckouts)
    if (!isRead || !(bouncedSessions === null || isCount(bouncedSessions))) return []
    const day = { date, sessions, bouncedSessions, completedCheckouts }
    // A bad `bounceSessions` doesn't cost the day: the field is left out, and the bounce rate then
    // falls back on `sessions`.
    return [isCount(bounceSessions) ? { ...day, bounceSessions } : day]
  })
}

/**
 * Keeps three cases apart for the spread in `readStore`: text stays text, null stays null, and a
 * missing or other value gives no key.
 */
function textOrNull<Key extends 'lastCurrency' | 'workspaceCurrency'>(entry: PayloadRecord, key: Key) {
  const value = entry[key]
  return value === null || typeof value === 'string' ? ({ [key]: value } as Record<Key, string | null>) : {}
}

function benchmarkIn<Key extends 'priorBenchmark' | 'benchmarkNoData'>(entry: PayloadRecord, key: Key) {
  const benchmark = A2UI_BENCHMARKS.find((kind) => kind === entry[key])
  return benchmark ? ({ [key]: benchmark } as Record<Key, A2uiBenchmarkKind>) : {}
}

function recordsIn(list: readonly unknown[]): PayloadRecord[] {
  return list.filter(isRecord)
}

function isDay(value: unknown): value is string {
  return typeof value === 'string' && DAY.test(value)
}

function isNumber(value: unknown): value is number {
  return typeof value === 'number' && Number.isFinite(value)
}

/**
 * Refuses negative figures, which would distort the sums of a rate. Fractions pass.
 */
function isCount(value: unknown): value is number {
  return isNumber(value) && value >= 0
}
