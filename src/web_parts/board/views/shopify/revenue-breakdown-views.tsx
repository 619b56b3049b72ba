/*
 * Reads a `shopify.revenue_breakdown` payload and shows it as a single new-customer figure or as a
 * table of revenue by category. The two views use different parts of the same reading: the figure
 * comes from its own payload field and isn't summed from the rows. Data that isn't a record of
 * this source falls through to the generic view.
 */
import { useMemo } from 'react'
import { isRecord } from '../../contract/bound-answer'
import { moneyFigure, NO_FIGURE } from '../../contract/figure-format'
import { numberOrNull, recordsOf, textOrNull } from '../../contract/payload-readers'
import { FigureCard } from '../figure-card'
import { moneyColumn, textColumn } from '../rows/columns'
import { UnreadPayloadView } from '../rows/generic-data-view'
import { type RowsColumn, RowsTableCard } from '../rows/rows-table-card'
import type { SourceViewProps, TableOptions } from '../source-view-props'

export type RevenueBreakdownReading = {
  readonly currency: string | null
  /** From customers who bought for the first time. */
  readonly newRevenue: number | null
  readonly rows: readonly CategoryRow[]
}
type CategoryRow = { readonly category: string; readonly revenue: number | null }

/** "shopify.revenue_breakdown" */
export function RevenueBreakdownSource(props: SourceViewProps) {
  // `format` goes to the metric view alone; the table formats its money by currency.
  const { kind, title, data, format, colorScale, changeColumns, shape } = props
  const reading = useMemo(() => extractRevenueBreakdown(data), [data])
  if (!reading) return <UnreadPayloadView {...props} />
  if (kind === 'metric') return <RevenueBreakdownMetricView {...{ title, format }} data={reading} />
  return <RevenueBreakdownView {...{ title, colorScale, changeColumns, shape }} data={reading} />
}

function extractRevenueBreakdown(data: unknown): RevenueBreakdownReading | null {
  if (!isRecord(data) || data.source !== 'shopify.revenue_breakdown') return null
  // A row needs a string category to be kept, since that is its label: `{ category: 5, revenue: 10
  // }` is dropped. A row whose revenue is unreadable stays, with null as its amount.
  return {
    currency: textOrNull(data.currency),
    newRevenue: numberOrNull(data.new_revenue),
    rows: recordsOf(data.rows).flatMap(({ category, revenue }) =>
      typeof category === 'string' ? [{ category, revenue: numberOrNull(revenue) }] : [],
    ),
  }
}

type MetricViewProps = {
  readonly title: string
  readonly data: RevenueBreakdownReading
  readonly format?: string | undefined
}

function RevenueBreakdownMetricView({ title, data: { newRevenue, currency }, format }: MetricViewProps) {
  // Tests for null and not for falsiness, so new revenue of 0 is shown as money and not as a
  // missing figure.
  const figure = newRevenue === null ? NO_FIGURE : moneyFigure(newRevenue, currency, format)
  return <FigureCard title={title} figure={figure} subLabel="New-customer revenue" />
}

type TableViewProps = TableOptions & { readonly data: RevenueBreakdownReading }

/** All categories at once. */
function RevenueBreakdownView({ data: { rows, currency }, ...table }: TableViewProps) {
  // Rebuilt only when the currency changes, the one input the columns depend on.
  const columns = useMemo(() => categoryColumns(currency), [currency])
  return (
    <RowsTableCard takesRates={false} {...{ ...table, rows, columns }} unpaged emptyText="No revenue in this window." />
  )
}

function categoryColumns(currency: string | null): RowsColumn<CategoryRow>[] {
  return [
    textColumn('category', 'Category', ({ category }) => category),
    moneyColumn('revenue', 'Revenue', ({ revenue }) => revenue, currency),
  ]
}
