import { DataView } from '../../views/data-view'
import type { BoundViewProps } from '../board-view'

export function BoardMetricCard({ node, title, source, params, data }: BoundViewProps<'MetricCard'>) {
  const { format, column, aggregate, compareColumn, measure } = node
  const figure = { format, column, aggregate, compareColumn, measure }
  return <DataView kind="metric" title={title} source={source} params={params} data={data} {...figure} />
}
