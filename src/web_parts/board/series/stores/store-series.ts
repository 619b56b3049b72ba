import type { MeasureSlice } from '../categories/category-series'
import { readShopifyOrdersByStore } from './store-split'

/** Whether a payload has one line for each store. */
export function isShopifyOrdersStoreSplit(source: string, data: unknown): boolean {
  return source === 'shopify.orders' && readShopifyOrdersByStore(data) !== null
}

/** The orders behind a store's revenue. */
export function shopifyOrdersSliceOrders(slice: MeasureSlice | undefined): number | null {
  const orders = slice && 'orders' in slice ? slice.orders : null
  return typeof orders === 'number' && Number.isFinite(orders) ? orders : null
}

/** What the lines of the stores leave out. */
// Not built yet.
export function shopifyOrdersStoreNotes(
  _source: string,
  _data: unknown,
  _measures: readonly string[],
): readonly string[] {
  return []
}
