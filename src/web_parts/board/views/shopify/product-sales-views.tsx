/*
 * Turns a `shopify.product_sales` payload into either one headline figure or a table of products.
 * The payload is first read into a typed shape, and a payload that isn't a record of this source
 * goes to the generic view instead. Both views work from that one reading, so its nulls decide
 * where a placeholder, an amount or no note at all appears. The order of the rows is kept as sent,
 * and the headline depends on it.
 */
import { useMemo } from 'react'
import { ChartCaption } from '../../charts/card/card-notes'
import { isRecord } from '../../contract/bound-answer'
import { formatMetricValue, formatMoneyMetric, moneyFigure, NO_FIGURE } from '../../contract/figure-format'
import { numberOrNull, recordsOf, textOrNull } from '../../contract/payload-readers'
import { tableLabelCell } from '../../tables/status-cells'
import { FigureCard } from '../figure-card'
import { figureColumn, moneyColumn, textColumn } from '../rows/columns'
import { UnreadPayloadView } from '../rows/generic-data-view'
import { type RowsColumn, RowsTableCard } from '../rows/rows-table-card'
import type { SourceViewProps, TableOptions } from '../source-view-props'

/**
 * Null marks a figure that couldn't be read. It is kept apart from 0, which is shown as a real
 * amount.
 */
type Sales = { readonly netSales: number | null; readonly netItemsSold: number | null }
type ProductRow = Sales & { readonly productTitle: string }
export type ShopifyProductSales = {
  readonly currency: string | null
  readonly rows: readonly ProductRow[]
  /** What the products beyond them sold. */
  readonly otherSales: Sales | null
}

const NO_SALES = 'No product sales in this range.'

/** "shopify.product_sales" */
export function ShopifyProductSalesSource(props: SourceViewProps) {
  const { kind, title, data, colorScale, changeColumns, shape } = props
  // Runs before the early return because hooks must be called in the same order on each render.
  const sales = useMemo(() => extractShopifyProductSales(data), [data])
  if (!sales) return <UnreadPayloadView {...props} />
  if (kind === 'metric') return <ShopifyProductSalesMetricView title={title} data={sales} />
  return <ShopifyProductSalesTableView {...{ title, colorScale, changeColumns, shape }} data={sales} />
}

/**
 * Rejects the payload as a whole only for a wrong shape or source. A row without a title stays,
 * with an empty one, so that its sales are still listed.
 */
function extractShopifyProductSales(data: unknown): ShopifyProductSales | null {
  if (!isRecord(data) || data.source !== 'shopify.product_sales') return null
  const { currency, rows, otherSales } = data
  return {
    currency: textOrNull(currency),
    rows: recordsOf(rows).map((row) => ({ productTitle: textOrNull(row.productTitle) ?? '', ...salesOf(row) })),
    otherSales: isRecord(otherSales) ? salesOf(otherSales) : null,
  }
}

function salesOf({ netSales, netItemsSold }: Readonly<Record<string, unknown>>): Sales {
  return { netSales: numberOrNull(netSales), netItemsSold: numberOrNull(netItemsSold) }
}

type ViewProps = { readonly title: string; readonly data: ShopifyProductSales }

/** The product that sold best. */
function ShopifyProductSalesMetricView({ title, data: { rows, currency } }: ViewProps) {
  // Nothing is sorted or compared here: the first row counts as the top product, so the payload
  // must list the best seller first.
  const [top] = rows
  if (!top) return <FigureCard title={title} figure={NO_FIGURE} subLabel={NO_SALES} />
  const subLabel = `Top product · ${tableLabelCell(top.productTitle)}`
  const figure = top.netSales === null ? NO_FIGURE : moneyFigure(top.netSales, currency)
  return <FigureCard {...{ title, figure, subLabel }} />
}

function ShopifyProductSalesTableView({ data, ...table }: ViewProps & TableOptions) {
  const { rows, currency } = data
  const columns = useMemo(() => productColumns(currency), [currency])
  const note = shopifyProductSalesOtherSalesNote(data)
  return (
    <RowsTableCard
      takesRates={false}
      {...{ ...table, rows, columns }}
      emptyText={NO_SALES}
      below={note && <ChartCaption>{note}</ChartCaption>}
    />
  )
}

function productColumns(currency: string | null): RowsColumn<ProductRow>[] {
  return [
    textColumn('productTitle', 'Product', ({ productTitle }) => tableLabelCell(productTitle)),
    moneyColumn('netSales', 'Net sales', ({ netSales }) => netSales, currency),
    figureColumn('netItemsSold', 'Items sold', ({ netItemsSold }) => netItemsSold),
  ]
}

/**
 * Without readable net sales there is no note, even if an item count exists. Net sales of 0 still
 * give one, and a null item count only drops the ending about items.
 */
function shopifyProductSalesOtherSalesNote({ otherSales, currency }: ShopifyProductSales): string | null {
  const { netSales = null, netItemsSold = null } = otherSales ?? {}
  if (netSales === null) return null
  const items = netItemsSold === null ? '' : `, ${formatMetricValue(netItemsSold)} items sold`
  return `Other products: ${formatMoneyMetric(netSales, currency)}${items}`
}
