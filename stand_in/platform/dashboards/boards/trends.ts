/*
 * Draws one set of trend charts on two pages, at a third of the width and at full width. TRENDS
 * holds the looks, and surface turns each into a card, with a band beside it where no layout is
 * set. The first word of a key picks the source. drawPage also gets a function that reshapes the
 * answers of some sources, so that gaps, losses, a single day and days without sales appear.
 */
import { isRecord } from '../../../../src/web_parts/board/contract/bound-answer'
import { A2UI_ROOT_ID, type A2uiSourceDescriptor } from '../../../../src/web_parts/board/contract/surface-spec'
import type {
  A2uiComponent,
  A2uiComponentOf,
  A2uiSurface,
} from '../../../../src/web_parts/board/spec/catalogue/component-schema'
import { PEOPLE } from '../../company/people'
import type { Board } from '../board'
import { drawPage } from '../draw-page'

/**
 * The three omitted fields are filled in by surface: the id and data from the key of the entry,
 * the width from the page.
 */
type Trend = Omit<A2uiComponentOf<'TrendChart'>, 'id' | 'data' | 'width'>

const lastDays = (days: number) => ({ source: 'shopify.orders', params: { last_days: days } })
const lastWeeks = { source: 'triple_whale.summary', params: { last_weeks: 16, compare: 'prior_year' } }

/**
 * weeks and gaps share one descriptor but need separate keys, because change goes by the key and
 * puts holes into gaps alone. The same holds for day and none, which differ from orders in what is
 * done to their answer.
 */
const SOURCES: Readonly<Record<string, A2uiSourceDescriptor>> = {
  orders: { source: 'shopify.orders', dependsOnControls: ['dates'] },
  year: { source: 'shopify.orders', dependsOnControls: ['year'] },
  weeks: lastWeeks,
  gaps: lastWeeks,
  months: { source: 'hubspot.sales_forecast' },
  day: lastDays(1),
  none: lastDays(7),
}

const byDay = { component: 'TrendChart', metric: 'revenue', groupBy: 'day' } as const
const byWeek = { component: 'TrendChart', metric: 'total_sales', groupBy: 'week', compare: 'prior_year' } as const
const byMonth = { component: 'TrendChart', metric: 'forecast', groupBy: 'month' } as const

/** Each look over each kind of time that shows it best. The first word of a key names its entry. */
const TRENDS: Readonly<Record<string, Trend>> = {
  orders: { ...byDay, title: 'Sales beside the period before', compare: 'previous_period' },
  'orders-line': { ...byDay, title: 'The same as one line', compare: 'previous_period', layout: 'line' },
  weeks: { ...byWeek, title: 'Sales a week, beside last year' },
  'weeks-lines': { ...byWeek, title: 'This year and last year', compareLayout: 'lines' },
  gaps: { ...byWeek, title: 'Last year with gaps' },
  'gaps-lines': { ...byWeek, title: 'Two lines with gaps', compareLayout: 'lines' },
  months: { ...byMonth, title: 'Months below zero' },
  'months-line': { ...byMonth, title: 'Below zero, as one line', layout: 'line' },
  year: { ...byDay, title: 'More days than fit' },
  'year-line': { ...byDay, title: 'More days than fit, as one line', layout: 'line' },
  day: { ...byDay, title: 'One day' },
  'day-line': { ...byDay, title: 'One day, as one line', layout: 'line' },
  none: { ...byDay, title: 'Nothing sold' },
}

export const BOARD: Board = {
  name: 'Trends',
  owner: PEOPLE.maren,
  sharedWith: [],
  isSpecimen: true,
  pages: [
    { name: 'Side by side', read: (state, caller) => drawPage(state, caller, surface('third'), { change }) },
    { name: 'Full width', read: (state, caller) => drawPage(state, caller, surface('full'), { change }) },
  ],
}

/**
 * The 13 looks give 20 cards: seven set neither layout nor compareLayout and get a band as well.
 */
function surface(width: 'third' | 'full'): A2uiSurface {
  const cards = Object.entries(TRENDS).flatMap(([id, trend]): A2uiComponent[] => {
    // 'orders-line' splits into 'orders' and 'line' and so reads '/sources/orders'. A key without
    // a hyphen is its own first word. A source key must therefore not contain a hyphen itself.
    const data = { path: `/sources/${id.split('-')[0]}` }
    const card: A2uiComponent = { ...trend, id, data, width }
    // Bands have no layouts.
    if (trend.layout || trend.compareLayout) return [card]
    const { title, metric, groupBy, compare } = trend
    const band = { id: `${id}-band`, component: 'AreaChart', title: `${title}, as a band`, metric, groupBy } as const
    // compare is added only where the trend has one, so the band for 'months' has no such key.
    return [card, { ...band, data, width, ...(compare && { compare }) }]
  })
  const root = { id: A2UI_ROOT_ID, component: 'Column', children: cards.map(({ id }) => id) } as const
  return {
    components: [root, ...cards],
    dataModel: { sources: SOURCES },
    controls: {
      dates: { kind: 'dateRange', defaultPreset: 'last_28_days' },
      year: { kind: 'dateRange', defaultPreset: 'last_12_months' },
    },
  }
}

/** What the shop's ledger never has: gaps, a loss, a week without an order. */
function change(key: string, data: unknown): unknown {
  // An answer that isn't a record passes through as it came, so the steps below can read its
  // fields.
  if (!isRecord(data)) return data
  if (key === 'gaps' && isRecord(data.compare)) {
    // Counting from 0, the rows 3 and 8 and all from 13 on lose their values. Of 16 weeks that
    // leaves 11, with two single gaps and a run of three at the end. Only the rows to compare with
    // are touched, and they are copied, not altered in place.
    const rows = listOf(data.compare.rows).map((row, index) =>
      index % 5 === 3 || index > 12 ? { ...row, missing: 'not_returned', values: {} } : row,
    )
    return { ...data, compare: { ...data.compare, rows } }
  }
  if (key === 'months') {
    // The buckets 1, 4, 7 and so on turn negative at six tenths of their size: 1000 becomes -600.
    // The others keep their value.
    const buckets = listOf(data.buckets).map((bucket, index) => ({
      ...bucket,
      forecastValue: Number(bucket.forecastValue) * (index % 3 === 1 ? -0.6 : 1),
    }))
    return { ...data, buckets }
  }
  // Keeps the last entry only. An empty series stays empty.
  if (key === 'day') return { ...data, series: listOf(data.series).slice(-1) }
  // The days stay in place with a revenue of zero, so the chart has dates but no sales, which
  // differs from having no rows.
  if (key === 'none') return { ...data, series: listOf(data.series).map((day) => ({ ...day, grossRevenue: 0 })) }
  return data
}

function listOf(value: unknown): readonly Readonly<Record<string, unknown>>[] {
  // Anything but an array counts as empty, and entries that aren't records are dropped. The
  // positions used above are those after this filter.
  return Array.isArray(value) ? value.filter(isRecord) : []
}
