import { readShopifyOrdersByStore } from './store-split'

/** The name of the store at an address, in a payload that is split by store. */
export function shopifyOrdersFocusedStoreName(data: unknown, shown: string | null): string | null {
  if (shown === null) return null
  return readShopifyOrdersByStore(data)?.stores?.find(({ address }) => address === shown)?.label || null
}
