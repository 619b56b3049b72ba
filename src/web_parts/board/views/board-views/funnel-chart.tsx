/*
 * Draws a funnel from the node's steps, and gives the chart a table of the same data as its
 * fallback.
 */
import type { BoundViewProps } from '../../spec/board-view'
import { DataView } from '../data-view'
import { FunnelChartView } from '../findings/funnel-chart-view'

export function BoardFunnelChart({ node, title, source, params, data }: BoundViewProps<'FunnelChart'>) {
  const entry = { title, source, data }
  const table = <DataView {...entry} kind="table" params={params} tableId={node.id} />
  return <FunnelChartView {...entry} steps={node.steps} fallback={table} />
}
