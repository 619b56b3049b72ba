/*
 * Lists products with their title, vendor and status. A metric card gets a note instead, as
 * products offer no single figure.
 */
import { useMemo } from 'react'
import { isRecord } from '../../contract/bound-answer'
import { type PayloadRecord, recordsOf, textOrNull } from '../../contract/payload-readers'
import type { SourceViewProps } from '../source-view-props'
import { NoFigureMetricView } from './generic-data-view'
import { type RowsColumn, RowsTableCard } from './rows-table-card'

/** "shopify.products" */
export function ProductsSource(props: SourceViewProps) {
  const { kind, title, source, data, shape } = props
  if (kind === 'metric') return <NoFigureMetricView title={title} source={source} />
  return <ProductsView title={title} data={data} shape={shape} />
}

type ProductsViewProps = Pick<SourceViewProps, 'title' | 'data' | 'shape'>

function ProductsView({ title, data, shape }: ProductsViewProps) {
  // Memoized so that the table gets the same rows until `data` changes. Data that isn't a record
  // is passed on as `null`, the same as having no list.
  const products = useMemo(() => recordsOf(isRecord(data) ? data.products : null), [data])
  return (
    <RowsTableCard
      takesRates={false}
      title={title}
      rows={products}
      columns={COLUMNS}
      shape={shape}
      emptyText="No products."
    />
  )
}

/**
 * Built once outside the component, which keeps the columns stable between renders. `column` can
 * be called above its declaration because function declarations are hoisted.
 */
const COLUMNS: readonly RowsColumn<PayloadRecord>[] = [
  column('title', 'Product'),
  column('vendor', 'Vendor'),
  column('status', 'Status'),
]

function column(key: string, label: string): RowsColumn<PayloadRecord> {
  // A field that is missing or isn't text becomes `null`, which the table draws as an empty cell.
  const cellOf = (product: PayloadRecord) => textOrNull(product[key])
  return { key, label, value: cellOf, text: cellOf }
}
