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
  'shopify.orders': connectorSource('shopify', 'rows'),
  'shopify.analytics': connectorSource('shopify', 'rows'),
  'shopify.customers': connectorSource('shopify', 'rows'),
  'shopify.customer_spend': connectorSource('shopify', 'rows', ranked),
  'shopify.products': connectorSource('shopify', 'rows'),
  'shopify.product_sales': connectorSource('shopify', 'rows', ranked),
  'shopify.revenue_breakdown': connectorSource('shopify', 'rows'),
  'ga4.report': connectorSource('google_analytics', 'rows'),
  'klaviyo.revenue': connectorSource('klaviyo', 'rows'),
  'klaviyo.performance': connectorSource('klaviyo', 'rows', ranked),
  'klaviyo.marketing': connectorSource('klaviyo', 'rows'),
  'triple_whale.summary': connectorSource('triple_whale', 'rows'),
  'triple_whale.attribution': connectorSource('triple_whale', 'rows'),
  'tiktok_ads.gmv_max': connectorSource('tiktok_ads', 'figure'),
  'tiktok_shop.performance': connectorSource('tiktok_shop', 'figure', {
    description: `${TIKTOK_SHOP_PERFORMANCE_BOARD_GUIDANCE} ${TIKTOK_SHOP_PERFORMANCE_PROMPT_GUARD}`,
  }),
  'meta.ads_insights': connectorSource('meta_ads', 'rows'),
  'google.ads': connectorSource('google_ads', 'rows'),
  'stripe.subscriptions': connectorSource('stripe', 'rows', { paramsSchema: stripeSubscriptionsParamsSchema }),
  'stripe.charges': connectorSource('stripe', 'rows', { paramsSchema: stripeChargesParamsSchema }),
  'stripe.balance': connectorSource('stripe', 'figure'),
  'stripe.payouts': connectorSource('stripe', 'rows', { paramsSchema: stripePayoutsParamsSchema }),
  'stripe.invoices': connectorSource('stripe', 'rows', { paramsSchema: stripeInvoicesParamsSchema }),
  'stripe.pacing': connectorSource('stripe', 'figure', { paramsSchema: stripePacingParamsSchema }),
  'stripe.daily_revenue_board': connectorSource('stripe', 'figure', { payloadIgnoresBlockShape: true }),
  'quickbooks.report': connectorSource('quickbooks', 'figure'),
  'sheets.range': connectorSource('google_sheets', 'figure', {
    workspaceBoundParams: [{ param: 'spreadsheet_id', kind: 'connector_account', connectorType: 'google_sheets' }],
  }),
  'hubspot.crm': connectorSource('hubspot', 'rows'),
  'hubspot.pipeline': connectorSource('hubspot', 'rows'),
  'hubspot.sales_forecast': connectorSource('hubspot', 'rows'),
  'hubspot.sales_kpis': connectorSource('hubspot', 'figure'),
  'harvest.capacity': connectorSource('harvest', 'rows'),
  'asana.workload': connectorSource('asana', 'rows'),
  'linear.issues': connectorSource('linear', 'rows'),
  'jira.issues': connectorSource('jira', 'rows'),
}
