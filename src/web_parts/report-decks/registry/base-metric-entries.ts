/*
 * Joins the metric entries of the connectors into one list, in the order in which they are spread.
 * The QuickBooks entry is defined here, the others are imported.
 */
import { computeQuickbooksNetProfitMargin } from './computations/quickbooks'
import { KLAVIYO_ENTRIES } from './entries/klaviyo-entries'
import { SHOPIFY_ENTRIES } from './entries/shopify-entries'
import { GA4_ENTRIES, SEARCH_ENTRIES, SHOPIFY_ANALYTICS_ENTRIES } from './entries/website-entries'
import type { MetricEntry } from './metric-entry'

const QUICKBOOKS_ENTRIES: readonly MetricEntry[] = [
  {
    key: 'quickbooks_net_profit_margin',
    label: 'Net Profit Margin',
    description: 'Share of the period’s income that was left as profit, from QuickBooks.',
    synonyms: ['net margin', 'profit margin'],
    unit: 'percentage',
    source: { connector: 'quickbooks' },
    deps: [],
    goodDirection: 'up',
    priorPeriodSiblings: true,
    // The reading is passed on even when it is missing, since the computation turns that into a
    // result that says so. It needs no other metric, hence the empty deps.
    compute: ({ inputs }) => computeQuickbooksNetProfitMargin(inputs.quickbooks),
  },
]

/** What one reporting window's inputs compute. */
export const BASE_METRIC_ENTRIES: readonly MetricEntry[] = [
  ...SHOPIFY_ENTRIES,
  ...SHOPIFY_ANALYTICS_ENTRIES,
  ...GA4_ENTRIES,
  ...KLAVIYO_ENTRIES,
  ...SEARCH_ENTRIES,
  ...QUICKBOOKS_ENTRIES,
]
