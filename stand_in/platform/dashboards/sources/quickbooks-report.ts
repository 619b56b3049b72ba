/*
 * Serves the profit and loss report and fails for any other. The components that show the read
 * decide whether it goes out whole or by month.
 */
import { quickbooksReportAsksForMonths } from '../../../../src/web_parts/board/data/quickbooks-months'
import { A2UI_BIND_KINDS } from '../../../../src/web_parts/board/spec/catalogue/bind-kinds'
import { type BoardSource, bound, failed } from '../board-source'
import { booksByMonth, booksReport } from '../shop-books'

const BIND_KINDS: ReadonlyMap<string, string | null> = new Map(Object.entries(A2UI_BIND_KINDS))

/** Charts get the profit and loss by month, unless it is asked for as one total. */
export const SOURCE: BoardSource = {
  id: 'quickbooks.report',
  read(read) {
    const { report, summarize_by: summarizeBy } = read.params
    if (report !== 'profit_and_loss') return failed('QuickBooks has no such report here.')
    const of = { source: 'quickbooks.report', report }
    // One chart is enough to ask for months. A component without a bind kind, be it missing or
    // null, is treated as a 'metric'.
    const isChart = read.nodes.some(({ component }) =>
      quickbooksReportAsksForMonths(report, BIND_KINDS.get(component) ?? 'metric'),
    )
    // Without a chart, summarize_by makes no difference.
    if (!isChart) return bound({ ...of, data: booksReport(read) })
    if (summarizeBy !== 'total') return bound({ ...of, ...booksByMonth(read) })
    const reason = 'monthly_columns_missing'
    return bound({ ...of, monthly: 'unavailable', reason, reportData: booksReport(read) })
  },
}
