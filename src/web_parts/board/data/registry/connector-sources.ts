import { z } from 'zod'
import {
  stripeChargesParamsSchema,
  stripeInvoicesParamsSchema,
  stripePacingParamsSchema,
  stripePayoutsParamsSchema,
  stripeSubscriptionsParamsSchema,
} from '../stripe/stripe-params'
import {
  TIKTOK_SHOP_PERFORMANCE_BOARD_GUIDANCE,
  TIKTOK_SHOP_PERFORMANCE_PROMPT_GUARD,
} from '../tiktok/tiktok-shop-copy'
import { connectorSource, type SourceEntries } from './source-entry'

/** They rank their rows, and read the first ones. */
const ranked = { paramsSchema: z.looseObject({ limit: z.number().optional() }) } as const

/** The sources that read a connected tool. */
export const CONNECTOR_SOURCES: SourceEntries = {
  'shopify.orders': connectorSource('shopify'),
  'shopify.analytics': connectorSource('shopify'),
  'shopify.customers': connectorSource('shopify'),
  'shopify.customer_spend': connectorSource('shopify', ranked),
  'shopify.products': connectorSource('shopify'),
  'shopify.product_sales': connectorSource('shopify', ranked),
  'shopify.revenue_breakdown': connectorSource('shopify'),
  'ga4.report': connectorSource('google_analytics'),
  'klaviyo.revenue': connectorSource('klaviyo'),
  'klaviyo.performance': connectorSource('klaviyo', ranked),
  'klaviyo.marketing': connectorSource('klaviyo'),
  'triple_whale.summary': connectorSource('triple_whale'),
  'triple_whale.attribution': connectorSource('triple_whale'),
  'tiktok_ads.gmv_max': connectorSource('tiktok_ads'),
  'tiktok_shop.performance': connectorSource('tiktok_shop', {
    description: `${TIKTOK_SHOP_PERFORMANCE_BOARD_GUIDANCE} ${TIKTOK_SHOP_PERFORMANCE_PROMPT_GUARD}`,
  }),
  'meta.ads_insights': connectorSource('meta_ads'),
  'google.ads': connectorSource('google_ads'),
  'stripe.subscriptions': connectorSource('stripe', { paramsSchema: stripeSubscriptionsParamsSchema }),
  'stripe.charges': connectorSource('stripe', { paramsSchema: stripeChargesParamsSchema }),
  'stripe.balance': connectorSource('stripe'),
  'stripe.payouts': connectorSource('stripe', { paramsSchema: stripePayoutsParamsSchema }),
  'stripe.invoices': connectorSource('stripe', { paramsSchema: stripeInvoicesParamsSchema }),
  'stripe.pacing': connectorSource('stripe', { paramsSchema: stripePacingParamsSchema }),
  'stripe.daily_revenue_board': connectorSource('stripe', { payloadIgnoresBlockShape: true }),
  'quickbooks.report': connectorSource('quickbooks'),
  'sheets.range': connectorSource('google_sheets', {
    workspaceBoundParams: [{ param: 'spreadsheet_id', kind: 'connector_account', connectorType: 'google_sheets' }],
  }),
  'hubspot.crm': connectorSource('hubspot'),
  'hubspot.pipeline': connectorSource('hubspot'),
  'hubspot.sales_forecast': connectorSource('hubspot'),
  'hubspot.sales_kpis': connectorSource('hubspot'),
  'harvest.capacity': connectorSource('harvest'),
  'asana.workload': connectorSource('asana'),
  'linear.issues': connectorSource('linear'),
  'jira.issues': connectorSource('jira'),
}
