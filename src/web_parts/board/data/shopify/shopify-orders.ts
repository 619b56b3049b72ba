/*
 * Reads an answer about Shopify orders into totals and labelled points, then picks the figure of
 * one measure or the text that stands in for it. `extractShopifyOrders` comes first and gives null
 * for an answer without usable totals or a list of points. `shopifyOrdersHeadlineFigure` asks
 * `shopifyOrdersMissingCaption` before it formats anything, so no figure is given where that
 * caption applies.
 */
import { isRecord } from '../../contract/bound-answer'
import { type Figure, NO_FIGURE } from '../../contract/figure-format'
import { payloadCurrencies } from '../measures/column-facts'
import {
  resolveShopifyOrdersMeasure,
  SHOPIFY_ORDERS_MEASURES,
  SHOPIFY_ORDERS_ZERO_ORDERS_NOTE,
  type ShopifyOrdersMeasureId,
  shopifyOrdersMeasureIsCurrency,
  shopifyOrdersMoneyFormat,
  shopifyOrdersNothingSold,
} from '../measures/shopify-orders-measures'

export type ShopifyOrdersTotals = { readonly grossRevenue: number; readonly orderCount: number }

export type ShopifyOrders = {
  readonly totals: ShopifyOrdersTotals
  readonly currency: string | null
  /** Of a store that sells in several: its money has no sum. */
  readonly currencies: readonly string[]
  /**
   * A point without a text label or with unreadable totals is left out, so there can be fewer
   * points than the answer listed.
   */
  readonly points: readonly (ShopifyOrdersTotals & { readonly label: string })[]
}

export type ShopifyOrdersReading = {
  readonly measure: ShopifyOrdersMeasureId
  readonly label: string
  /** Nothing for an average over no orders. */
  readonly value: number | null
  readonly isCurrency: boolean
}

export function readShopifyOrdersMeasure(
  measure: string | null | undefined,
  { grossRevenue, orderCount }: ShopifyOrdersTotals,
): ShopifyOrdersReading {
  const id = resolveShopifyOrdersMeasure(measure)
  const label = SHOPIFY_ORDERS_MEASURES.find((known) => known.id === id)?.label ?? id
  // All three values are worked out and one is picked by `id`, so a new measure id without a value
  // here is a type error. Revenue of 300 over 4 orders averages 75.
  const values: Readonly<Record<ShopifyOrdersMeasureId, number | null>> = {
    revenue: grossRevenue,
    orders: orderCount,
    average_order_value: orderCount > 0 ? grossRevenue / orderCount : null,
  }
  return { measure: id, label, value: values[id], isCurrency: id !== 'orders' }
}

export function extractShopifyOrders(data: unknown): ShopifyOrders | null {
  const totals = isRecord(data) ? totalsIn(data.totals) : null
  if (!isRecord(data) || !totals) return null
  const { days, series, currency } = data
  // `days` wins whenever it is a list, even an empty one, and its points are labelled by `date`.
  // Otherwise `series` is read, labelled by `period`.
  const [points, labelKey] = Array.isArray(days) ? [days, 'date'] : [series, 'period']
  if (!Array.isArray(points)) return null
  return {
    totals,
    currency: typeof currency === 'string' ? currency : null,
    currencies: payloadCurrencies(data),
    points: points.flatMap((point: unknown) => {
      const of = totalsIn(point)
      const label = isRecord(point) ? point[labelKey] : null
      // `totalsIn` returns an object of just its two numbers, so the spread can't overwrite
      // `label`.
      return of && typeof label === 'string' ? [{ label, ...of }] : []
    }),
  }
}

export function shopifyOrdersHeadlineFigure(
  orders: ShopifyOrders,
  format?: string | null,
  measure?: string | null,
): Figure {
  const { value, isCurrency } = readShopifyOrdersMeasure(measure, orders.totals)
  // A null value isn't the only case without a figure: money in several currencies has a number
  // here, but not one that means anything.
  if (value === null || shopifyOrdersMissingCaption(orders, measure)) return NO_FIGURE
  return isCurrency ? { value, ...shopifyOrdersMoneyFormat(orders.currency, format) } : { value, format: 'number' }
}

/**
 * Stands in place of a card's figure when its store has nothing to report. One that has sold before has a currency, and
 * its 0 is a figure.
 */
function shopifyOrdersEmptyCaption(
  totals: ShopifyOrdersTotals,
  pointCount: number,
  currency: string | null,
): string | null {
  return !currency && shopifyOrdersNothingSold(totals, pointCount) ? SHOPIFY_ORDERS_ZERO_ORDERS_NOTE : null
}

/** The same for one measure, whose money may be in several currencies. */
export function shopifyOrdersMissingCaption(
  { totals, points, currency, currencies }: ShopifyOrders,
  measure: string | null | undefined,
): string | null {
  const empty = shopifyOrdersEmptyCaption(totals, points.length, currency)
  // The empty store comes before the currencies. A measure that isn't money keeps its figure, as
  // orders can be counted across currencies.
  if (empty || currencies.length === 0 || !shopifyOrdersMeasureIsCurrency(measure)) return empty
  return `These orders are in different currencies (${currencies.join(', ')}), so they have no sum.`
}

function totalsIn(value: unknown): ShopifyOrdersTotals | null {
  if (!isRecord(value)) return null
  const { grossRevenue, orderCount } = value
  // `Number.isFinite` doesn't convert, so "12" as text is refused, and one unreadable number
  // discards both. The `Number` calls below change no value and only satisfy the type.
  const isRead = Number.isFinite(grossRevenue) && Number.isFinite(orderCount)
  return isRead ? { grossRevenue: Number(grossRevenue), orderCount: Number(orderCount) } : null
}
