/*
 * Shows Shopify analytics either as one measure's figure or as a table of measures by period. The
 * data modules imported here do the reading, wording and layout, and the views arrange what they
 * return. For the table, the laid-out text cells are paired with the payload's own rows: the cells
 * supply what is shown, and the rows supply the raw values behind it. A figure that is missing
 * carries its reason along to the card or the cell.
 */
import { useMemo } from 'react'
import { ChartCaption } from '../../charts/card/card-notes'
import { CardTitle } from '../../charts/card/card-title'
import { ChatCard } from '../../charts/card/chat-card'
import { useShopifyCroPresentation } from '../../contract/card-surroundings'
import { SHOPIFY_ANALYTICS_MEASURE_LABELS } from '../../data/measures/shopify-analytics-measures'
import { extractShopifyAnalytics, type ShopifyAnalyticsData } from '../../data/shopify/shopify-analytics'
import { NO_ANALYTICS_FIGURE } from '../../data/shopify/shopify-analytics-prior'
import {
  SHOPIFY_ANALYTICS_NO_PERIODS,
  shopifyAnalyticsLastYearLine,
  shopifyAnalyticsMetricReading,
  shopifyAnalyticsRangeNote,
  shopifyAnalyticsReadingCaption,
  shopifyAnalyticsRequestedMeasure,
} from '../../data/shopify/shopify-analytics-reading'
import {
  type ShopifyAnalyticsTable,
  shopifyAnalyticsPeriodHeader,
  shopifyAnalyticsTableLayout,
  shopifyAnalyticsUnreadMeasureNote,
} from '../../data/shopify/shopify-analytics-table'
import { StatSubLabel, StatValue } from '../../tables/stat-value'
import { EmptyCell } from '../../tables/table-cells'
import type { TableShapeColumn } from '../../tables/table-column-names'
import { UnreadPayloadView } from '../rows/generic-data-view'
import { type RowsColumn, RowsTableCard } from '../rows/rows-table-card'
import type { SourceViewProps } from '../source-view-props'

/** "shopify.analytics" */
export function ShopifyAnalyticsSource(props: SourceViewProps) {
  const { kind, title, data, measure, metric, params, shape } = props
  const analytics = useMemo(() => extractShopifyAnalytics(data), [data])
  if (!analytics) return <UnreadPayloadView {...props} />
  if (kind === 'metric') {
    const requested = shopifyAnalyticsRequestedMeasure(measure, params)
    return <ShopifyAnalyticsMetricView title={title} data={analytics} requested={requested} />
  }
  // A table reads every measure that its entry names. Only a chart can ask for one that it didn't read.
  const unreadNote = metric ? shopifyAnalyticsUnreadMeasureNote(analytics, metric) : null
  return <ShopifyAnalyticsTableView {...{ title, shape, unreadNote }} data={analytics} />
}

type ShopifyAnalyticsMetricViewProps = {
  readonly title: string
  readonly data: ShopifyAnalyticsData
  readonly requested: string
}

function ShopifyAnalyticsMetricView({ title, data, requested }: ShopifyAnalyticsMetricViewProps) {
  // The concise card shows only the figure and moves the caption, last year's line and the range
  // note into a tip and into text for screen readers. A missing figure's reason also gets a short
  // visible line there; the full card prints each of them below the figure.
  const isConcise = useShopifyCroPresentation()
  const reading = shopifyAnalyticsMetricReading(data, requested)
  const { figure, reason } = reading
  const caption = shopifyAnalyticsReadingCaption(reading, data.grain)
  const lastYear = shopifyAnalyticsLastYearLine(data, requested)
  const rangeNote = shopifyAnalyticsRangeNote(data, requested)
  // Drops only null, so the joined sentences have no gaps: a caption "A", no last year's line and
  // a range note "B" give "A. B".
  const isPresent = (text: string | null) => text !== null
  return (
    <ChatCard>
      <div className="p-4">
        <CardTitle>{title}</CardTitle>
        {isConcise ? (
          <>
            <div data-tip={[caption, lastYear, rangeNote, reason].filter(isPresent).join('. ')}>
              <StatValue figure={figure} />
            </div>
            <span className="sr-only">{[caption, lastYear, rangeNote].filter(isPresent).join('. ')}</span>
            {reason && (
              <p data-tip={reason} className="text-secondary type-caption">
                <span aria-hidden>Analytics unavailable</span>
                <span className="sr-only">{reason}</span>
              </p>
            )}
          </>
        ) : (
          <>
            <StatValue figure={figure} />
            <StatSubLabel>{caption}</StatSubLabel>
            {lastYear && <ChartCaption>{lastYear}</ChartCaption>}
            {rangeNote && <ChartCaption>{rangeNote}</ChartCaption>}
            {reason && <ChartCaption>{reason}</ChartCaption>}
          </>
        )}
      </div>
    </ChatCard>
  )
}

