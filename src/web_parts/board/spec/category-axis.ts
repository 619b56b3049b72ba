import type { A2uiComponent, A2uiComponentName } from './catalogue/component-schema'

/** Whether `groupBy` names a column. Charts over time group by a bucket, which is none. */
const GROUPS_BY_COLUMN: Readonly<Record<A2uiComponentName, boolean>> = {
  Column: false,
  Row: false,
  Section: false,
  Text: false,
  MetricCard: false,
  DeltaBadge: false,
  TrendChart: false,
  Sparkline: false,
  AreaChart: false,
  BarChart: true,
  GroupedBarChart: true,
  LineChart: true,
  StackedBarChart: true,
  ScatterChart: true,
  FunnelChart: false,
  GeoMap: false,
  Heatmap: false,
  Timeline: false,
  PieChart: true,
  DonutChart: true,
  DataTable: false,
  FindingsList: false,
  StoreCards: false,
  KlaviyoClientCards: false,
  LeadershipBoard: false,
  TalvrennCreativeBoard: false,
  PodEconomicsCockpit: false,
  DailyRevenueBoard: false,
  ProgressBar: false,
  NotesPanel: false,
  CallBoard: false,
  Insights: false,
  ActionCard: false,
  Button: false,
  TextField: false,
  ChoicePicker: false,
  WeeklyGrid: false,
  WeeklyGridRow: false,
}

/** The column that a chart groups by. */
export function a2uiCategoryAxis(node: A2uiComponent): string | undefined {
  return GROUPS_BY_COLUMN[node.component] && 'groupBy' in node ? node.groupBy : undefined
}
