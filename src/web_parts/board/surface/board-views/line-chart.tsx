import { LineChartView } from '../../charts/lines/line-chart-view'
import { DataView } from '../../views/data-view'
import type { BoundViewProps } from '../board-view'

export function BoardLineChart({ node, title, source, params, data }: BoundViewProps<'LineChart'>) {
  const { id, measures, groupBy, formats } = node
  const entry = { title, source, data }
  const table = <DataView {...entry} kind="table" params={params} tableId={id} />
  return <LineChartView {...entry} measures={measures} groupBy={groupBy} formats={formats} fallback={table} />
}
