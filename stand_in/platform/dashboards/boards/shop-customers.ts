/*
 * Defines a board with one page of figures about a web shop, its customers and its emails. The
 * cards come first, each with a title, the key of a source and sometimes more options, and the
 * record after them says which source a key stands for. Several cards share a key: 'orders' feeds
 * both the sales figure and the table by day, so a change to that entry reaches both. The surface
 * is built once, when the module loads, and a read hands it to drawPage with the state and the
 * caller.
 */
import { PEOPLE } from '../../company/people'
import type { Board } from '../board'
import { cardOf, surfaceOf } from '../card-nodes'
import { drawPage } from '../draw-page'

/**
 * cardOf takes a kind of card and gives back a function that makes cards of that kind. Kinds used
 * only once below are called in place instead.
 */
const metric = cardOf('MetricCard')
const table = cardOf('DataTable')

/** What the web shop sold, and to whom. */
const CUSTOMERS = surfaceOf(
  [
    metric('Sales', 'orders'),
    metric('New customers', 'newcomers'),
    metric('Sales to new customers', 'breakdown'),
    metric('Best product', 'products'),
    metric('Visits', 'visits', { measure: 'sessions' }),
    metric('Sales by email', 'email'),
    cardOf('FunnelChart')('From visit to order', 'visits', { width: 'half' }),
    table('Sales by category', 'breakdown', { colorScale: ['Revenue'], width: 'half' }),
    table('Sales by day', 'orders', {
      ...{ totals: ['grossRevenue', 'orderCount'], sortBy: 'date', limit: 14, colorScale: ['Revenue'] },
      rates: [{ label: 'Average order', numerator: 'Revenue', denominator: 'Orders', digits: 2 }],
    }),
    table('Products', 'products', { width: 'half' }),
    table('Best customers', 'spend', { width: 'half' }),
    table('Email by client', 'email'),
    table('Campaigns', 'campaigns', { totals: ['conversion_value', 'recipients'] }),
    table('Visits and checkouts', 'visits'),
    table('All customers', 'customers', { width: 'half' }),
    table('Newsletter readers', 'profiles', { width: 'half' }),
    cardOf('TrendChart')('Spend over time', 'spend', { metric: 'spend', groupBy: 'day' }),
  ],
  {
    orders: 'shopify.orders',
    newcomers: 'shopify.customers',
    customers: 'shopify.customers',
    breakdown: 'shopify.revenue_breakdown',
    products: 'shopify.product_sales',
    spend: 'shopify.customer_spend',
    visits: [
      'shopify.analytics',
      {
        measures: ['sessions', 'added_to_cart', 'reached_checkout', 'completed_checkout', 'conversion_rate'],
        grain: 'week',
      },
    ],
    email: 'klaviyo.revenue',
    campaigns: 'klaviyo.performance',
    profiles: 'klaviyo.marketing',
  },
)

/**
 * The page closes over the finished surface, so two reads differ only in their state and caller.
 */
export const BOARD: Board = {
  name: 'Shop and customers',
  owner: PEOPLE.maren,
  sharedWith: 'everybody',
  pages: [{ name: 'Shop', read: (state, caller) => drawPage(state, caller, CUSTOMERS) }],
}
