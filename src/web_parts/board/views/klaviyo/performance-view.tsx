/*
 * Shows Klaviyo campaign or flow results as a table that the reader can sort.
 * `KlaviyoPerformanceSource` reads the payload and picks the card; the table view then builds its
 * columns from the view and currency, and its caption from the flags that tell what the data
 * lacks. One set of figure keys drives the columns, so a key added to it becomes a column here
 * without further work.
 */
import { useMemo } from 'react'
import { ChartCaption } from '../../charts/card/card-notes'
import { formatMetricValue, formatMoneyMetric } from '../../contract/figure-format'
import {
  extractKlaviyoPerformance,
  KLAVIYO_PERFORMANCE_FIGURES,
  type KlaviyoPerformance,
  type KlaviyoPerformanceFigure,
  type KlaviyoPerformanceRow,
  type KlaviyoPerformanceView,
  klaviyoPerformancePartialNote,
} from '../../data/klaviyo/klaviyo-performance'
import { fieldLabel } from '../../data/labels/field-label'
import { figureColumn, textColumn } from '../rows/columns'
import { NoFigureMetricView, UnreadPayloadView } from '../rows/generic-data-view'
import { type RowsColumn, RowsTableCard } from '../rows/rows-table-card'
import type { SourceViewProps, TableOptions } from '../source-view-props'

const NAME_HEADERS: Readonly<Record<KlaviyoPerformanceView, string>> = { campaigns: 'Campaign', flows: 'Flow' }

/** "klaviyo.performance" */
export function KlaviyoPerformanceSource(props: SourceViewProps) {
  const { kind, title, source, data, totals, colorScale, changeColumns, shape } = props
  const performance = useMemo(() => extractKlaviyoPerformance(data), [data])
  // Comes before the metric check, so an unreadable payload is reported as such even when a single
  // figure was asked for.
  if (!performance) return <UnreadPayloadView {...props} />
  if (kind === 'metric') return <NoFigureMetricView title={title} source={source} />
  return <KlaviyoPerformanceTableView {...{ title, totals, colorScale, changeColumns, shape }} data={performance} />
}

type KlaviyoPerformanceTableViewProps = TableOptions & {
  readonly data: KlaviyoPerformance
  readonly totals: SourceViewProps['totals']
}

function KlaviyoPerformanceTableView({ data, ...table }: KlaviyoPerformanceTableViewProps) {
  const { view, currency, results } = data
  // Depends on the view and the currency alone, so new results with the same two keep the same
  // column objects.
  const columns = useMemo(() => klaviyoPerformanceColumns(view, currency), [view, currency])
  const notes = klaviyoPerformanceNotes(data)
  return (
    <RowsTableCard
      {...{ ...table, columns }}
      rows={results}
      readerSorts
      emptyText={`No ${view} in this range.`}
      below={notes.length > 0 && <ChartCaption>{notes.join(' ')}</ChartCaption>}
    />
  )
}

function klaviyoPerformanceColumns(
  view: KlaviyoPerformanceView,
  currency: string | null,
): RowsColumn<KlaviyoPerformanceRow>[] {
  // Takes the key first and returns the formatter for that column. `conversion_value` is printed
  // as money in the payload's currency, which may be null; the other figures are plain numbers.
  const format = (key: KlaviyoPerformanceFigure) => (value: number) =>
    key === 'conversion_value' ? formatMoneyMetric(value, currency) : formatMetricValue(value)
  return [
    textColumn('name', NAME_HEADERS[view], ({ name }) => name),
    ...KLAVIYO_PERFORMANCE_FIGURES.map((key) =>
      figureColumn<KlaviyoPerformanceRow>(key, fieldLabel(key), (row) => row[key], format(key)),
    ),
  ]
}

/**
 * The notes are independent and can appear together, joined into one caption in this order. Data
 * that is incomplete but gives no reason adds no partial note.
 */
function klaviyoPerformanceNotes(data: KlaviyoPerformance): string[] {
  const { complete, partialReason, revenueAvailable, channel } = data
  return [
    ...(!complete && partialReason ? [klaviyoPerformancePartialNote(partialReason)] : []),
    ...(revenueAvailable ? [] : ['Klaviyo reported no revenue for these messages.']),
    ...(channel === 'sms' ? ['Text messages have no opens.'] : []),
  ]
}
