/*
 * Lists the figures a card over Shopify orders can show and settles which one a requested name
 * means, with revenue as the fallback. The money check builds on that choice, so an unknown name
 * counts as money too. The other functions pick a money format and word the text beside a figure.
 */
import type { Measure } from './measure'

/** The figures of "shopify.orders". They are money, but for the count of orders. */
export const SHOPIFY_ORDERS_MEASURES = [
  { id: 'revenue', label: 'Revenue' },
  { id: 'orders', label: 'Orders' },
  { id: 'average_order_value', label: 'Average order value' },
] as const satisfies readonly Measure[]

export type ShopifyOrdersMeasureId = (typeof SHOPIFY_ORDERS_MEASURES)[number]['id']

export const SHOPIFY_ORDERS_MEASURE_IDS: readonly ShopifyOrdersMeasureId[] = SHOPIFY_ORDERS_MEASURES.map(({ id }) => id)

export const SHOPIFY_ORDERS_ZERO_ORDERS_NOTE = 'No orders in this period'

export function isShopifyOrdersMeasureId(measure: unknown): measure is ShopifyOrdersMeasureId {
  return SHOPIFY_ORDERS_MEASURE_IDS.some((id) => id === measure)
}

/**
 * The match is exact: "orders" stays "orders", while null, "Orders" and "profit" all give
 * "revenue".
 */
export function resolveShopifyOrdersMeasure(measure?: string | null): ShopifyOrdersMeasureId {
  return isShopifyOrdersMeasureId(measure) ? measure : 'revenue'
}

export function shopifyOrdersMeasureIsCurrency(measure?: string | null): boolean {
  return resolveShopifyOrdersMeasure(measure) !== 'orders'
}

type MoneyFormat = { readonly format: 'currency'; readonly currency: string } | { readonly format: 'amount' }

/**
 * An empty currency counts as none, so it gives a bare amount, as "USD" does with the format
 * "number".
 */
export function shopifyOrdersMoneyFormat(currency?: string | null, format?: string | null): MoneyFormat {
  return currency && format !== 'number' ? { format: 'currency', currency } : { format: 'amount' }
}

export function shopifyOrdersNothingSold(
  totals: { readonly orderCount: number; readonly grossRevenue: number },
  dayCount: number,
): boolean {
  return totals.orderCount === 0 && totals.grossRevenue === 0 && dayCount === 0
}

/** "1 order", "12 orders". */
export function shopifyOrdersCountLabel(orderCount: number): string {
  return `${orderCount.toLocaleString('en-US')} ${orderCount === 1 ? 'order' : 'orders'}`
}

/**
 * Only a null value brings the note. A value of 0 keeps its label and count, as in "Revenue · 0
 * orders".
 */
export function shopifyOrdersMeasureSubLabel(
  reading: { readonly label: string; readonly value: number | null },
  orderCount: number,
): string {
  if (reading.value === null) return SHOPIFY_ORDERS_ZERO_ORDERS_NOTE
  return `${reading.label} · ${shopifyOrdersCountLabel(orderCount)}`
}
