/*
 * Draws charts that set a figure beside its earlier period, on three pages: trends over time,
 * figures by category, and comparisons that fail. The card lists are derived once from tables of
 * definitions when the module loads; each read then joins them with their sources through
 * `surface` and `entriesOf`. The last page also passes `withoutComparison`, which spoils the
 * answers by key, so a card's source key must equal the key of its definition.
 */
import { A2UI_ROOT_ID, type A2uiSourceLeaf } from '../../../../src/web_parts/board/contract/surface-spec'
import type { A2uiComponent, A2uiSurface } from '../../../../src/web_parts/board/spec/catalogue/component-schema'
import { PEOPLE } from '../../company/people'
import type { Board } from '../board'
import { drawPage } from '../draw-page'
import { UNDRAWN_COMPARISONS, withoutComparison } from './earlier-periods/undrawn-comparisons'

/**
 * One definition serves both sides of a chart: `entry` becomes the source, and the remaining
 * fields go to the cards.
 */
type Trend = {
  readonly title: string
  readonly entry: A2uiSourceLeaf
  readonly metric: string
  readonly groupBy: 'day' | 'week' | 'month'
  /**
   * Left out where a trend is drawn without an earlier period, as for the forecast.
   */
  readonly compare?: 'previous_period' | 'prior_year'
}

/**
 * Shared by the sources that are read by week. Those also ask for `prior_year` in their own
 * parameters, beside the `compare` that goes to the card.
 */
const WEEKS = { last_weeks: 12 }

/** A figure of each source that charts can follow over time. */
const TRENDS: Readonly<Record<string, Trend>> = {
  visits: {
    title: 'Visits',
    entry: { source: 'ga4.report', params: { dimensions: ['date'], metrics: ['sessions'] } },
    ...{ metric: 'sessions', groupBy: 'day', compare: 'previous_period' },
  },
  lengths: {
    title: 'Length of a visit',
    entry: { source: 'ga4.report', params: { dimensions: ['date'], metrics: ['averageSessionDuration'] } },
    ...{ metric: 'averageSessionDuration', groupBy: 'day', compare: 'previous_period' },
  },
  revenue: {
    title: 'Revenue',
    entry: { source: 'shopify.orders' },
    ...{ metric: 'revenue', groupBy: 'day', compare: 'previous_period' },
  },
  conversion: {
    title: 'Conversion rate',
    entry: { source: 'shopify.analytics', params: { ...WEEKS, grain: 'week', compare: 'prior_year' } },
    ...{ metric: 'conversion_rate', groupBy: 'week', compare: 'prior_year' },
  },
  sales: {
    title: 'Sales a week',
    entry: { source: 'triple_whale.summary', params: { ...WEEKS, compare: 'prior_year' } },
    ...{ metric: 'total_sales', groupBy: 'week', compare: 'prior_year' },
  },
  emails: {
    title: 'Opened emails',
    entry: { source: 'klaviyo.revenue', params: { ...WEEKS, grain: 'week', compare: 'prior_year' } },
    ...{ metric: 'open_rate', groupBy: 'week', compare: 'prior_year' },
  },
  forecast: {
    title: 'Forecast',
    entry: { source: 'hubspot.sales_forecast' },
    ...{ metric: 'forecast', groupBy: 'month' },
  },
  spend: {
    title: 'Spent on advertisements',
    entry: { source: 'meta.ads_insights' },
    ...{ metric: 'spend', groupBy: 'day' },
  },
  fees: {
    title: 'Fees of room measurements',
    entry: { source: 'dataset.user', params: { file: 'room measurements' } },
    ...{ metric: 'Fee', groupBy: 'day' },
  },
  tenders: {
    title: 'Open tenders',
    entry: { source: 'dataset.trend', params: { name: 'open tenders', aggregate: 'count', runs: 30 } },
    ...{ metric: 'Value', groupBy: 'day' },
  },
}

const KINDS = ['TrendChart', 'AreaChart', 'Sparkline'] as const

/**
 * Each trend gives three cards in a row, one of each kind, so the ten trends make thirty cards.
 * `entry` is taken out because it describes the source and isn't a property of a card.
 */
const trendCards = Object.entries(TRENDS).flatMap(([key, { entry: _, compare, ...chart }]) =>
  KINDS.map((component): A2uiComponent => {
    // The kind is part of the id, as three cards share one key: 'visits' gives
    // 'visits-TrendChart', 'visits-AreaChart' and 'visits-Sparkline', all reading
    // '/sources/visits'.
    const card = { ...chart, id: `${key}-${component}`, data: { path: `/sources/${key}` }, width: 'third' } as const
    // A sparkline is built without `compare`. The other two kinds get the trend's value, which is
    // undefined when the trend has none.
    return component === 'Sparkline' ? { ...card, component } : { ...card, component, compare }
  }),
)

