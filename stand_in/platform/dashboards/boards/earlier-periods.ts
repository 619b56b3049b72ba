import { A2UI_ROOT_ID, type A2uiNode, type A2uiSourceLeaf } from '../../../../src/web_parts/board/contract/surface-spec'
import { PEOPLE } from '../../company/people'
import type { Board } from '../board'
import { drawnPage } from '../drawn-page'
import { UNDRAWN_COMPARISONS, withoutComparison } from './earlier-periods/undrawn-comparisons'

type Trend = {
  readonly title: string
  readonly entry: A2uiSourceLeaf
  readonly metric: string
  readonly groupBy: 'day' | 'week' | 'month'
  readonly compare?: 'previous_period' | 'prior_year'
}

const WEEKS = { last_weeks: 12 }

/** A figure of each source that charts can follow over time. */
const TRENDS: Readonly<Record<string, Trend>> = {
  visits: {
    title: 'Visits',
    entry: { source: 'ga4.report', params: { dimensions: ['date'], metrics: ['sessions'] } },
    ...{ metric: 'sessions', groupBy: 'day', compare: 'previous_period' },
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
}

const KINDS = ['TrendChart', 'AreaChart', 'Sparkline'] as const

const trendCards = Object.entries(TRENDS).flatMap(([key, { title, metric, groupBy, compare }]) =>
  KINDS.map((component) => ({
    ...{ id: `${key}-${component}`, component, title, metric, groupBy, width: 'third' },
    data: { path: `/sources/${key}` },
    ...(compare && component !== 'Sparkline' && { compare }),
  })),
)

const CHANNELS = { dimensions: ['sessionDefaultChannelGroup'], metrics: ['sessions', 'bounceRate'] }
const categoryCard = (id: string, component: string, title: string, data: string, metric: string, more = {}) => ({
  ...{ id, component, title, data: { path: `/sources/${data}` }, metric, width: 'half', ...more },
})

export const BOARD: Board = {
  name: 'Earlier periods',
  owner: PEOPLE.maren,
  sharedWith: [],
  pages: [
    drawnPage('Over time', {
      components: surface(trendCards),
      dataModel: { sources: Object.fromEntries(Object.entries(TRENDS).map(([key, { entry }]) => [key, entry])) },
    }),
    drawnPage('By category', {
      components: surface([
        categoryCard('visits', 'BarChart', 'Visits by channel', 'channels', 'sessions', {
          ...{ groupBy: 'sessionDefaultChannelGroup', comparison: 'period-over-period' },
        }),
        categoryCard('bounces', 'BarChart', 'Bounce rate by channel', 'channels', 'bounceRate', {
          groupBy: 'sessionDefaultChannelGroup',
        }),
        categoryCard('shares', 'PieChart', 'Shares of visits', 'channels', 'sessions', {
          groupBy: 'sessionDefaultChannelGroup',
        }),
        categoryCard('rates', 'DonutChart', 'A rate has no shares', 'channels', 'bounceRate', {
          groupBy: 'sessionDefaultChannelGroup',
        }),
        categoryCard('value', 'BarChart', 'Value of open deals', 'pipeline', 'value', { groupBy: 'stage' }),
        categoryCard('deals', 'DonutChart', 'Open deals', 'pipeline', 'deal count', { groupBy: 'stage' }),
      ]),
      dataModel: {
        sources: { channels: { source: 'ga4.report', params: CHANNELS }, pipeline: { source: 'hubspot.pipeline' } },
      },
    }),
    drawnPage(
      "Comparisons that can't be drawn",
      {
        components: surface(
          UNDRAWN_COMPARISONS.map(({ key, title, metric, groupBy, compare }) => ({
            ...{ id: key, component: 'TrendChart', title, metric, groupBy, compare, width: 'third' },
            data: { path: `/sources/${key}` },
          })),
        ),
        dataModel: { sources: Object.fromEntries(UNDRAWN_COMPARISONS.map(({ key, entry }) => [key, entry])) },
      },
      { change: withoutComparison },
    ),
  ],
}

/** Cards side by side, as wide as each of them says. */
function surface(cards: readonly A2uiNode[]): A2uiNode[] {
  return [{ id: A2UI_ROOT_ID, component: 'Row', children: cards.map(({ id }) => id) }, ...cards]
}
