import type { ShopifyOrdersMeasureId } from '../../data/measures/shopify-orders-measures'
import { SHOPIFY_ORDERS_STORE_RATE_MEASURES, type ShopifyOrdersStoreRate } from './store-split'

/** What a chart with a line for each store can draw: the measures of "shopify.orders", and two rates of its visits. */

export const SHOPIFY_ORDERS_SOURCE_ID = 'shopify.orders'
/** What such a chart names as its axis, though a long time is drawn in weeks or months. */
export const SHOPIFY_ORDERS_STORE_AXIS = 'day'
export const SHOPIFY_ORDERS_STORE_LINES_MAX = 12

type StoreSwitchTab = {
  readonly measure: ShopifyOrdersMeasureId | ShopifyOrdersStoreRate
  readonly label: string
  readonly title: string
}

/** The tabs over a chart of stores. It opens on the first. */
export const SHOPIFY_ORDERS_STORE_SWITCH: readonly [StoreSwitchTab, ...StoreSwitchTab[]] = [
  { measure: 'revenue', label: 'Revenue', title: 'Revenue by store' },
  { measure: 'average_order_value', label: 'AOV', title: 'AOV by store' },
  { measure: 'bounce_rate', label: 'Bounce', title: 'Bounce rate by store' },
  { measure: 'conversion_rate', label: 'Conversion', title: 'Conversion rate by store' },
]

export function isShopifyOrdersStoreRateMeasure(measure: string): measure is ShopifyOrdersStoreRate {
  return SHOPIFY_ORDERS_STORE_RATE_MEASURES.some((rate) => rate === measure)
}

export function rateWords(measure: ShopifyOrdersStoreRate): string {
  return measure === 'bounce_rate' ? 'bounce rate' : 'conversion rate'
}
