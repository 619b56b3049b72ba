/*
 * Passes a node's measures, mode and groupings to the stacked chart, with a table of the same
 * data. The chart is imported directly, so no loading card is needed here.
 */
import type { BoundViewProps } from '../../spec/board-view'
import { DataView } from '../../views/data-view'
import { StackedChartView } from '../stacks/stacked-chart-view'

export function BoardStackedBarChart({ node, title, source, params, data }: BoundViewProps<'StackedBarChart'>) {
  const { id, measures, mode, groupBy, seriesBy } = node
  return (
    <StackedChartView
      title={title}
      source={source}
      data={data}
      measures={measures}
      mode={mode}
      groupBy={groupBy}
      seriesBy={seriesBy}
      table={<DataView kind="table" title={title} source={source} params={params} data={data} tableId={id} />}
    />
  )
}
