import type { A2uiComponentName } from './component-schema'

type CatalogueEntry = {
  /** "data" reads an entry of the board's sources. */
  readonly role: 'layout' | 'text' | 'data' | 'card' | 'form'
  /** The only sources that the kind reads. Without it, the kind itself names none. */
  readonly allowedSources?: readonly string[]
}

/** The kinds of components, in the order in which an author is told of them. */
export const A2UI_CATALOG: Readonly<Record<A2uiComponentName, CatalogueEntry>> = {
  Column: { role: 'layout' },
  Row: { role: 'layout' },
  Section: { role: 'layout' },
  Text: { role: 'text' },
  MetricCard: { role: 'data' },
  DeltaBadge: { role: 'data' },
  TrendChart: { role: 'data' },
  Sparkline: { role: 'data' },
  AreaChart: { role: 'data' },
  BarChart: { role: 'data' },
  GroupedBarChart: { role: 'data' },
  LineChart: { role: 'data' },
  StackedBarChart: { role: 'data' },
  ScatterChart: { role: 'data' },
  FunnelChart: { role: 'data' },
  GeoMap: { role: 'data' },
  Heatmap: { role: 'data' },
  Timeline: { role: 'data' },
  PieChart: { role: 'data' },
  DonutChart: { role: 'data' },
  DataTable: { role: 'data' },
  FindingsList: { role: 'data', allowedSources: ['agent.findings'] },
  StoreCards: { role: 'data' },
  KlaviyoClientCards: { role: 'data' },
  LeadershipBoard: { role: 'data' },
  TalvrennCreativeBoard: { role: 'data' },
  PodEconomicsCockpit: { role: 'data' },
  DailyRevenueBoard: { role: 'data' },
  ProgressBar: { role: 'data', allowedSources: ['harvest.capacity'] },
  NotesPanel: { role: 'card' },
  CallBoard: { role: 'card' },
  Insights: { role: 'card' },
  ActionCard: { role: 'card' },
  Button: { role: 'form' },
  TextField: { role: 'form' },
  ChoicePicker: { role: 'form' },
  WeeklyGrid: { role: 'card' },
  WeeklyGridRow: { role: 'data' },
}

// The record above has exactly these keys.
export const A2UI_COMPONENT_NAMES = Object.keys(A2UI_CATALOG) as readonly A2uiComponentName[]

/** The kinds that can show a calculated figure. */
export const A2UI_DERIVED_BINDABLE: readonly A2uiComponentName[] = ['MetricCard']

export function isA2uiComponentName(name: string): name is A2uiComponentName {
  return Object.hasOwn(A2UI_CATALOG, name)
}
