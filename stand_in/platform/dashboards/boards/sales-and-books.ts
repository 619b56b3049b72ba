/*
 * Describes one page of sales, payment and bookkeeping cards and draws it on request. The surface
 * is built once when the module loads and shared by all reads, as it depends on neither state nor
 * caller. Each card names a key in the record of sources below the cards, and several cards may
 * share one, as the three on `pipeline` do.
 */
import { PEOPLE } from '../../company/people'
import type { Board } from '../board'
import { cardOf, surfaceOf } from '../card-nodes'
import { drawPage } from '../draw-page'

/**
 * Each builder takes a title, a source key and optional settings for the card. Settings of the
 * query belong to the source instead, either as a plain name or as a name with parameters. That is
 * why the profit and loss report appears under three keys: `net` asks for one line, `books` for
 * the whole report and `total` for another summary.
 */
const metric = cardOf('MetricCard')
const table = cardOf('DataTable')
const trend = cardOf('TrendChart')

/** Deals, payments and the books. */
const SALES = surfaceOf(
  [
    metric('Forecast', 'forecast'),
    metric('Pipeline', 'pipeline'),
    metric('Won deals', 'won'),
    metric('Deal size', 'size'),
    metric('Time to close', 'cycle'),
    table('Forecast by month', 'forecast', { colorScale: ['Forecast'], width: 'half' }),
    table('Pipeline by stage', 'pipeline', { sortBy: 'Value', order: 'desc', width: 'half' }),
    trend('Pipeline over time', 'pipeline', { metric: 'total value', groupBy: 'month' }),
    metric('Next payout', 'payouts'),
    metric('Open invoices', 'invoices'),
    metric('This month', 'pacing', { measure: 'ahead_of_pace' }),
    table('Payouts', 'payouts', { totals: ['amount'], width: 'half' }),
    table('Invoices', 'invoices', { limit: 8, sortBy: 'total', width: 'half' }),
    metric('Net income', 'net'),
    metric('Margin', 'margin'),
    metric('Runway', 'runway'),
    table('Profit and loss', 'books', { width: 'half' }),
    trend('Net income by month', 'total', { metric: 'net', groupBy: 'month', width: 'half' }),
  ],
  {
    forecast: 'hubspot.sales_forecast',
    pipeline: 'hubspot.pipeline',
    won: ['hubspot.sales_kpis', { metric: 'win_rate' }],
    size: ['hubspot.sales_kpis', { metric: 'avg_deal_size' }],
    cycle: ['hubspot.sales_kpis', { metric: 'sales_cycle_days' }],
    payouts: 'stripe.payouts',
    invoices: 'stripe.invoices',
    pacing: 'stripe.pacing',
    net: ['quickbooks.report', { report: 'profit_and_loss', line: 'net_income' }],
    books: ['quickbooks.report', { report: 'profit_and_loss' }],
    total: ['quickbooks.report', { report: 'profit_and_loss', summarize_by: 'total' }],
    margin: ['financial.intelligence', { metric: 'margin' }],
    runway: ['financial.intelligence', { metric: 'runway' }],
  },
)

export const BOARD: Board = {
  name: 'Sales and books',
  owner: PEOPLE.maren,
  sharedWith: 'everybody',
  pages: [{ name: 'Sales', read: (state, caller) => drawPage(state, caller, SALES) }],
}