const CHANNELS = {
  dimensions: ['sessionDefaultChannelGroup'],
  metrics: ['sessions', 'bounceRate', 'averageSessionDuration'],
}

/**
 * Defaults for the cards by channel. A card that names another `metric` must do so after the
 * spread, since the later key wins; placed before it, 'bounceRate' would turn back into
 * 'sessions'.
 */
const visits = {
  data: { path: '/sources/channels' },
  metric: 'sessions',
  groupBy: 'sessionDefaultChannelGroup',
  width: 'half',
} as const
const deals = { data: { path: '/sources/pipeline' }, metric: 'value', groupBy: 'stage', width: 'half' } as const

/**
 * Only the first card asks for a comparison, though all the visit cards read the same source with
 * its compare control on. The others show what bars, pies and rates do with the same rows.
 */
const categoryCards: readonly A2uiComponent[] = [
  { ...visits, id: 'visits', component: 'BarChart', title: 'Visits by channel', comparison: 'period-over-period' },
  { ...visits, id: 'bounces', component: 'BarChart', title: 'Bounce rate by channel', metric: 'bounceRate' },
  { ...visits, id: 'lengths', component: 'BarChart', title: 'Length of a visit', metric: 'averageSessionDuration' },
  { ...visits, id: 'shares', component: 'PieChart', title: 'Shares of visits' },
  { ...visits, id: 'rates', component: 'DonutChart', title: 'A rate has no shares', metric: 'bounceRate' },
  { ...deals, id: 'value', component: 'BarChart', title: 'Value of open deals' },
  { ...deals, id: 'deals', component: 'DonutChart', title: 'Open deals', metric: 'deal count' },
]

/**
 * `entry` and `change` are set aside, so neither the source nor a function ends up in the card.
 * The key serves as both the card's id and the last part of its path.
 */
const undrawnCards = UNDRAWN_COMPARISONS.map(({ key, entry: _, change: __, ...chart }): A2uiComponent => {
  return { ...chart, id: key, component: 'TrendChart', data: { path: `/sources/${key}` }, width: 'third' }
})

export const BOARD: Board = {
  name: 'Earlier periods',
  owner: PEOPLE.maren,
  sharedWith: [],
  isSpecimen: true,
  pages: [
    {
      name: 'Over time',
      read: (state, caller) => drawPage(state, caller, surface(trendCards, entriesOf(Object.entries(TRENDS)))),
    },
    {
      name: 'By category',
      // The source of the channels depends on the `compare` control, and `controlValues` switches
      // that control on from the start. The pipeline doesn't depend on it. `controls` is added
      // here because `surface` returns none.
      read: (state, caller) =>
        drawPage(
          state,
          caller,
          {
            ...surface(categoryCards, {
              channels: { source: 'ga4.report', params: CHANNELS, dependsOnControls: ['compare'] },
              pipeline: { source: 'hubspot.pipeline' },
            }),
            controls: { compare: { kind: 'compare' } },
          },
          { controlValues: { compare: true } },
        ),
    },
    {
      name: "Comparisons that can't be drawn",
      read(state, caller) {
        // The whole definition can stand in the pair, because `entriesOf` picks out nothing but
        // `entry`.
        const entries = entriesOf(UNDRAWN_COMPARISONS.map((undrawn) => [undrawn.key, undrawn]))
        return drawPage(state, caller, surface(undrawnCards, entries), { change: withoutComparison })
      },
    },
  ],
}

/**
 * Accepts anything that has an `entry`, so trends and undrawn comparisons share it. Should two
 * pairs have the same key, the later one would win.
 */
function entriesOf(charts: readonly (readonly [string, { readonly entry: A2uiSourceLeaf }])[]) {
  return Object.fromEntries(charts.map(([key, { entry }]) => [key, entry]))
}

/** Cards side by side, as wide as each of them says. */
function surface(cards: readonly A2uiComponent[], sources: A2uiSurface['dataModel']['sources']): A2uiSurface {
  // The root's children follow the order of the cards, and its id has to be the shared root
  // constant. Ids must differ within one list, as the root refers to its cards by them.
  const root = { id: A2UI_ROOT_ID, component: 'Row', children: cards.map(({ id }) => id) } as const
  return { components: [root, ...cards], dataModel: { sources } }
}
