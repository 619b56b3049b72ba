import { BarChartView } from '../charts/categories/bar-chart-view'
import { DonutChartView, PieChartView } from '../charts/categories/share-chart-views'
import { SparklineView } from '../charts/trends/sparkline-view'
import { TrendChartView } from '../charts/trends/trend-chart-view'
import { normalizeCategorySeries } from '../series/categories/category-outcome'
import { normalizeTrendSeries } from '../series/trends/normalize-trend-series'
import { trendCompareRequestFor, trendSeriesOptions } from '../series/trends/trend-compare-request'
import { TableLayoutProvider } from '../tables/table-layout'
import { TableRowTintProvider } from '../tables/table-row-tint'
import { DataViewBody } from './data-view-body'
import type { DataViewProps } from './data-view-props'

/** Shows what was read for a card, by the kind of view that the card asks for and by the data's source. */
export function DataView(props: DataViewProps) {
  const { layout, title, tableId, rowTintBy, changeColumns } = props
  return (
    <TableLayoutProvider layout={layout} title={title} tableId={tableId}>
      <TableRowTintProvider rowTintBy={rowTintBy} changeColumns={changeColumns}>
        <ViewOfKind {...props} />
      </TableRowTintProvider>
    </TableLayoutProvider>
  )
}

function ViewOfKind(props: DataViewProps) {
  switch (props.kind) {
    case 'bar':
    case 'pie':
    case 'donut':
      return <CategoryView {...props} />
    case 'trend':
    case 'area':
    case 'sparkline':
      return <TrendView {...props} />
    default:
      return <DataViewBody {...props} />
  }
}

function CategoryView(props: DataViewProps) {
  const { kind, title = '', source, data, metric, groupBy, barLook } = props
  const series = normalizeCategorySeries(source, data, metric, groupBy)
  if (!series) return <DataViewBody {...props} />
  if (kind === 'bar') return <BarChartView title={title} series={series} look={barLook} />
  const View = kind === 'pie' ? PieChartView : DonutChartView
  return <View title={title} series={series} />
}

function TrendView(props: DataViewProps) {
  const { kind, title = '', source, data, metric, trendLayout } = props
  const compare = kind === 'sparkline' ? null : trendCompareRequestFor(data, props.compare)
  const series = normalizeTrendSeries(source, data, metric, trendSeriesOptions(compare))
  if (!series) return <DataViewBody {...props} />
  if (kind === 'sparkline') return <SparklineView title={title} series={series} />
  const variant = kind === 'area' ? 'area' : 'bars'
  return <TrendChartView title={title} series={series} variant={variant} compare={compare} layout={trendLayout} />
}
