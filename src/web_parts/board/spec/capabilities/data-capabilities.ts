/*
 * Works out, for each component, which sources it can draw and under what conditions. A table of
 * declarations says what the drawing itself can handle, and the catalogue says whether the
 * component takes data and from which sources. `resolveCapability` merges the two into one record
 * with the defaults filled in, once per component as the module loads. `a2uiFeedAdmits` then
 * answers for a single source from the merged feed. The refusal texts come from running the real
 * split reader on small made-up reports, so they read as they do on a card.
 */
import type { DataViewKind } from '../../contract/chart-fallback'
import { TABULAR_SOURCE_IDS } from '../../data/datasets/tabular-sources'
import { A2UI_STORE_SOURCES } from '../../data/registry/source-follows'
import { SOURCE_REGISTRY } from '../../data/registry/source-registry'
import { NON_CATEGORICAL_SOURCES } from '../../data/sources/non-categorical-sources'
import { PROFIT_AND_LOSS_FEED_PRECONDITIONS } from '../../data/totals/component-capabilities'
import { MULTI_MEASURE_PAYLOAD_SOURCES, SINGLE_MEASURE_ONLY_SOURCES } from '../../series/measures/multi-measure-sources'
import { normalizeSplitSeries } from '../../series/splits/split-series'
import { isTrendPlottableSource } from '../../series/trends/normalize-trend-series'
import { A2UI_CATALOG, A2UI_COMPONENT_NAMES } from '../catalogue/catalogue'
import type { A2uiComponentName } from '../catalogue/component-schema'
import { a2uiDataViewKind } from '../data-view-kinds'

/** Which sources each kind of component can draw, and how. */

type Precondition = { readonly source: string; readonly param: string; readonly requiredValue: string }

/**
 * What a component says of itself, before the catalogue has its say. With neither
 * `excludedSources` nor `drawableSources`, the catalogue alone decides the feed.
 */
type CapabilityDeclaration = {
  /** How many measures it draws. */
  readonly series: 'none' | 'single' | 'multi-measure'
  /** It takes every other source. */
  readonly excludedSources?: readonly string[]
  /** The only ones that it takes. */
  readonly drawableSources?: readonly string[]
  /** What it says of data that it can't draw. */
  readonly refusals?: readonly string[]
  /** It draws the source only when the param has this value. */
  readonly preconditions?: readonly Precondition[]
  /** What becomes of a source outside the catalogue's list. */
  readonly offList?: OffList
  /** It shows the rows themselves. */
  readonly table?: 'rows'
  /** The sources whose figure is worked out of a column that the card names. */
  readonly figureFromColumn?: readonly string[]
  /** The sources that it would have to misread. */
  readonly refusedSources?: readonly string[]
}

/**
 * 'rejected' is the default for a data component whose catalogue entry lists its sources. Without
 * such a list no source can be off it, hence 'not-applicable'.
 */
type OffList = 'rejected' | 'not-applicable'

/**
 * 'some-sources' may hold an empty list, which admits nothing. It isn't the same as 'no-data',
 * which means that the component's role in the catalogue is not to show data.
 */
export type A2uiFeed =
  | { readonly kind: 'no-data' }
  | { readonly kind: 'every-source' }
  | { readonly kind: 'every-source-except'; readonly excluded: readonly string[] }
  | { readonly kind: 'some-sources'; readonly sources: readonly string[] }

/**
 * A declaration after the merge: lists default to empty and `table` to null, so readers needn't
 * test for them. Only `refusedSources` can be absent.
 */
export type A2uiDataCapability = {
  readonly component: A2uiComponentName
  readonly feed: A2uiFeed
  readonly viewKind: DataViewKind | undefined
  readonly series: CapabilityDeclaration['series']
  readonly refusals: readonly string[]
  readonly preconditions: readonly Precondition[]
  readonly offList: OffList
  readonly table: 'rows' | null
  readonly figureFromColumn: readonly string[]
  readonly refusedSources?: readonly string[]
}

/**
 * The candidates come from the registry, so a new source joins these charts as soon as
 * `isTrendPlottableSource` accepts it.
 */
