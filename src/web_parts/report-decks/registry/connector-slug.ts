/** Where a metric comes from. `board/charts/presentation.ts` has their names and icons. */
export type ConnectorSlug =
  'shopify' | 'shopify_analytics' | 'ga4' | 'klaviyo' | 'gsc' | 'quickbooks' | 'subscription' | 'sms'

/** Shopify's own reports, beside the orders that "shopify" stands for. */
export const SHOPIFY_ANALYTICS_SOURCE = 'shopify_analytics'
export const SUBSCRIPTION_SOURCE_SLUG = 'subscription'
