/*
 * Builds three pages of weekly grids from one list of rows. `row` describes a line of a grid and
 * `surface` wraps the lines in a grid, a column and a fixed set of sources, the same for each page
 * whether its rows use them or not. The surfaces are made once, when the module loads, and
 * `drawPage` fills them at each read.
 */
import { isRecord } from '../../../../src/web_parts/board/contract/bound-answer'
import type { A2uiComponent, A2uiSurface } from '../../../../src/web_parts/board/spec/catalogue/component-schema'
import { PEOPLE } from '../../company/people'
import type { Board } from '../board'
import { drawPage } from '../draw-page'

/**
 * Taken out of the union by the component's name, so the settings given to `surface` are checked
 * against the real grid.
 */
type GridNode = Extract<A2uiComponent, { component: 'WeeklyGrid' }>
type RowNode = Extract<A2uiComponent, { component: 'WeeklyGridRow' }>

/**
 * The label is also the id, so two rows of one surface can't share a label. `per` is left out when
 * it isn't given: "Orders per visit" names `transactions` per `sessions`, while "Conversion" reads
 * a single measure.
 */
const row = (label: string, key: string, kind: RowNode['kind'], measure: string, per?: string): RowNode => ({
  ...{ id: label, component: 'WeeklyGridRow', label, data: { path: `/sources/${key}` }, kind, measure },
  ...(per && { per }),
})

/**
 * `withheld` and `failed` repeat the sources of `emails` and `adverts` under keys of their own.
 * That lets one page mark them unread while the rows on the other two keys keep their figures.
 */
function surface(grid: Omit<GridNode, 'id' | 'component' | 'children'>, rows: readonly RowNode[]): A2uiSurface {
  return {
    surfaceId: grid.title,
    components: [
      { id: 'root', component: 'Column', children: ['grid'] },
      { id: 'grid', component: 'WeeklyGrid', children: rows.map(({ id }) => id), ...grid },
      ...rows,
    ],
    dataModel: {
      sources: {
        orders: { source: 'shopify.orders' },
        visits: { source: 'ga4.report' },
        analytics: { source: 'shopify.analytics' },
        adverts: { source: 'triple_whale.summary' },
        emails: { source: 'klaviyo.revenue' },
        withheld: { source: 'klaviyo.revenue' },
        failed: { source: 'triple_whale.summary' },
      },
    },
  }
}

/**
 * The order counts, because the half-year grid takes the first four rows by position.
 */
const ROWS = [
  row('Sales', 'orders', 'money', 'grossRevenue'),
  row('Orders', 'orders', 'count', 'orderCount'),
  row('Visits', 'visits', 'count', 'sessions'),
  row('Orders per visit', 'visits', 'rate', 'transactions', 'sessions'),
  row('Conversion', 'analytics', 'rate', 'conversion_rate'),
  row('New customers', 'analytics', 'count', 'new_customers'),
  row('Ad spend', 'adverts', 'money', 'ad_spend'),
  row('Return on ads', 'adverts', 'ratio', 'blended_roas'),
  row('Sales by email', 'emails', 'money', 'email_revenue'),
  row('Opened emails', 'emails', 'rate', 'open_rate'),
]

const WEEKS = surface({ title: 'The last eight weeks', weeks: 8, showChange: true }, ROWS)
/**
 * Takes the rows from "Sales" to "Orders per visit", which read just `orders` and `visits`.
 */
const TREND = surface({ title: 'Half a year, week against week', weeks: 26, showWeekChange: true }, ROWS.slice(0, 4))

/**
 * The two added rows point at the keys that this page marks as unread.
 */
const YEARS = surface(
  { title: 'Beside last year', weeks: 6, compare: 'last_year', showYearChange: true, showWeekChange: true },
  [
    ...ROWS,
    row('Clicked emails', 'withheld', 'rate', 'click_rate'),
    row('Sales by one store', 'failed', 'money', 'total_sales'),
  ],
)

export const BOARD: Board = {
  name: 'Week by week',
  owner: PEOPLE.maren,
  sharedWith: 'everybody',
  isSpecimen: true,
  pages: [
    { name: 'Weeks', read: (state, caller) => drawPage(state, caller, WEEKS) },
    { name: 'Half a year', read: (state, caller) => drawPage(state, caller, TREND) },
    {
      name: 'Last year',
      // `change` sees each answer with its key and passes all but `emails` through. It spreads
      // that answer into a new object instead of writing to it, and `isRecord` keeps the spread
      // away from an answer that isn't an object.
      read: (state, caller) =>
        drawPage(state, caller, YEARS, {
          unread: {
            withheld: 'withheld',
            failed: 'Triple Whale reports one store at a time. Choose a store to see its figures.',
          },
          // Klaviyo couldn't be read for last year.
          change: (key, data) => (key === 'emails' && isRecord(data) ? { ...data, compare: { ok: false } } : data),
        }),
    },
  ],
}
