import { KLAVIYO_REVENUE_MEASURES, resolveKlaviyoRevenueMeasure } from './klaviyo-revenue-measures'
import type { Measure } from './measure'
import { resolveShopifyOrdersMeasure, SHOPIFY_ORDERS_MEASURES } from './shopify-orders-measures'
import {
  STRIPE_BALANCE_MEASURES,
  STRIPE_CHARGES_MEASURES,
  STRIPE_INVOICES_MEASURES,
  STRIPE_PACING_MEASURES,
  STRIPE_PAYOUTS_MEASURES,
  STRIPE_SUBSCRIPTIONS_MEASURES,
} from './stripe-measures'
import { TIKTOK_ADS_GMV_MAX_MEASURES, TIKTOK_SHOP_PERFORMANCE_MEASURES } from './tiktok-measures'

/**
 * The figures that a card over each source can name. A source with an empty list reports no single figure. One that is
 * missing here has a figure of its own, or takes the card's measure by itself.
 */
export const METRIC_MEASURES: Readonly<Record<string, readonly Measure[]>> = {
  'klaviyo.marketing': [],
  'klaviyo.performance': [],
  'klaviyo.revenue': KLAVIYO_REVENUE_MEASURES,
  'meta.ads_insights': [],
  'tiktok_ads.gmv_max': TIKTOK_ADS_GMV_MAX_MEASURES,
  'tiktok_shop.performance': TIKTOK_SHOP_PERFORMANCE_MEASURES,
  'google.ads': [],
  'hubspot.crm': [],
  'linear.issues': [],
  'jira.issues': [],
  'shopify.orders': SHOPIFY_ORDERS_MEASURES,
  // A ranking of customers: a count of its rows would pass for their spend.
  'shopify.customer_spend': [],
  'stripe.subscriptions': STRIPE_SUBSCRIPTIONS_MEASURES,
  'stripe.charges': STRIPE_CHARGES_MEASURES,
  'stripe.balance': STRIPE_BALANCE_MEASURES,
  'stripe.payouts': STRIPE_PAYOUTS_MEASURES,
  'stripe.invoices': STRIPE_INVOICES_MEASURES,
  'stripe.pacing': STRIPE_PACING_MEASURES,
}

/** The number of different rows of a Google Analytics report, as a measure. */
export const GA4_DISTINCT_ROWS_MEASURE = 'distinct_rows'

/** The figure whose change a card shows. One that names none shows the change of the figure that it shows. */
export function metricCardComparisonMeasure(source: string, measure?: string): string | undefined {
  if (source === 'shopify.orders') return resolveShopifyOrdersMeasure(measure)
  return source === 'klaviyo.revenue' ? resolveKlaviyoRevenueMeasure(measure) : measure
}
