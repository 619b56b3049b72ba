import { useMemo } from 'react'
import { ChartCaption } from '../../charts/card/card-notes'
import { formatMetricValue, formatMoneyMetric, moneyFigure, NO_FIGURE } from '../../charts/figure-format'
import { isRecord } from '../../contract/bound-answer'
import { numberOrNull, numberOrZero, recordsOf, textOrNull } from '../../contract/payload-readers'
import { tableLabelCell } from '../../tables/status-cells'
import { FigureCard } from '../figure-card'
import { figureColumn, moneyColumn, textColumn } from '../rows/columns'
import { UnreadPayloadView } from '../rows/generic-data-view'
import { type RowsColumn, RowsTableCard } from '../rows/rows-table-card'
import type { SourceViewProps, TableOptions } from '../source-view-props'

type Sales = { readonly netSales: number; readonly netItemsSold: number }
type ProductRow = Sales & { readonly productTitle: string }
export type ShopifyProductSales = {
  readonly since: string
  readonly until: string
  /** The most products that were read. */
  readonly limit: number
  readonly currency: string | null
  readonly rows: readonly ProductRow[]
  /** What the products beyond them sold. */
  readonly otherSales: Sales | null
}

const NO_SALES = 'No product sales in this range.'

/** "shopify.product_sales" */
export function ShopifyProductSalesSource(props: SourceViewProps) {
  const { kind, title, data, colorScale, changeColumns, shape } = props
  const sales = useMemo(() => extractShopifyProductSales(data), [data])
  if (!sales) return <UnreadPayloadView {...props} />
  if (kind === 'metric') return <ShopifyProductSalesMetricView title={title} data={sales} />
  return <ShopifyProductSalesTableView {...{ title, colorScale, changeColumns, shape }} data={sales} />
}

function extractShopifyProductSales(data: unknown): ShopifyProductSales | null {
  if (!isRecord(data) || data.source !== 'shopify.product_sales') return null
  const { since, until, limit, currency, rows, otherSales } = data
  const other = isRecord(otherSales) && numberOrNull(otherSales.netSales) !== null ? salesOf(otherSales) : null
  return {
    since: textOrNull(since) ?? '',
    until: textOrNull(until) ?? '',
    limit: numberOrZero(limit),
    currency: textOrNull(currency),
    rows: recordsOf(rows).map((row) => ({ productTitle: textOrNull(row.productTitle) ?? '', ...salesOf(row) })),
    otherSales: other,
  }
}

function salesOf({ netSales, netItemsSold }: Readonly<Record<string, unknown>>): Sales {
  return { netSales: numberOrZero(netSales), netItemsSold: numberOrZero(netItemsSold) }
}

type ViewProps = { readonly title: string; readonly data: ShopifyProductSales }

/** The product that sold best. */
function ShopifyProductSalesMetricView({ title, data: { rows, currency } }: ViewProps) {
  const [top] = rows
  if (!top) return <FigureCard title={title} figure={NO_FIGURE} subLabel={NO_SALES} />
  const subLabel = `Top product · ${tableLabelCell(top.productTitle)}`
  return <FigureCard title={title} figure={moneyFigure(top.netSales, currency)} subLabel={subLabel} />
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

function shopifyProductSalesOtherSalesNote({ otherSales, currency }: ShopifyProductSales): string | null {
  if (!otherSales) return null
  const { netSales, netItemsSold } = otherSales
  return `Other products: ${formatMoneyMetric(netSales, currency)}, ${formatMetricValue(netItemsSold)} items sold`
}
