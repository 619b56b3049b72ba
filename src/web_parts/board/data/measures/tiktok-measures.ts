/*
 * Lists the figures of two TikTok sources and tells whether an unknown value is one of their ids.
 * Each id type is drawn from its list, so a new entry widens both the type and its guard.
 */
import type { Measure } from './measure'

export const TIKTOK_ADS_GMV_MAX_MEASURES = [
  { id: 'cost', label: 'GMV Max cost' },
  { id: 'sales', label: 'GMV Max sales' },
  { id: 'orders', label: 'Orders' },
  { id: 'roi', label: 'ROI' },
] as const satisfies readonly Measure[]

export type TikTokAdsGmvMaxMeasureId = (typeof TIKTOK_ADS_GMV_MAX_MEASURES)[number]['id']

export function isTikTokAdsGmvMaxMeasureId(value: unknown): value is TikTokAdsGmvMaxMeasureId {
  return TIKTOK_ADS_GMV_MAX_MEASURES.some(({ id }) => id === value)
}

export const TIKTOK_SHOP_PERFORMANCE_MEASURES = [
  { id: 'gmv', label: 'GMV' },
  { id: 'orders', label: 'Orders' },
  { id: 'items_sold', label: 'Items sold' },
  { id: 'customers', label: 'Customers' },
] as const satisfies readonly Measure[]

export type TikTokShopPerformanceMeasureId = (typeof TIKTOK_SHOP_PERFORMANCE_MEASURES)[number]['id']

/**
 * "orders" passes this guard and the one for GMV Max, so an id alone doesn't tell the source.
 */
export function isTikTokShopPerformanceMeasureId(value: unknown): value is TikTokShopPerformanceMeasureId {
  return TIKTOK_SHOP_PERFORMANCE_MEASURES.some(({ id }) => id === value)
}
