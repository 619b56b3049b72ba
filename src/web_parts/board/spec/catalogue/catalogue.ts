import type { A2uiComponentName } from './component-schema'

/** The form of the data that the server is asked for. */
type A2uiBindKind = 'metric' | 'trend' | 'bar' | 'pie' | 'table'

type CatalogueEntry = {
  /** "data" reads an entry of the board's sources. */
  readonly role: 'layout' | 'text' | 'data' | 'card' | 'form'
  /** `null`: the kind asks for nothing by itself. Kinds that share one can share a read. */
  readonly bindKind: A2uiBindKind | null
  /** The columns of a card whose node names no width: as many as its content needs. */
  readonly span: number
  /** A chart that answers a question of its own never stands in for another one, nor another one for it. */
  readonly isStandalone: boolean
  /** Whether `groupBy` names a column. Charts over time group by a bucket, which is none. */
  readonly groupsByColumn: boolean
  /** The only sources that the kind reads. Without it, the kind itself names none. */
  readonly allowedSources?: readonly string[]
}

/** The kinds of components, in the order in which an author is told of them. */
export const A2UI_CATALOG: Readonly<Record<A2uiComponentName, CatalogueEntry>> = {
  Column: { role: 'layout', bindKind: null, span: 12, isStandalone: false, groupsByColumn: false },
  Row: { role: 'layout', bindKind: null, span: 12, isStandalone: false, groupsByColumn: false },
  Section: { role: 'layout', bindKind: null, span: 12, isStandalone: false, groupsByColumn: false },
  Text: { role: 'text', bindKind: null, span: 12, isStandalone: false, groupsByColumn: false },
  MetricCard: { role: 'data', bindKind: 'metric', span: 4, isStandalone: false, groupsByColumn: false },
  DeltaBadge: { role: 'data', bindKind: 'metric', span: 4, isStandalone: false, groupsByColumn: false },
  TrendChart: { role: 'data', bindKind: 'trend', span: 6, isStandalone: false, groupsByColumn: false },
  Sparkline: { role: 'data', bindKind: 'trend', span: 4, isStandalone: false, groupsByColumn: false },
  AreaChart: { role: 'data', bindKind: 'trend', span: 6, isStandalone: false, groupsByColumn: false },
  BarChart: { role: 'data', bindKind: 'bar', span: 6, isStandalone: false, groupsByColumn: true },
  GroupedBarChart: { role: 'data', bindKind: 'bar', span: 12, isStandalone: false, groupsByColumn: true },
  LineChart: { role: 'data', bindKind: 'bar', span: 12, isStandalone: true, groupsByColumn: true },
  StackedBarChart: { role: 'data', bindKind: 'bar', span: 12, isStandalone: true, groupsByColumn: true },
  // Nearly square, or the cloud looks wider than it is.
  ScatterChart: { role: 'data', bindKind: 'bar', span: 6, isStandalone: true, groupsByColumn: true },
  FunnelChart: { role: 'data', bindKind: 'table', span: 6, isStandalone: true, groupsByColumn: false },
  GeoMap: { role: 'data', bindKind: 'bar', span: 12, isStandalone: true, groupsByColumn: false },
  Heatmap: { role: 'data', bindKind: 'table', span: 12, isStandalone: true, groupsByColumn: false },
  Timeline: { role: 'data', bindKind: 'table', span: 12, isStandalone: true, groupsByColumn: false },
  PieChart: { role: 'data', bindKind: 'pie', span: 4, isStandalone: false, groupsByColumn: true },
  DonutChart: { role: 'data', bindKind: 'pie', span: 4, isStandalone: false, groupsByColumn: true },
  DataTable: { role: 'data', bindKind: 'table', span: 12, isStandalone: false, groupsByColumn: false },
  FindingsList: {
    role: 'data',
    bindKind: 'table',
    span: 12,
    isStandalone: false,
    groupsByColumn: false,
    allowedSources: ['agent.findings'],
  },
  // Asks for what the chart with one line for each store asks for.
  StoreCards: { role: 'data', bindKind: 'bar', span: 12, isStandalone: false, groupsByColumn: false },
  // The clients come with the answer that the Klaviyo figures read.
  KlaviyoClientCards: { role: 'data', bindKind: 'metric', span: 12, isStandalone: false, groupsByColumn: false },
  LeadershipBoard: { role: 'data', bindKind: 'table', span: 12, isStandalone: false, groupsByColumn: false },
  TalvrennCreativeBoard: { role: 'data', bindKind: 'table', span: 12, isStandalone: false, groupsByColumn: false },
  PodEconomicsCockpit: { role: 'data', bindKind: 'table', span: 12, isStandalone: false, groupsByColumn: false },
  DailyRevenueBoard: { role: 'data', bindKind: 'table', span: 12, isStandalone: false, groupsByColumn: false },
  ProgressBar: {
    role: 'data',
    bindKind: 'table',
    span: 12,
    isStandalone: false,
    groupsByColumn: false,
    allowedSources: ['harvest.capacity'],
  },
  NotesPanel: { role: 'card', bindKind: null, span: 6, isStandalone: false, groupsByColumn: false },
  CallBoard: { role: 'card', bindKind: null, span: 12, isStandalone: false, groupsByColumn: false },
  Insights: { role: 'card', bindKind: null, span: 6, isStandalone: false, groupsByColumn: false },
  ActionCard: { role: 'card', bindKind: null, span: 12, isStandalone: false, groupsByColumn: false },
  Button: { role: 'form', bindKind: null, span: 4, isStandalone: false, groupsByColumn: false },
  TextField: { role: 'form', bindKind: null, span: 6, isStandalone: false, groupsByColumn: false },
  ChoicePicker: { role: 'form', bindKind: null, span: 6, isStandalone: false, groupsByColumn: false },
  WeeklyGrid: { role: 'card', bindKind: null, span: 12, isStandalone: false, groupsByColumn: false },
  // Its grid reads its entry, over the grid's weeks.
  WeeklyGridRow: { role: 'data', bindKind: null, span: 12, isStandalone: false, groupsByColumn: false },
}

// The record above has exactly these keys.
export const A2UI_COMPONENT_NAMES = Object.keys(A2UI_CATALOG) as readonly A2uiComponentName[]

/** The kinds that can show a calculated figure. */
export const A2UI_DERIVED_BINDABLE: readonly A2uiComponentName[] = ['MetricCard']

export function isA2uiComponentName(name: string): name is A2uiComponentName {
  return Object.hasOwn(A2UI_CATALOG, name)
}
