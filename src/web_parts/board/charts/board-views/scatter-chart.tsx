/*
 * Draws a board's scatter chart from a module that is imported on demand, with a loading card of
 * fixed height as its fallback. The chart also gets a table of the same data, source and
 * parameters, under the node's own id.
 */
import { lazyComponent } from '../../../../renderer/shared/layout/lazy-component'
import type { BoundViewProps } from '../../spec/board-view'
import { DataView } from '../../views/data-view'
import { ChartLoading } from '../card/chart-loading'

const ScatterChartView = lazyComponent(async () => (await import('../scatter/scatter-chart')).ScatterChartView)

/** With the names of its axes. */
const SCATTER_LOADING_HEIGHT = 214

export function BoardScatterChart({ node, title, source, params, data }: BoundViewProps<'ScatterChart'>) {
  const { id, measures, groupBy } = node
  return (
    <ScatterChartView
      title={title}
      source={source}
      data={data}
      measures={measures}
      groupBy={groupBy}
      table={<DataView kind="table" title={title} source={source} params={params} data={data} tableId={id} />}
      fallback={<ChartLoading height={SCATTER_LOADING_HEIGHT} />}
    />
  )
}
