import { A2UI_COMPONENT_NAMES } from './catalogue'
import type { A2uiComponentName } from './component-schema'

/** The form of the data that the server is asked for. */
export type A2uiBindKind = 'metric' | 'trend' | 'bar' | 'pie' | 'table'

/** `null`: the kind asks for nothing by itself. Kinds that share one can share a read. */
export const A2UI_BIND_KINDS: Readonly<Record<A2uiComponentName, A2uiBindKind | null>> = {
  Column: null,
  Row: null,
  Section: null,
  Text: null,
  MetricCard: 'metric',
  DeltaBadge: 'metric',
  TrendChart: 'trend',
  Sparkline: 'trend',
  AreaChart: 'trend',
  BarChart: 'bar',
  GroupedBarChart: 'bar',
  LineChart: 'bar',
  StackedBarChart: 'bar',
  ScatterChart: 'bar',
  FunnelChart: 'table',
  GeoMap: 'bar',
  Heatmap: 'table',
  Timeline: 'table',
  PieChart: 'pie',
  DonutChart: 'pie',
  DataTable: 'table',
  FindingsList: 'table',
  StoreCards: 'bar', // The request of the chart with one line for each store.
  KlaviyoClientCards: 'metric', // The clients come with the answer that the Klaviyo figures read.
  LeadershipBoard: 'table',
  TalvrennCreativeBoard: 'table',
  PodEconomicsCockpit: 'table',
  DailyRevenueBoard: 'table',
  ProgressBar: 'table',
  NotesPanel: null,
  CallBoard: null,
  Insights: null,
  ActionCard: null,
  Button: null,
  TextField: null,
  ChoicePicker: null,
  WeeklyGrid: null,
  WeeklyGridRow: null, // Its grid reads it, over the grid's weeks.
}

/** A chart that answers a question of its own never stands in for another one, nor another one for it. */
const IS_STANDALONE: Readonly<Record<A2uiComponentName, boolean>> = {
  Column: false,
  Row: false,
  Section: false,
  Text: false,
  MetricCard: false,
  DeltaBadge: false,
  TrendChart: false,
  Sparkline: false,
  AreaChart: false,
  BarChart: false,
  GroupedBarChart: false,
  LineChart: true,
  StackedBarChart: true,
  ScatterChart: true,
  FunnelChart: true,
  GeoMap: true,
  Heatmap: true,
  Timeline: true,
  PieChart: false,
  DonutChart: false,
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

export const A2UI_STANDALONE_DRAWINGS = A2UI_COMPONENT_NAMES.filter((component) => IS_STANDALONE[component])
