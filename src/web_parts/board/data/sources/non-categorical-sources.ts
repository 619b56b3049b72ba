/** The sources whose payload is one figure, a grid of cells or a whole board: no column to total or to chart by. */
export const NON_CATEGORICAL_SOURCES: ReadonlySet<string> = new Set([
  'quickbooks.report',
  'sheets.range',
  'financial.intelligence',
  'hubspot.sales_kpis',
  'agency.client_health',
  'predictive.churn_risk',
  'predictive.capacity_risk',
  'predictive.revenue_risk',
  'tiktok_ads.gmv_max',
  'tiktok_shop.performance',
  'stripe.balance',
  'stripe.pacing',
  'zarn.talvrenn_creative_board',
  'zarn.pod_economics_cockpit',
  'stripe.daily_revenue_board',
])