const overTime: CapabilityDeclaration = {
  series: 'single',
  drawableSources: Object.keys(SOURCE_REGISTRY).filter(isTrendPlottableSource),
  preconditions: PROFIT_AND_LOSS_FEED_PRECONDITIONS,
}
const byCategory: CapabilityDeclaration = { series: 'single', excludedSources: [...NON_CATEGORICAL_SOURCES] }
/**
 * Starts from the sources that don't split into categories, but lets back in those whose payload
 * carries several measures. Sources with a single measure are then shut out, and are also named in
 * `refusedSources`, so that they can be told apart from the other exclusions.
 */
const severalMeasures: CapabilityDeclaration = {
  series: 'multi-measure',
  excludedSources: [
    ...[...NON_CATEGORICAL_SOURCES].filter((source) => !MULTI_MEASURE_PAYLOAD_SOURCES.includes(source)),
    ...SINGLE_MEASURE_ONLY_SOURCES,
  ],
  refusedSources: [...SINGLE_MEASURE_ONLY_SOURCES],
}
/**
 * Runs at load, which works because `splitRefusalOf` is a hoisted function that uses imports only.
 * A sample that the reader accepts gives null and drops out of the list.
 */
const splitRefusals = [splitRefusalOf('bounceRate', 2), splitRefusalOf('sessions', 3)].filter((text) => text !== null)
const only = (...drawableSources: string[]): CapabilityDeclaration => ({ series: 'none', drawableSources })

/** `null`: it draws no data, or whatever its source sends. */
const A2UI_DATA_CAPABILITY_DECLARATIONS: Readonly<Record<A2uiComponentName, CapabilityDeclaration | null>> = {
  MetricCard: { series: 'none', figureFromColumn: TABULAR_SOURCE_IDS },
  DataTable: { series: 'none', table: 'rows' },
  // The books know no earlier period.
  DeltaBadge: { series: 'none', excludedSources: ['quickbooks.report'] },
  TrendChart: overTime,
  Sparkline: overTime,
  AreaChart: { ...overTime, refusals: splitRefusals },
  BarChart: byCategory,
  PieChart: byCategory,
  DonutChart: byCategory,
  GroupedBarChart: severalMeasures,
  LineChart: severalMeasures,
  StackedBarChart: { ...severalMeasures, refusals: splitRefusals },
  ScatterChart: severalMeasures,
  FunnelChart: only('shopify.analytics'),
  GeoMap: only('ga4.report'),
  Heatmap: only(...TABULAR_SOURCE_IDS),
  Timeline: only(...TABULAR_SOURCE_IDS),
  StoreCards: only('shopify.orders'),
  KlaviyoClientCards: only('klaviyo.revenue'),
  LeadershipBoard: only('agency.leadership_board'),
  TalvrennCreativeBoard: only('zarn.talvrenn_creative_board'),
  PodEconomicsCockpit: only('zarn.pod_economics_cockpit'),
  DailyRevenueBoard: only('stripe.daily_revenue_board'),
  Column: null,
  Row: null,
  Section: null,
  Text: null,
  FindingsList: null,
  ProgressBar: null,
  NotesPanel: null,
  CallBoard: null,
  Insights: null,
  ActionCard: null,
  Button: null,
  TextField: null,
  ChoicePicker: null,
  WeeklyGrid: null,
  WeeklyGridRow: null,
}

/**
 * Has to stay below the declarations: they are a `const`, and resolving reads them at once.
 */
export const A2UI_DATA_CAPABILITIES: readonly A2uiDataCapability[] = A2UI_COMPONENT_NAMES.map(resolveCapability)

export function a2uiDataCapability(component: A2uiComponentName): A2uiDataCapability {
  return A2UI_DATA_CAPABILITIES.find((capability) => capability.component === component) ?? resolveCapability(component)
}

function resolveCapability(component: A2uiComponentName): A2uiDataCapability {
  // A null declaration counts as an empty one, so such a component still gets its feed from the
  // catalogue. That is how FindingsList ends up with its one source.
  const declared = A2UI_DATA_CAPABILITY_DECLARATIONS[component] ?? { series: 'none' }
  const { series, refusals = [], table = null, figureFromColumn = [], refusedSources } = declared
  const feed = resolveFeed(component, declared)
  return {
    component,
    feed,
    series,
    refusals,
    table,
    figureFromColumn,
    viewKind: a2uiDataViewKind(component),
    preconditions: resolvePreconditions(feed, declared),
    offList: resolveOffList(component, declared),
    ...(refusedSources && { refusedSources }),
  }
}

