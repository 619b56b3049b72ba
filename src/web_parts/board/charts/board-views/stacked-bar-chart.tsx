import { lazyComponent } from '../../../../renderer/shared/layout/lazy-component'
import type { BoundViewProps } from '../../spec/board-view'
import { DataView } from '../../views/data-view'
import { ChartLoading } from '../card/chart-loading'

const StackedBarChartView = lazyComponent(async () => (await import('../stacks/stacked-bar-chart')).StackedBarChartView)

/** With its legend. */
const STACKED_LOADING_HEIGHT = 210

export function BoardStackedBarChart({ node, title, source, params, data }: BoundViewProps<'StackedBarChart'>) {
  const { id, measures, mode, groupBy, seriesBy } = node
  return (
    <StackedBarChartView
      title={title}
      source={source}
      data={data}
      measures={measures}
      mode={mode}
      groupBy={groupBy}
      seriesBy={seriesBy}
      table={<DataView kind="table" title={title} source={source} params={params} data={data} tableId={id} />}
      fallback={<ChartLoading height={STACKED_LOADING_HEIGHT} />}
    />
  )
}
