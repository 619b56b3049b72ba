import type { A2uiComponent, A2uiComponentName } from './component-schema'
import type { A2uiWidth } from './shared-properties'

export const A2UI_GRID_COLUMNS = 12

/** The columns of a card whose node names no width: as many as its content needs. */
const DEFAULT_SPAN: Readonly<Record<A2uiComponentName, number>> = {
  Column: 12,
  Row: 12,
  Section: 12,
  Text: 12,
  MetricCard: 4,
  DeltaBadge: 4,
  TrendChart: 6,
  Sparkline: 4,
  AreaChart: 6,
  BarChart: 6,
  GroupedBarChart: 12,
  LineChart: 12,
  StackedBarChart: 12,
  ScatterChart: 6, // Nearly square, or the cloud looks wider than it is.
  FunnelChart: 6,
  GeoMap: 12,
  Heatmap: 12,
  Timeline: 12,
  PieChart: 4,
  DonutChart: 4,
  DataTable: 12,
  FindingsList: 12,
  StoreCards: 12,
  KlaviyoClientCards: 12,
  LeadershipBoard: 12,
  TalvrennCreativeBoard: 12,
  PodEconomicsCockpit: 12,
  DailyRevenueBoard: 12,
  ProgressBar: 12,
  NotesPanel: 6,
  CallBoard: 12,
  Insights: 6,
  ActionCard: 12,
  Button: 4,
  TextField: 6,
  ChoicePicker: 6,
  WeeklyGrid: 12,
  WeeklyGridRow: 12,
}

const WIDTH_SPANS: Readonly<Record<A2uiWidth, number>> = {
  quarter: 3,
  third: 4,
  half: 6,
  'two-thirds': 8,
  'three-quarters': 9,
  full: 12,
}

/** Undefined for a hint that nobody knows. */
export function spanFromWidthHint(width: string): number | undefined {
  return Object.hasOwn(WIDTH_SPANS, width) ? WIDTH_SPANS[width as A2uiWidth] : undefined // It is one of its keys.
}

export function isBlockSpan(span: number): boolean {
  return Object.values(WIDTH_SPANS).includes(span)
}

export function hasWidth(node: A2uiComponent): boolean {
  return 'width' in node && node.width !== undefined
}

export function resolveA2uiSpan(node: A2uiComponent): number {
  return 'width' in node && node.width ? WIDTH_SPANS[node.width] : DEFAULT_SPAN[node.component]
}