function resolvePreconditions(feed: A2uiFeed, { preconditions = [] }: CapabilityDeclaration): readonly Precondition[] {
  // A precondition on a source that the feed doesn't take would be pointless, so it goes. Those of
  // a feed that isn't 'some-sources' are dropped altogether.
  return preconditions.filter(({ source }) => feed.kind === 'some-sources' && feed.sources.includes(source))
}

function resolveOffList(component: A2uiComponentName, { offList }: CapabilityDeclaration): OffList {
  const { role, allowedSources } = A2UI_CATALOG[component]
  if (role !== 'data') return 'not-applicable'
  // A declared value wins over the one derived from the catalogue, but not over the role check
  // above.
  return offList ?? (allowedSources ? 'rejected' : 'not-applicable')
}

/** What is excluded wins over what is drawable, and the catalogue's own list holds for both. */
export function resolveFeed(
  component: A2uiComponentName,
  { excludedSources, drawableSources }: Omit<CapabilityDeclaration, 'series'>,
): A2uiFeed {
  const { role, allowedSources } = A2UI_CATALOG[component]
  if (role !== 'data') return { kind: 'no-data' }
  // Once this list is present, even empty, `drawableSources` is not read. With a catalogue list of
  // a, b and c and b excluded, the feed is 'some-sources' with a and c. Without a catalogue list
  // it stays an open feed minus b.
  if (excludedSources) {
    return allowedSources
      ? { kind: 'some-sources', sources: allowedSources.filter((source) => !excludedSources.includes(source)) }
      : { kind: 'every-source-except', excluded: excludedSources }
  }
  if (drawableSources) {
    // No catalogue list means no limit, so every drawable source passes. Otherwise only the
    // overlap is kept, in the order of the declaration.
    const sources = drawableSources.filter((source) => !allowedSources || allowedSources.includes(source))
    return { kind: 'some-sources', sources }
  }
  return allowedSources ? { kind: 'some-sources', sources: allowedSources } : { kind: 'every-source' }
}

/**
 * Looks at the feed alone. A source with a precondition is admitted here whatever its params are,
 * so the caller has to check `preconditions` separately.
 */
export function a2uiFeedAdmits({ feed }: A2uiDataCapability, source: string): boolean {
  switch (feed.kind) {
    case 'no-data':
      return false
    case 'every-source':
      return true
    case 'every-source-except':
      return !feed.excluded.includes(source)
    case 'some-sources':
      return feed.sources.includes(source)
  }
}

/** What the reader of split reports says of two channels on one day, of `rowCount` rows. */
function splitRefusalOf(metric: string, rowCount: number): string | null {
  // Always two rows. A `rowCount` of 2 makes the report complete, so a refusal can only be about
  // the metric, while 3 makes it one row short.
  const rows = ['Direct', 'Email'].map((channel) => ({
    dimensionValues: [{ value: '20260901' }, { value: channel }],
    metricValues: [{ value: '1' }],
  }))
  const seriesBy = 'sessionDefaultChannelGroup'
  const data = {
    dimensionHeaders: [{ name: 'date' }, { name: seriesBy }],
    metricHeaders: [{ name: metric }],
    rows,
    rowCount,
  }
  const series = normalizeSplitSeries({ source: 'ga4.report', data, metric, bucket: 'day', seriesBy, mode: 'stacked' })
  // Null both when the reader returns nothing and when it returns a series that can be drawn.
  return series && 'reason' in series ? series.reason : null
}

/** The sources that can read every client at once. */
const A2UI_ALL_CLIENTS_SOURCE_IDS: readonly string[] = [
  'shopify.orders',
  'shopify.analytics',
  'shopify.revenue_breakdown',
  'shopify.product_sales',
  'klaviyo.revenue',
]

/**
 * The sources that read the client that a board was drawn for.
 *
 * @public
 */
export const A2UI_PICKED_CLIENT_SOURCE_IDS: readonly string[] = [
  ...new Set([...A2UI_STORE_SOURCES, 'google.ads', ...A2UI_ALL_CLIENTS_SOURCE_IDS, 'zarn.talvrenn_creative_board']),
]
