import type { DataViewKind } from '../contract/chart-fallback'
import type { A2uiComponentName } from './catalogue/component-schema'

const VIEW_KINDS: Partial<Readonly<Record<A2uiComponentName, DataViewKind>>> = {
  MetricCard: 'metric',
  TrendChart: 'trend',
  Sparkline: 'sparkline',
  AreaChart: 'area',
  BarChart: 'bar',
  PieChart: 'pie',
  DonutChart: 'donut',
  DataTable: 'table',
}

/** How `DataView` shows a component. Nothing for one that has a view of its own. */
export function a2uiDataViewKind(component: A2uiComponentName): DataViewKind | undefined {
  return VIEW_KINDS[component]
}
