/*
 * Picks how a card's data is drawn: a single figure, a chart, or a table of rows. DataView wraps
 * the drawing in the layout and tint providers and adds notes on whole weeks. DataViewDispatch
 * tries a figure first, then a chart, and falls back to rows, with a caption that says why the
 * chart is missing. A payload that binds as a tabular dataset goes to DatasetTableView, another
 * one to DataViewBody. The notes, the chart and the fallback cause each look at the same payload
 * separately, so their rules must stay in step.
 */
import { type ReactNode, useMemo } from 'react'
import { CardColumn } from '../charts/card/card-column'
import { ChartCaption, WeekNotes } from '../charts/card/card-notes'
import { ChartFootnotes } from '../charts/card/chart-footnotes'
import { ChartLoading } from '../charts/card/chart-loading'
import { DatasetNoticesMark } from '../charts/card/dataset-marks'
import { BarChartView } from '../charts/categories/bar-chart-view'
import { DonutChartView, PieChartView } from '../charts/categories/share-chart-views'
import { SparklineView } from '../charts/trends/sparkline-view'
import { TrendChartView } from '../charts/trends/trend-chart-view'
import {
  type ChartKind,
  chartFallbackCause,
  chartFallbackNoteText,
  type DataViewKind,
  shownAsTableNote,
} from '../contract/chart-fallback'
import { boundTabularDataset } from '../data/datasets/bound-tabular-dataset'
import { datasetWithoutTotalRows } from '../data/datasets/dataset-total-rows'
import { isOpenableLongEntriesNotice } from '../data/datasets/tabular-dataset'
import { isDatasetSourceId, isTabularSourceId, LIST_TASKS_SOURCE_ID } from '../data/datasets/tabular-sources'
import { payloadRowCount } from '../data/tables/payload-row-count'
import { extractQuickbooksMonthlyUnavailable } from '../series/books/monthly-pnl'
import { categoryAxisRefusalReason, chartMarkFor, normalizeCategorySeries } from '../series/categories/category-outcome'
import { normalizeTrendSeries, trendRefusalReason } from '../series/trends/normalize-trend-series'
import { trendCompareRequestFor, trendSeriesOptions } from '../series/trends/trend-compare-request'
import { wholeWeekNotes } from '../series/weeks/whole-weeks'
import { TableLayoutProvider } from '../tables/table-layout'
import { TableRowTintProvider } from '../tables/table-row-tint'
import { tableRowShapeRequest } from '../tables/use-shaped-table-rows'
import { DataNote } from './data-note'
import { DAILY_REVENUE_BOARD_SOURCE_ID, DailyRevenueBoard, DataViewBody, isShownAsTable } from './data-view-body'
import type { DataViewProps } from './data-view-props'
import { DatasetMetricView } from './datasets/dataset-metric-view'
import { DatasetTableView } from './datasets/dataset-table-view'

/**
 * These two lists steer wholeWeekNotesUnder, chartOf and fallbackOf alike. A kind in neither list,
 * such as metric or table, gets no chart.
 */
const CATEGORY_CHART_KINDS: readonly DataViewKind[] = ['bar', 'pie', 'donut']
const TREND_FAMILY_KINDS: readonly DataViewKind[] = ['trend', 'sparkline', 'area']

/** Shows what was read for a card, by the kind of view that the card asks for and by the data's source. */
export function DataView(props: DataViewProps) {
  const { title = '', source, data, layout, tableId, rowTintBy, changeColumns } = props
  const { notes, drawsChart } = wholeWeekNotesUnder(props)
  // This source skips the providers and the dispatcher, so layout, tint and week notes have no
  // effect on its board.
  if (source === DAILY_REVENUE_BOARD_SOURCE_ID) {
    return <DailyRevenueBoard title={title} data={data} fallback={<ChartLoading height={480} />} />
  }
  const view = (
    <TableLayoutProvider layout={layout} title={title} tableId={tableId}>
      <TableRowTintProvider rowTintBy={rowTintBy} changeColumns={changeColumns}>
        <DataViewDispatch {...props} />
      </TableRowTintProvider>
    </TableLayoutProvider>
  )
  if (notes.length === 0) return view
  // A drawn category chart takes the notes as footnotes. Otherwise they stand below the whole
  // card.
  if (drawsChart) return <ChartFootnotes lines={notes}>{view}</ChartFootnotes>
  return <CardColumn below={<WeekNotes notes={notes} />}>{view}</CardColumn>
}

type WholeWeekNotesRequest = Pick<
  DataViewProps,
  'kind' | 'source' | 'data' | 'params' | 'metric' | 'compare' | 'limit' | 'groupBy'
