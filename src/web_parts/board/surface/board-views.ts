/*
 * Ties every kind of component to the view that draws it and to what that view needs from the
 * renderer. The type of the table demands a row for each name in the catalogue, so a new kind
 * doesn't compile until it has one. `entry` and `node` build the rows, `boardViewOf` looks one up
 * for a node, and `preloadViewsOf` gets the code for a list of nodes before they are rendered.
 */
import { type LazyComponent, lazyComponent } from '../../../renderer/shared/layout/lazy-component'
import type { BoardViewProps, BoundViewProps } from '../spec/board-view'
import type { A2uiComponent, A2uiComponentName } from '../spec/catalogue/component-schema'

/**
 * `draws` tells the renderer which props to pass, and `Kind` ties those props to the component of
 * the row. Only the first two cases have a `View`, which is what `boardViewOf` tests for.
 */
type BoardView<Kind extends A2uiComponentName> =
  /** Renders once its entry was read. */
  | { readonly draws: 'entry'; readonly View: LazyComponent<BoundViewProps<Kind>> }
  /** Reads no entry, or finds its own. */
  | { readonly draws: 'node'; readonly View: LazyComponent<BoardViewProps<Kind>> }
  /** The renderer lays them out by itself. */
  | { readonly draws: 'children' | 'nothing' }

/**
 * Shared by the rows whose charts can stand in for each other. They spell out their kind in
 * `entry<...>` because the loaded component takes a union of kinds and doesn't point to one. As a
 * `const` it must stay above the table, which reads it while the module loads.
 */
const variantChart = async () => (await import('./board-views/variant-chart')).BoardVariantChart

/** What renders each kind of component. To change a view, edit the file that its row loads. */
const BOARD_VIEWS: { readonly [Kind in A2uiComponentName]: BoardView<Kind> } = {
  Column: { draws: 'children' },
  Row: { draws: 'children' },
  Section: { draws: 'children' },
  Text: node(async () => (await import('./board-views/text')).BoardText),
  MetricCard: entry(async () => (await import('./board-views/metric-card')).BoardMetricCard),
  DeltaBadge: entry(async () => (await import('./board-views/delta-badge')).BoardDeltaBadge),
  TrendChart: entry<'TrendChart'>(variantChart),
  Sparkline: entry<'Sparkline'>(variantChart),
  AreaChart: entry<'AreaChart'>(variantChart),
  BarChart: entry<'BarChart'>(variantChart),
  GroupedBarChart: entry<'GroupedBarChart'>(variantChart),
  LineChart: entry(async () => (await import('./board-views/line-chart')).BoardLineChart),
  StackedBarChart: entry(async () => (await import('../charts/board-views/stacked-bar-chart')).BoardStackedBarChart),
  ScatterChart: entry(async () => (await import('../charts/board-views/scatter-chart')).BoardScatterChart),
  FunnelChart: entry(async () => (await import('../views/board-views/funnel-chart')).BoardFunnelChart),
  GeoMap: entry(async () => (await import('../charts/board-views/geo-map')).BoardGeoMap),
  Heatmap: entry(async () => (await import('../charts/board-views/heatmap')).BoardHeatmap),
  Timeline: entry(async () => (await import('../charts/board-views/timeline')).BoardTimeline),
  PieChart: entry<'PieChart'>(variantChart),
  DonutChart: entry<'DonutChart'>(variantChart),
  DataTable: entry<'DataTable'>(variantChart),
  FindingsList: entry(async () => (await import('../views/board-views/findings-list')).BoardFindingsList),
  StoreCards: entry(async () => (await import('../blocks/board-views/store-cards')).BoardStoreCards),
  KlaviyoClientCards: entry(
    async () => (await import('../blocks/board-views/klaviyo-client-cards')).BoardKlaviyoClientCards,
  ),
  LeadershipBoard: entry(async () => (await import('../leadership/board-views/leadership-board')).BoardLeadershipBoard),
  TalvrennCreativeBoard: entry(
    async () => (await import('../cockpits/board-views/talvrenn-creative-board')).BoardTalvrennCreativeBoard,
  ),
  PodEconomicsCockpit: entry(
    async () => (await import('../cockpits/pod-economics/a2ui-pod-economics-board')).A2uiPodEconomicsBoard,
  ),
  DailyRevenueBoard: entry(async () => (await import('../leadership/daily-revenue-board')).A2uiDailyRevenueBoard),
  ProgressBar: entry(async () => (await import('../blocks/capacity-progress')).A2uiProgressBar),
  NotesPanel: node(async () => (await import('../blocks/board-views/notes-panel')).BoardNotesPanel),
  CallBoard: node(async () => (await import('./board-views/call-board')).BoardCallBoard),
  Insights: node(async () => (await import('../blocks/board-views/insights')).BoardInsights),
  ActionCard: node(async () => (await import('../charts/board-views/action-card')).BoardActionCard),
  Button: node(async () => (await import('../blocks/forms/form-controls')).A2uiButton),
  TextField: node(async () => (await import('../blocks/forms/form-controls')).A2uiTextField),
  ChoicePicker: node(async () => (await import('../blocks/forms/form-controls')).A2uiChoicePicker),
  WeeklyGrid: node(async () => (await import('../blocks/board-views/weekly-grid')).BoardWeeklyGrid),
  WeeklyGridRow: { draws: 'nothing' }, // Its grid has a line for it.
}

type AnyView = Extract<BoardView<A2uiComponentName>, { readonly View: unknown }>

/** Nothing for a component that the renderer lays out by itself. */
export function boardViewOf(node: A2uiComponent): AnyView | null {
  // No check for a missing row is needed, since the table's type covers every component name.
  const view = BOARD_VIEWS[node.component]
  // A `Column` has no `View` and gives `null`; a `Text` gives its row with `draws: 'node'`. The
  // cast drops the link between row and kind, so a caller has to go by `draws` and pass the same
  // node that it looked up.
  return 'View' in view ? (view as AnyView) : null // The row of a node's own kind takes that node.
}

/** Never rejects: a view that can't be loaded says so when it renders. */
export async function preloadViewsOf(components: readonly A2uiComponent[]): Promise<void> {
  // Nodes without a view add an empty array, which `flatMap` drops. The set works by identity, as
  // each row is built once: three metric cards and a column lead to one preload.
  const views = new Set(components.flatMap((node) => boardViewOf(node)?.View ?? []))
  // `Promise.all` rejects as soon as one promise does, so the rule above rests on `preload`
  // resolving even after a failed load.
  await Promise.all([...views].map((view) => view.preload()))
}

/**
 * Has to stay a function declaration: the table above calls it while the module loads, and a
 * `const` down here couldn't be read yet. `as const` keeps `draws` a literal, so that the row fits
 * one case of `BoardView`.
 */
function entry<Kind extends A2uiComponentName>(load: () => Promise<(props: BoundViewProps<Kind>) => React.ReactNode>) {
  return { draws: 'entry', View: lazyComponent<BoundViewProps<Kind>>(load) } as const
}

/**
 * Differs from `entry` in the props it promises to the view. Moving a row from one to the other
 * changes what the view receives, so the view's own props must change with it.
 */
function node<Kind extends A2uiComponentName>(load: () => Promise<(props: BoardViewProps<Kind>) => React.ReactNode>) {
  return { draws: 'node', View: lazyComponent<BoardViewProps<Kind>>(load) } as const
}
