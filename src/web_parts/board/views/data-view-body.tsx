/*
 * Picks the component that draws a source's data, and loads its code on demand. A map leads from
 * source ids to lazy components, with a generic view for ids that aren't in it. Rendering and
 * preloading look in the same map, so a preloaded component is the very one that is rendered
 * later. The daily revenue board stays outside the map, and only preloading handles its id here.
 */
import type { ComponentType } from 'react'
import { type LazyComponent, lazyComponent } from '../../../renderer/shared/layout/lazy-component'
import { ChartLoading } from '../charts/card/chart-loading'
import { NON_CATEGORICAL_SOURCES } from '../data/sources/non-categorical-sources'
import type { SourceViewProps } from './source-view-props'

type SourceView = LazyComponent<SourceViewProps>

/**
 * Each import sits inside a function, so its module is requested when the loader is called and not
 * when this module loads.
 */
const generic = source(async () => (await import('./rows/generic-data-view')).GenericDataView)
/**
 * One component serves several ids in the map. Sharing the constant, rather than calling `source`
 * for each id, lets `preloadSourceViews` see them as one.
 */
const stripe = source(async () => (await import('./money/stripe-view')).StripeSource)
const ledger = source(async () => (await import('./work/agent-ledger-view')).AgentLedgerSource)

/** What shows each source as a figure, as a table, and in place of a chart. Any other source shows its rows. */
const SOURCE_VIEWS: ReadonlyMap<string, SourceView> = new Map([
  ['ga4.report', source(async () => (await import('./rows/report-views')).Ga4ReportSource)],
  ['shopify.products', source(async () => (await import('./rows/products-view')).ProductsSource)],
  ['shopify.orders', source(async () => (await import('./shopify/orders-views')).ShopifyOrdersSource)],
  ['shopify.analytics', source(async () => (await import('./shopify/analytics-views')).ShopifyAnalyticsSource)],
  ['shopify.customers', source(async () => (await import('./shopify/customers-views')).ShopifyCustomersSource)],
  [
    'shopify.customer_spend',
    source(async () => (await import('./shopify/customer-spend-view')).ShopifyCustomerSpendSource),
  ],
  [
    'shopify.product_sales',
    source(async () => (await import('./shopify/product-sales-views')).ShopifyProductSalesSource),
  ],
  [
    'shopify.revenue_breakdown',
    source(async () => (await import('./shopify/revenue-breakdown-views')).RevenueBreakdownSource),
  ],
  ['klaviyo.revenue', source(async () => (await import('./klaviyo/revenue-views')).KlaviyoRevenueSource)],
  ['klaviyo.performance', source(async () => (await import('./klaviyo/performance-view')).KlaviyoPerformanceSource)],
  ['klaviyo.marketing', source(async () => (await import('./klaviyo/profiles-view')).KlaviyoProfilesSource)],
  ['tiktok_ads.gmv_max', source(async () => (await import('./tiktok/ads-gmv-max-view')).TikTokAdsSource)],
  ['tiktok_shop.performance', source(async () => (await import('./tiktok/shop-performance-view')).TikTokShopSource)],
  ['stripe.subscriptions', stripe],
  ['stripe.charges', stripe],
  ['stripe.balance', stripe],
  ['stripe.payouts', stripe],
  ['stripe.invoices', stripe],
  ['stripe.pacing', stripe],
  ['quickbooks.report', source(async () => (await import('./money/quickbooks-views')).QuickbooksSource)],
  ['sheets.range', source(async () => (await import('./money/sheets-view')).SheetsSource)],
  ['financial.intelligence', source(async () => (await import('./money/financial-figure-view')).FinancialFigureSource)],
  ['hubspot.sales_forecast', source(async () => (await import('./sales/forecast-views')).SalesForecastSource)],
  ['hubspot.pipeline', source(async () => (await import('./sales/pipeline-views')).PipelineSource)],
  ['hubspot.sales_kpis', source(async () => (await import('./sales/sales-kpi-view')).SalesKpiSource)],
  ['harvest.capacity', source(async () => (await import('./work/harvest-views')).HarvestSource)],
  ['asana.workload', source(async () => (await import('./work/asana-views')).AsanaSource)],
  ['workload.distribution', source(async () => (await import('./work/workload-views')).WorkloadSource)],
  ['agent.findings', ledger],
  ['agent.actions', ledger],
  ['agency.clients', source(async () => (await import('./agency/clients-views')).AgencyClientsSource)],
  ['agency.client_rollup', source(async () => (await import('./agency/client-rollup-views')).AgencyClientRollupSource)],
  ['agency.client_health', source(async () => (await import('./agency/client-health-view')).AgencyClientHealthSource)],
  ['predictive.churn_risk', source(async () => (await import('./agency/risk-views')).ChurnRiskSource)],
  ['predictive.capacity_risk', source(async () => (await import('./agency/risk-views')).CapacityRiskSource)],
  ['predictive.revenue_risk', source(async () => (await import('./agency/risk-views')).RevenueRiskSource)],
])

/** The view that a source has for a figure, a table, or what no chart can show. */
export function DataViewBody(props: SourceViewProps) {
  // An empty or unknown source gets the generic view. The lookup needs the exact id, with no
  // matching by prefix: another id that starts with "stripe." isn't drawn by the Stripe view.
  const View = SOURCE_VIEWS.get(props.source) ?? generic
  // The fallback is set after the spread, so it would win over one among the props.
  return <View {...props} fallback={<ChartLoading label="Loading card" bodyLabel="Loading data" height={96} />} />
}

/** The source of a whole page, which no other kind of card can show. */
export const DAILY_REVENUE_BOARD_SOURCE_ID = 'stripe.daily_revenue_board'

/**
 * `DataViewBody` doesn't know this component. Given the board's id, it would take the generic
 * view, so whoever draws the page has to choose the board itself.
 */
export const DailyRevenueBoard = lazyComponent(async () => {
  const { A2uiDailyRevenueBoard } = await import('../leadership/daily-revenue-board')
  return A2uiDailyRevenueBoard
})

/** Loads the code of the sources that a page shows. */
export async function preloadSourceViews(sources: readonly string[]): Promise<void> {
  // The parameter hides the function `source` of this module: in here it is an id. The board's id
  // is tested first, as the map would miss it and load the generic view instead.
  const viewOf = (source: string) =>
    source === DAILY_REVENUE_BOARD_SOURCE_ID ? DailyRevenueBoard : (SOURCE_VIEWS.get(source) ?? generic)
  // The set drops repeats: "stripe.charges", "stripe.payouts" and "agent.findings" come to two
  // views, not three. An empty list loads nothing.
  const views = new Set(sources.map(viewOf))
  // The loads run side by side. If one fails, the returned promise rejects without waiting for the
  // rest, so the caller has to handle that.
  await Promise.all(Array.from(views, (view) => view.preload()))
}

/** Whether a source has rows to show in place of a chart. The others have one figure or a card of their own. */
export function isShownAsTable(source: string): boolean {
  // The two named sources count as tables even when the set lists them. An id that is in neither
  // place counts as a table as well, in line with the generic view.
  return !NON_CATEGORICAL_SOURCES.has(source) || source === 'quickbooks.report' || source === 'sheets.range'
}

/**
 * Has to stay a function declaration. The constants above call it while the module loads, and an
 * arrow function in a `const` down here would not be initialised yet.
 */
function source(load: () => Promise<ComponentType<SourceViewProps>>): SourceView {
  return lazyComponent(load)
}