>

/** What a payload says of its weeks, as far as the view doesn't say it by itself. */
function wholeWeekNotesUnder(request: WholeWeekNotesRequest): {
  readonly notes: readonly string[]
  /** The notes then join the chart's footnotes. */
  readonly drawsChart: boolean
} {
  const { kind, source, data, params, metric, compare, limit, groupBy } = request
  const rowCount = limit === undefined ? null : payloadRowCount(data)
  // With a limit, an unknown row count is taken as not listing every row. A limit of 10 over 12
  // rows gives false, and over 8 rows true.
  const listsEveryRow = limit === undefined || (rowCount !== null && rowCount <= limit)
  const isTrend = TREND_FAMILY_KINDS.includes(kind)
  // Just a table or a chart over time can show each week as its own entry, and then only if no
  // limit cuts rows off.
  const notes = wholeWeekNotes(data, { drawsEveryWeek: (kind === 'table' || isTrend) && listsEveryRow })
  if (notes.length === 0) return { notes, drawsChart: false }
  if (CATEGORY_CHART_KINDS.includes(kind)) {
    // The series is built here just to learn whether the chart can be drawn. If it is null, rows
    // stand in for the chart and the notes go below them.
    return { notes, drawsChart: normalizeCategorySeries(source, data, metric, groupBy) !== null }
  }
  if (!isTrend) return { notes, drawsChart: false }
  // A sparkline never compares, so its request is null here as in chartOf. If the two differed,
  // notes could vanish for a chart that isn't drawn, or appear twice.
  const options = { ...trendSeriesOptions(kind === 'sparkline' ? null : trendCompareRequestFor(data, compare)), params }
  // A chart over time has them among its own footnotes.
  const isDrawn = normalizeTrendSeries(source, data, metric, options) !== null
  return { notes: isDrawn ? [] : notes, drawsChart: false }
}

function DataViewDispatch(props: DataViewProps) {
  const { kind, title = '', source, data, params, totals, limit, sortBy, order, rates } = props
  const bound = useMemo(() => boundTabularDataset(data), [data])
  // The memos keep these objects the same between renders, because DatasetTableView's own memos
  // depend on them. They also have to run before the early returns below, as hooks need a fixed
  // order.
  const shape = useMemo(() => tableRowShapeRequest(limit, sortBy, order, rates), [limit, sortBy, order, rates])
  // An empty list of totals becomes null, just like a missing one.
  const totalsRequest = useMemo(
    () => (totals?.length ? { columns: totals, source, data, params } : null),
    [totals, source, data, params],
  )
  const chart = chartOf(props)
  // A tabular source whose payload doesn't bind ends here with a message, even where chartOf found
  // something to draw.
  if (!bound && isTabularSourceId(source)) return <UnreadDataset title={title} source={source} />

  const notices = bound?.dataset.notices ?? []
  // The figure is worked out over rows without total rows. Otherwise a sum over 10, 20 and their
  // total of 30 would come to 60 and not 30.
  const added = datasetWithoutTotalRows(data)
  const figure = added && datasetFigure({ ...props, data: added }, added.dataset)
  // The two can't both be set: datasetFigure answers to the metric kind alone, and chartOf returns
  // null for it. All notices stay here, since no table is there to open long entries.
  if (figure || chart)
    return <CardColumn below={<DatasetNoticesMark notices={notices} />}>{figure ?? chart}</CardColumn>
  if (!bound) {
    const rows = <DataViewBody {...props} title={title} totals={totalsRequest} shape={shape} />
    // Books without months say so by themselves.
    if (kind === 'metric' || kind === 'table' || extractQuickbooksMonthlyUnavailable(data)) return rows
    // Past the check above, kind is narrowed to the chart kinds, which is what fallbackOf accepts.
    return <CardColumn below={<ChartFallbackNote {...fallbackOf(props, kind)} />}>{rows}</CardColumn>
  }
  const { columns, colorScale, changeColumns, rowGroups } = props
  // Tasks are handed on for the table kind alone, so a table that replaces a chart or a figure
  // gets no editable cells.
  const table = (
    <DatasetTableView
      {...{ title, kind, columns, colorScale, changeColumns, shape, rowGroups }}
      dataset={bound.dataset}
      totals={totalsRequest}
      listTasks={kind === 'table' ? bound.listTasks : undefined}
    />
  )
  // The table opens long entries by itself.
  const rest = <DatasetNoticesMark notices={notices.filter((notice) => !isOpenableLongEntriesNotice(notice))} />
  if (kind === 'metric' || kind === 'table' || kind === 'trend') return <CardColumn below={rest}>{table}</CardColumn>
  // The inner column keeps the reason for the missing chart next to the table, with the notices
  // after it.
  return (
    <CardColumn below={rest}>
      <CardColumn below={<ChartFallbackNote {...fallbackOf(props, kind)} />}>{table}</CardColumn>
    </CardColumn>
  )
}

