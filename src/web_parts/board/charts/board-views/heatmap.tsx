/*
 * Draws a board's heatmap from a module that is imported on demand, with a loading card as its
 * fallback and a table of the same data passed along.
 */
import { lazyComponent } from '../../../../renderer/shared/layout/lazy-component'
import type { BoundViewProps } from '../../spec/board-view'
import { DataView } from '../../views/data-view'
import { ChartLoading } from '../card/chart-loading'
import { HEATMAP_CELL_HEIGHT, heatmapChartHeight } from '../heatmap/heatmap-size'

const HeatmapChartView = lazyComponent(async () => (await import('../heatmap/heatmap-chart')).HeatmapChartView)

const HEATMAP_LOADING_ROWS = 6

export function BoardHeatmap({ node, title, source, params, data }: BoundViewProps<'Heatmap'>) {
  const { id, metric, rowBy, columnBy } = node
  return (
    <HeatmapChartView
      title={title}
      data={data}
      metric={metric}
      rowBy={rowBy}
      columnBy={columnBy}
      table={<DataView kind="table" title={title} source={source} params={params} data={data} tableId={id} />}
      fallback={<HeatmapChartLoading />}
    />
  )
}

function HeatmapChartLoading() {
  // The sizes come from a module apart from the chart's, so this height is known before the chart
  // has loaded: that of six rows.
  return <ChartLoading height={heatmapChartHeight(HEATMAP_LOADING_ROWS, HEATMAP_CELL_HEIGHT)} />
}
