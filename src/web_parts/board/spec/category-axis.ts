import type { A2uiComponent } from './catalogue/component-schema'

/** The column that a chart groups by. Charts over time group by a bucket, which is no column. */
export function a2uiCategoryAxis(node: A2uiComponent): string | undefined {
  switch (node.component) {
    case 'BarChart':
    case 'PieChart':
    case 'DonutChart':
    case 'GroupedBarChart':
    case 'LineChart':
    case 'ScatterChart':
    case 'StackedBarChart':
      return node.groupBy
    default:
      return undefined
  }
}
