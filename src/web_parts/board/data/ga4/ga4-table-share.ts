/*
 * Builds a column that shows what part of a metric's total each row holds, or null where such
 * parts can't be worked out.
 */
import { columnAdds, isShortGa4Read } from '../measures/column-facts'
import { GA4_PERCENT_DIGITS, ga4MetricUnit } from './ga4-metric-unit'
import { type Ga4Table, type Ga4TableRow, ga4NumericString } from './ga4-report'

export type Ga4ShareColumn = { readonly header: string; readonly cell: (row: Ga4TableRow) => string }

/** The column "Share of sessions". Rates have none, and neither has a report that was read in part. */
export function ga4TableShare(table: Ga4Table, shareOf: string | null | undefined): Ga4ShareColumn | null {
  const index = shareOf ? table.metricHeaders.indexOf(shareOf.trim()) : -1
  if (!shareOf || index < 0 || isShortGa4Read(table) || columnAdds('ga4.report', shareOf) === 'rate') return null
  const figureOf = (row: Ga4TableRow) => ga4NumericString(row.metrics[index] ?? '')
  let total = 0
  for (const row of table.rows) {
    const value = figureOf(row)
    // One unreadable cell drops the whole column, since the total would lack that row.
    if (value === null) return null
    total += value
  }
  // An empty report ends here too, before anything is divided by zero.
  if (total <= 0) return null
  return {
    header: `Share of ${ga4MetricUnit(shareOf)}`,
    // 30 of 120 reads "25.0%".
    cell: (row) => `${(((figureOf(row) ?? 0) / total) * 100).toFixed(GA4_PERCENT_DIGITS)}%`,
  }
}