type ShopifyAnalyticsTableViewProps = Pick<SourceViewProps, 'title' | 'shape'> & {
  readonly data: ShopifyAnalyticsData
  /** The card asks for a measure that its entry didn't read. */
  readonly unreadNote: string | null
}

/** The measures by period, with last year's beside them where they were read. */
function ShopifyAnalyticsTableView({ title, data, unreadNote, shape }: ShopifyAnalyticsTableViewProps) {
  const { rows, columns, hiddenColumns, notes } = useMemo(() => analyticsTable(data), [data])
  // The layout's notes speak about rows and are held back when there are none. The note on an
  // unread measure comes first and shows even above an empty table. The text of each note is also
  // its React key, so the notes must differ from one another.
  const shown = [...(unreadNote ? [unreadNote] : []), ...(rows.length > 0 ? notes : [])]
  return (
    <RowsTableCard
      {...{ title, shape, rows, columns, hiddenColumns }}
      emptyText={SHOPIFY_ANALYTICS_NO_PERIODS}
      below={shown.map((note) => <ChartCaption key={note}>{note}</ChartCaption>)}
    />
  )
}

/**
 * Keeps a period's formatted cells together with the payload row they came from, so that columns
 * can show the one and take values from the other.
 */
type AnalyticsRow = {
  readonly cells: ShopifyAnalyticsTable['rows'][number]['cells']
  readonly of: ShopifyAnalyticsData['rows'][number]
}

/** Sorts by the measures themselves, and not by the headers: last year's figures aren't sorted by. */
function analyticsTable(data: ShopifyAnalyticsData) {
  const { headers, rows, notes } = shopifyAnalyticsTableLayout(data)
  // The place of a header is also the index of its cell in each row, so headers and cells must
  // keep the same order.
  const columns = headers.map(({ label, numeric }, place): RowsColumn<AnalyticsRow> => {
    // Headers carry no measure key, so the measure is found again by its exact label. A header
    // that matches none, such as one for last year's figures, uses its label as the key.
    const measure = data.measures.find((known) => SHOPIFY_ANALYTICS_MEASURE_LABELS[known] === label)
    // Turns the dash and a missing cell alike into null, so the table sees no value instead of a
    // text that looks like one.
    const textOf = ({ cells }: AnalyticsRow) => {
      const text = cells[place]?.text ?? NO_ANALYTICS_FIGURE
      return text === NO_ANALYTICS_FIGURE ? null : text
    }
    return {
      ...{ key: place === 0 ? 'period' : (measure ?? label), label, numeric, boardCan: 'tint' },
      ...{ value: textOf, text: textOf },
      // Falls back to the dash with its reason exactly where the text above is null.
      content: (row) => textOf(row) ?? <MissingFigure reason={row.cells[place]?.reason ?? null} />,
    }
  })
  // Shares the key "period" with the first visible column, but its value is the payload's own
  // period instead of the formatted text.
  const period: TableShapeColumn<AnalyticsRow> = {
    ...{ key: 'period', label: shopifyAnalyticsPeriodHeader(data.grain) },
    value: ({ of }) => of.period,
  }
  // These hold the measures as the payload has them, while the visible columns above hold
  // formatted texts.
  const measures = data.measures.map((key): TableShapeColumn<AnalyticsRow> => {
    return { key, label: SHOPIFY_ANALYTICS_MEASURE_LABELS[key], value: ({ of }) => of.values[key], numeric: true }
  })
  // Pairs by position, so the layout must return its rows in the order of the payload's. A row
  // without a partner gets no cells, and its columns then show as missing.
  const paired = data.rows.map((of, place): AnalyticsRow => ({ of, cells: rows[place]?.cells ?? [] }))
  return { rows: paired, columns, hiddenColumns: [period, ...measures], notes }
}

/** A dash that says why it is one. */
function MissingFigure({ reason }: { readonly reason: string | null }) {
  // Without a reason the plain empty cell is enough. With one, the dash is hidden from screen
  // readers and the reason is read in its place.
  if (!reason) return <EmptyCell />
  return (
    <span data-tip={reason}>
      <span aria-hidden>
        <EmptyCell />
      </span>
      <span className="sr-only">{reason}</span>
    </span>
  )
}
