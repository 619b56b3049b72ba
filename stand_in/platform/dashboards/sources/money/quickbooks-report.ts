/*
 * Answers for the profit and loss report in one of several shapes. A requested line gives a single
 * value. Otherwise the components that show the read decide: without a chart the whole report goes
 * out, and with one the months do, or a note that they are unavailable if a total was asked for.
 */
import { quickbooksReportAsksForMonths } from '../../../../../src/web_parts/board/data/quickbooks-months'
import { QUICKBOOKS_LINE_MISSING_PREFIX } from '../../../../../src/web_parts/board/data/quickbooks-reasons'
import { A2UI_CATALOG } from '../../../../../src/web_parts/board/spec/catalogue/catalogue'
import { type BoardRead, type BoardSource, bound, failed } from '../../board-source'
import { booksByMonth, booksReport, booksTotals } from '../../shop/shop-books'

const CATALOG = new Map(Object.entries(A2UI_CATALOG))

/** Charts get the profit and loss by month, unless it is asked for as one total. */
export const SOURCE: BoardSource = {
  id: 'quickbooks.report',
  read(read) {
    const { report, summarize_by: summarizeBy, line } = read.params
    if (report !== 'profit_and_loss') return failed('QuickBooks has no such report here.')
    const of = { source: 'quickbooks.report', report }
    // Settled before the nodes are looked at, so a requested line wins over the chart shapes.
    if (line !== undefined) return bound({ ...of, ...lineOf(read, line) })
    // One chart among the nodes is enough. A component that the catalogue does not know counts as
    // a 'metric'.
    const isChart = read.nodes.some(({ component }) =>
      quickbooksReportAsksForMonths(report, CATALOG.get(component)?.bindKind ?? 'metric'),
    )
    if (!isChart) return bound({ ...of, data: booksReport(read) })
    if (summarizeBy !== 'total') return bound({ ...of, ...booksByMonth(read) })
    const reason = 'monthly_columns_missing'
    return bound({ ...of, monthly: 'unavailable', reason, reportData: booksReport(read) })
  },
}

const LINES = { income: 'income', expenses: 'expenses', net_income: 'net' } as const

/** One figure of the books. */
function lineOf(read: BoardRead, line: unknown) {
  // Only the three listed names match, and 'net_income' leads to the key net of the totals.
  // Another name gives a null value with a reason rather than a failed read.
  const found = Object.entries(LINES).find(([name]) => name === line)
  if (!found) return { line, value: null, reason: `${QUICKBOOKS_LINE_MISSING_PREFIX}${line}` }
  return { line, currency: 'EUR', value: booksTotals(read)[found[1]] }
}