/** The chart that a card asks for, or nothing where its data can't fill one. */
function chartOf(props: DataViewProps): ReactNode {
  const { kind, title = '', source, data, params, metric, groupBy, barLook, trendLayout } = props
  if (CATEGORY_CHART_KINDS.includes(kind)) {
    const series = normalizeCategorySeries(source, data, metric, groupBy, params)
    // Null sends DataViewDispatch on to the rows and their fallback note.
    if (!series) return null
    if (kind === 'bar') return <BarChartView title={title} series={series} look={barLook} />
    // Bars have returned already, so just pie and donut are left.
    const View = kind === 'pie' ? PieChartView : DonutChartView
    return <View title={title} series={series} />
  }
  if (!TREND_FAMILY_KINDS.includes(kind)) return null
  const compare = kind === 'sparkline' ? null : trendCompareRequestFor(data, props.compare)
  const series = normalizeTrendSeries(source, data, metric, { ...trendSeriesOptions(compare), params })
  if (!series) return null
  if (kind === 'sparkline') return <SparklineView title={title} series={series} />
  // An area chart takes a variant and ignores trendLayout, while a trend takes the layout. The
  // const keeps 'area' a literal type.
  const look = kind === 'area' ? ({ variant: 'area' } as const) : { layout: trendLayout }
  return <TrendChartView title={title} series={series} compare={compare} {...look} />
}

/**
 * Taken from what boundTabularDataset returns, less its null, so it follows any change there.
 */
type BoundDataset = NonNullable<ReturnType<typeof boundTabularDataset>>['dataset']

/** One figure out of a column. Without a column or an aggregation, the card shows the rows. */
function datasetFigure(props: DataViewProps, dataset: BoundDataset): ReactNode {
  const { kind, title = '', source, data, column, aggregate, format, compareColumn, compareSwitch } = props
  // With null, a metric card goes on to the table, where datasetViewNotes tells the reader that
  // every row is shown instead.
  if (kind !== 'metric' || column === undefined || aggregate === undefined) return null
  // A null compareSwitch turns into undefined, as the view's prop allows just 'on', 'off' or
  // undefined.
  return (
    <DatasetMetricView
      {...{ title, source, data, dataset, column, format, compareColumn }}
      aggregation={aggregate}
      compareSwitch={compareSwitch ?? undefined}
    />
  )
}

function UnreadDataset({ title, source }: { readonly title: string; readonly source: string }) {
  // An attached dataset can be attached again, while a List or a sheet is read anew when the
  // dashboard opens.
  const message = isDatasetSourceId(source)
    ? 'This dataset could not be read. Try attaching the file again, or pick a different one.'
    : `This ${source === LIST_TASKS_SOURCE_ID ? 'List' : 'sheet'} could not be read. Open the dashboard again to try once more.`
  return <DataNote title={title} message={message} />
}

type ChartFallbackNoteProps = {
  readonly kind: ChartKind
  readonly cause?: string | null
  /** What stands in for the chart is one figure, or a card of its own. */
  readonly isTable?: boolean
}

/** Says why there is no chart. */
function ChartFallbackNote({ kind, cause = null, isTable = true }: ChartFallbackNoteProps) {
  // The wording about a table would be untrue here, so the caption gives the cause by kind and
  // drops any specific one.
  if (!isTable) return <ChartCaption>{chartFallbackCause(kind)}</ChartCaption>
  // Without a specific cause, the general text for the kind is used.
  return <ChartCaption>{cause ? shownAsTableNote(cause) : chartFallbackNoteText(kind)}</ChartCaption>
}

function fallbackOf({ source, data, params, groupBy, metric }: DataViewProps, kind: ChartKind): ChartFallbackNoteProps {
  // Each family has its own refusal check. For charts over time, a trend is judged as bars, an
  // area or a sparkline as lines.
  const cause = CATEGORY_CHART_KINDS.includes(kind)
    ? categoryAxisRefusalReason(source, data, groupBy, metric, chartMarkFor(kind))
    : trendRefusalReason({ source, data, params }, metric, kind === 'trend' ? 'bars' : 'lines')
  return { kind, cause, isTable: isShownAsTable(source) }
}
