/*
 * Shows Shopify customers either as a count or as a table of the customers that were loaded. The
 * payload is narrowed to a typed reading first, and one from another source goes to the generic
 * view for unread payloads. The total and the loaded list are separate facts: the table can hold
 * fewer customers than the total, and the note below it tells the two apart.
 */
import { useMemo } from 'react'
import { isRecord } from '../../contract/bound-answer'
import { formatMetricValue } from '../../contract/figure-format'
import { numberOrNull, recordsOf, textOrNull } from '../../contract/payload-readers'
import { TableLoadedNote } from '../../tables/table-paging'
import { countFigure, FigureCard } from '../figure-card'
import { figureColumn, textColumn } from '../rows/columns'
import { UnreadPayloadView } from '../rows/generic-data-view'
import { type RowsColumn, RowsTableCard } from '../rows/rows-table-card'
import type { SourceViewProps, TableOptions } from '../source-view-props'

export type ShopifyCustomers = {
  readonly total: number | null
  readonly count: number | null
  readonly newInRange: number | null
  readonly hasRange: boolean
  readonly customers: readonly ShopifyCustomer[]
}
type ShopifyCustomer = { readonly name: string; readonly location: string; readonly ordersCount: number | null }

/** "shopify.customers" */
export function ShopifyCustomersSource(props: SourceViewProps) {
  const { kind, title, data, colorScale, changeColumns, shape } = props
  const customers = useMemo(() => extractShopifyCustomers(data), [data])
  if (!customers) return <UnreadPayloadView {...props} />
  if (kind === 'metric') return <ShopifyCustomersMetricView title={title} data={customers} />
  return <ShopifyCustomersTableView {...{ title, colorScale, changeColumns, shape }} data={customers} />
}

function extractShopifyCustomers(data: unknown): ShopifyCustomers | null {
  if (!isRecord(data) || data.source !== 'shopify.customers') return null
  // The count falls back to the total when it can't be read: no count and a total of 340 give 340.
  // Customers are kept even without a name or location; these become empty texts here and null in
  // the columns.
  return {
    total: numberOrNull(data.total),
    count: numberOrNull(data.count) ?? numberOrNull(data.total),
    newInRange: numberOrNull(data.newInRange),
    hasRange: data.hasRange === true,
    customers: recordsOf(data.customers).map(({ name, location, ordersCount }) => ({
      name: textOrNull(name) ?? '',
      location: textOrNull(location) ?? '',
      ordersCount: numberOrNull(ordersCount),
    })),
  }
}

type ViewProps = { readonly title: string; readonly data: ShopifyCustomers }

function ShopifyCustomersMetricView({ title, data }: ViewProps) {
  const { total, count, newInRange, hasRange } = data
  const inAll = total === null ? '' : ` · ${formatMetricValue(total)} total`
  // Speaks of created accounts only when there is a range and its number of new customers was
  // read. With a range, 12 new and a total of 340, the line is "accounts created · 340 total";
  // without a range it is "total customers".
  const subLabel =
    hasRange && newInRange !== null ? `accounts created${inAll}` : `total ${total === 1 ? 'customer' : 'customers'}`
  // The figure is the payload's count in both cases; the number of new customers only decides the
  // wording.
  return <FigureCard title={title} figure={countFigure(count)} subLabel={subLabel} />
}

function ShopifyCustomersTableView({ data, ...table }: ViewProps & TableOptions) {
  const { customers, total } = data
  return (
    <RowsTableCard
      takesRates={false}
      {...table}
      rows={customers}
      columns={COLUMNS}
      emptyText="No customers."
      below={total !== null && <TableLoadedNote loaded={customers.length} total={total} noun="customers" />}
    />
  )
}

/**
 * Can stand below the component that uses it, because it is read on render, after the module has
 * loaded.
 */
const COLUMNS: readonly RowsColumn<ShopifyCustomer>[] = [
  textColumn('name', 'Customer', ({ name }) => name || null),
  textColumn('location', 'Location', ({ location }) => location || null),
  figureColumn('ordersCount', 'Orders', ({ ordersCount }) => ordersCount),
]
