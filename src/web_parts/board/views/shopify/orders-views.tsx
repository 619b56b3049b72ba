/*
 * Shows Shopify orders either as a headline figure for one measure or as a table of sales by date.
 * The payload is read by the shared orders module, and one that it can't read goes to the generic
 * view. The headline's wording and precision depend on where the card stands, which two hooks
 * report; the table depends only on the reading and the table options.
 */
import { useMemo } from 'react'
import { DateLabel } from '../../../kit/dates/date-label'
import { CardTitle } from '../../charts/card/card-title'
import { ChatCard } from '../../charts/card/chat-card'
import { useChatCardFlat, useShopifyCroPresentation } from '../../contract/card-surroundings'
import { type Figure, isFigureQuantity } from '../../contract/figure-format'
import { shopifyOrdersCountLabel, shopifyOrdersMeasureSubLabel } from '../../data/measures/shopify-orders-measures'
import {
  extractShopifyOrders,
  readShopifyOrdersMeasure,
  type ShopifyOrders,
  shopifyOrdersHeadlineFigure,
  shopifyOrdersMissingCaption,
} from '../../data/shopify/shopify-orders'
import { StatSubLabel, StatValue } from '../../tables/stat-value'
import { figureColumn, moneyColumn } from '../rows/columns'
import { UnreadPayloadView } from '../rows/generic-data-view'
import { type RowsColumn, RowsTableCard } from '../rows/rows-table-card'
import type { SourceViewProps, TableOptions } from '../source-view-props'

/** "shopify.orders" */
export function ShopifyOrdersSource(props: SourceViewProps) {
  const { kind, title, data, format, measure, totals, colorScale, changeColumns, shape } = props
  const orders = useMemo(() => extractShopifyOrders(data), [data])
  if (!orders) return <UnreadPayloadView {...props} />
  return kind === 'metric' ? (
    <ShopifyOrdersMetricView {...{ title, format, measure }} data={orders} />
  ) : (
    <ShopifyOrdersTableView {...{ title, totals, colorScale, changeColumns, shape }} data={orders} />
  )
}

type ShopifyOrdersMetricViewProps = {
  readonly title: string
  readonly data: ShopifyOrders
  readonly format?: string | undefined
  readonly measure?: string | undefined
}

/** The revenue, the orders or their average. Under a section's heading it is short. */
function ShopifyOrdersMetricView({ title, data, format, measure }: ShopifyOrdersMetricViewProps) {
  const isCompact = useChatCardFlat()
  // The hook has to be on the left of the &&. On the right it would be skipped whenever the card
  // isn't compact, and React needs the same hooks on each render.
  const isConcise = useShopifyCroPresentation() && isCompact
  const { value } = readShopifyOrdersMeasure(measure, data.totals)
  const isExplained = shopifyOrdersMissingCaption(data, measure) !== null
  const figure = shopifyOrdersHeadlineFigure(data, format, measure)
  const subLabel = ordersSubLabel(data, measure, isCompact)
  const isMissing = value === null
  // A concise card hides its line under the figure, unless there is an explanation for a missing
  // one. If the value is missing without such an explanation, the line moves into the tip and the
  // text for screen readers.
  return (
    <ChatCard>
      <div className="p-4">
        <CardTitle>{title}</CardTitle>
        <div data-tip={isConcise && isMissing ? subLabel : undefined}>
          <StatValue figure={isCompact ? inWholeUnits(figure) : figure} />
        </div>
        {!isConcise || isExplained ? (
          <StatSubLabel>{subLabel}</StatSubLabel>
        ) : (
          isMissing && <span className="sr-only">{subLabel}</span>
        )}
      </div>
    </ChatCard>
  )
}

/**
 * The first match wins: an explanation for a missing figure, then the short compact wording, then
 * the full one. A compact card with revenue and a count label of "12 orders" reads "Revenue · 12
 * orders".
 */
function ordersSubLabel(data: ShopifyOrders, measure: string | undefined, isCompact: boolean): string {
  const missing = shopifyOrdersMissingCaption(data, measure)
  if (missing) return missing
  const { totals } = data
  const reading = readShopifyOrdersMeasure(measure, totals)
  const count = shopifyOrdersCountLabel(totals.orderCount)
  if (isCompact && reading.value !== null) {
    if (reading.measure === 'revenue') return `Revenue · ${count}`
    if (reading.measure === 'average_order_value') return 'per order'
  }
  // With no measure asked for, the count alone is enough.
  return measure === undefined ? count : shopifyOrdersMeasureSubLabel(reading, totals.orderCount)
}

/**
 * Changes only how many decimals are shown, and only for money; the value stays exact. The copy
 * leaves the figure that was passed in untouched.
 */
function inWholeUnits(figure: Figure): Figure {
  return isFigureQuantity(figure) && figure.format === 'currency' ? { ...figure, fractionDigits: 0 } : figure
}

type ShopifyOrdersTableViewProps = TableOptions & {
  readonly data: ShopifyOrders
  readonly totals: SourceViewProps['totals']
}

/** One row for each day or period. */
function ShopifyOrdersTableView({ data, ...table }: ShopifyOrdersTableViewProps) {
  const columns = useMemo(() => ordersColumns(data), [data])
  return (
    <RowsTableCard {...table} rows={data.points} columns={columns} readerSorts emptyText="No sales in this range." />
  )
}

type Point = ShopifyOrders['points'][number]

/** The payload's own totals are read under the same keys. */
function ordersColumns({ currency, currencies }: ShopifyOrders): RowsColumn<Point>[] {
  // When the payload lists currencies, revenue is null in each row, because the column has just
  // one currency to format with. The order counts don't depend on money and stay.
  return [
    {
      ...{ key: 'date', label: 'Date', value: ({ label }) => label },
      // The plain text of the date, next to the component that draws it in the cell.
      text: ({ label }) => isoDayText(label),
      content: ({ label }) => <DateLabel iso={label} />,
    },
    moneyColumn(
      'grossRevenue',
      'Revenue',
      ({ grossRevenue }) => (currencies.length > 0 ? null : grossRevenue),
      currency,
    ),
    figureColumn('orderCount', 'Orders', ({ orderCount }) => orderCount),
  ]
}

function isoDayText(label: string): string | null {
  // Checks that the label parses as a date, then cuts the text itself, so no time zone can shift
  // the day: "2025-03-04T23:30:00Z" gives "2025-03-04", and "unknown" gives null.
  return Number.isNaN(Date.parse(label)) ? null : label.slice(0, 10)
}
