/*
 * Defines a board of two pages: sales as several tools report them, and money with advertising.
 * Each page is a constant surface in which a root Column lists the ids of the cards, a card points
 * by path at an entry of the sources, and a source names the controls it depends on. These links
 * are plain strings, so an id has to match between card and root, a key between path and source,
 * and a control name between source and controls. Reading a page gives its surface to drawPage.
 */
import { TIKTOK_SHOP_RANGE_TIMEZONE } from '../../../../src/web_parts/board/data/tiktok/tiktok-shop-copy'
import type { A2uiSurface } from '../../../../src/web_parts/board/spec/catalogue/component-schema'
import { PEOPLE } from '../../company/people'
import type { Board } from '../board'
import { drawPage } from '../draw-page'

/**
 * path('orders') gives { path: '/sources/orders' }, the entry of that name in the same surface.
 * The key is an ordinary string, so the compiler doesn't notice one that the surface lacks. Two
 * keys may lead to one source with different params: charges and status both read stripe.charges,
 * grouped by day and by status.
 */
const path = (key: string) => ({ path: `/sources/${key}` })
/**
 * Spreading a missing measure adds nothing, so the card for the open invoices has no measure key
 * at all, while the one for payments gets measure: 'amount'. The const assertion keeps
 * 'MetricCard' a literal type, by which the union of components tells its kinds apart.
 */
const card = (id: string, title: string, source: string, measure?: string) =>
  ({ id, component: 'MetricCard', title, data: path(source), ...(measure && { measure }) }) as const

/**
 * For sources that depend on both the date range and the comparison. The names have to be keys of
 * the controls below. Sources that list ['dates'] themselves leave the comparison out.
 */
const follows = ['dates', 'compare']
const dates: A2uiSurface['controls'] = { dates: { kind: 'dateRange' }, compare: { kind: 'compare' } }

/** The same sales, as each connected tool reports them. */
const SALES: A2uiSurface = {
  surfaceId: 'shop-sales',
  components: [
    {
      ...{ id: 'root', component: 'Column' },
      children: ['sales', 'paid', 'analytics', 'conversion', 'email', 'owned', 'by-day', 'payments', 'campaigns'],
    },
    { ...card('sales', 'Sales', 'orders', 'revenue'), sparkline: true, comparison: 'period-over-period' },
    card('paid', 'Payments', 'charges', 'amount'),
    { ...card('analytics', 'Visits', 'analytics', 'sessions'), sparkline: true },
    card('conversion', 'Conversion', 'analytics', 'conversion_rate'),
    { ...card('email', 'Sales by email', 'klaviyo'), comparison: 'period-over-period' },
    card('owned', 'Share of email', 'klaviyo', 'owned_pct'),
    {
      ...{ id: 'by-day', component: 'AreaChart', title: 'Sales by day', data: path('orders') },
      ...{ metric: 'revenue', groupBy: 'day' },
    },
    {
      ...{ id: 'payments', component: 'BarChart', title: 'Payments by status', data: path('status') },
      ...{ metric: 'amount', groupBy: 'status' },
    },
    {
      id: 'campaigns',
      component: 'DataTable',
      title: 'Campaigns',
      data: path('campaigns'),
      totals: ['conversion_value'],
    },
  ],
  dataModel: {
    sources: {
      orders: { source: 'shopify.orders', dependsOnControls: follows },
      analytics: { source: 'shopify.analytics', dependsOnControls: follows },
      klaviyo: { source: 'klaviyo.revenue', dependsOnControls: follows },
      campaigns: { source: 'klaviyo.performance', dependsOnControls: ['dates'] },
      charges: { source: 'stripe.charges', params: { group_by: 'day' }, dependsOnControls: ['dates'] },
      status: { source: 'stripe.charges', params: { group_by: 'status' }, dependsOnControls: ['dates'] },
    },
  },
  controls: dates,
}

/**
 * This page has two date ranges. The meta and tiktok sources depend on dates, and shop depends on
 * shopDates, which carries a time zone of its own. The other six sources name no control, so
 * neither range is declared to affect them.
 */
const MONEY: A2uiSurface = {
  surfaceId: 'shop-money',
  components: [
    {
      ...{ id: 'root', component: 'Column' },
      children: ['balance', 'payout', 'pace', 'invoices', 'plans', 'spend', 'tiktok', 'shop', 'channels'],
    },
    card('balance', 'Balance', 'balance'),
    card('payout', 'Next payout', 'payouts'),
    card('pace', 'This month', 'pacing', 'ahead_of_pace'),
    card('invoices', 'Open invoices', 'invoices'),
    card('plans', 'Calibration plans', 'plans', 'subscriptions'),
    {
      ...{ id: 'spend', component: 'TrendChart', title: 'Advertising by day', data: path('meta') },
      ...{ metric: 'spend', groupBy: 'day' },
    },
    card('tiktok', 'TikTok Ads', 'tiktok', 'roi'),
    { id: 'shop', component: 'DataTable', title: 'TikTok Shop', data: path('shop') },
    { id: 'channels', component: 'DataTable', title: 'Sales by channel', data: path('channels') },
  ],
  dataModel: {
    sources: {
      balance: { source: 'stripe.balance' },
      payouts: { source: 'stripe.payouts' },
      pacing: { source: 'stripe.pacing' },
      invoices: { source: 'stripe.invoices', params: { status: 'open' } },
      plans: { source: 'stripe.subscriptions' },
      meta: { source: 'meta.ads_insights', dependsOnControls: ['dates'] },
      tiktok: { source: 'tiktok_ads.gmv_max', dependsOnControls: ['dates'] },
      shop: { source: 'tiktok_shop.performance', dependsOnControls: ['shopDates'] },
      channels: { source: 'triple_whale.attribution' },
    },
  },
  controls: { dates: { kind: 'dateRange' }, shopDates: { kind: 'dateRange', timeZone: TIKTOK_SHOP_RANGE_TIMEZONE } },
}

/**
 * Each page passes its own constant, so the controls of one surface aren't part of the other.
 */
export const BOARD: Board = {
  name: 'Shop figures',
  owner: PEOPLE.maren,
  sharedWith: 'everybody',
  pages: [
    { name: 'Sales', read: (state, caller) => drawPage(state, caller, SALES) },
    { name: 'Money and adverts', read: (state, caller) => drawPage(state, caller, MONEY) },
  ],
}
