/*
 * Shows what customers ordered and spent as a table, with the payload's note below it. The payload
 * is narrowed to typed rows first, and one from another source goes to the generic view for unread
 * payloads. The reading's currency is shared by the whole spend column.
 */
import { useMemo } from 'react'
import { ChartCaption } from '../../charts/card/card-notes'
import { isRecord } from '../../contract/bound-answer'
import { numberOrNull, recordsOf, textOrNull } from '../../contract/payload-readers'
import { figureColumn, moneyColumn, textColumn } from '../rows/columns'
import { NoFigureMetricView, UnreadPayloadView } from '../rows/generic-data-view'
import { type RowsColumn, RowsTableCard } from '../rows/rows-table-card'
import type { SourceViewProps, TableOptions } from '../source-view-props'

export type ShopifyCustomerSpend = {
  readonly rows: readonly SpendRow[]
  readonly currency: string | null
  readonly note: string | null
}
type SpendRow = { readonly customer: string; readonly orders: number | null; readonly spend: number | null }

/** "shopify.customer_spend" */
export function ShopifyCustomerSpendSource(props: SourceViewProps) {
  const { kind, title, source, data, colorScale, changeColumns, shape } = props
  const spend = useMemo(() => extractShopifyCustomerSpend(data), [data])
  if (!spend) return <UnreadPayloadView {...props} />
  // The reading has rows but no overall figure, so a metric card can only say that there is none.
  // This comes after the check above, so an unread payload is reported as such for either kind.
  if (kind === 'metric') return <NoFigureMetricView title={title} source={source} />
  return <ShopifyCustomerSpendView {...{ title, colorScale, changeColumns, shape }} data={spend} />
}

function extractShopifyCustomerSpend(data: unknown): ShopifyCustomerSpend | null {
  if (!isRecord(data) || data.source !== 'shopify.customer_spend') return null
  // A row needs a text customer, though an empty one will do; unreadable orders or spend become
  // null and the row stays. An empty note becomes null as well.
  return {
    rows: recordsOf(data.rows).flatMap(({ customer, orders, spend }) =>
      typeof customer === 'string' ? [{ customer, orders: numberOrNull(orders), spend: numberOrNull(spend) }] : [],
    ),
    currency: textOrNull(data.currency),
    note: textOrNull(data.note) || null,
  }
}

type ShopifyCustomerSpendViewProps = TableOptions & { readonly data: ShopifyCustomerSpend }

function ShopifyCustomerSpendView({ data, ...table }: ShopifyCustomerSpendViewProps) {
  const { rows, currency, note } = data
  const columns = useMemo(() => spendColumns(currency), [currency])
  return (
    <RowsTableCard
      takesRates={false}
      {...{ ...table, rows, columns }}
      emptyText="No customer spend to show."
      below={note && <ChartCaption>{note}</ChartCaption>}
    />
  )
}

function spendColumns(currency: string | null): RowsColumn<SpendRow>[] {
  // A row with an empty name was kept while reading, and here the name turns into null, so it
  // counts as no value and its figures still show.
  return [
    textColumn('customer', 'Customer', ({ customer }) => customer || null),
    figureColumn('orders', 'Orders', ({ orders }) => orders),
    moneyColumn('spend', 'Spend', ({ spend }) => spend, currency),
  ]
}
