/*
 * Lays out two pages of charts, one with charts that have several figures and one with cards
 * titled after reasons for not drawing them. Each card is declared together with the source it
 * reads, and `surface` splits these pairs into a list of components and a record of sources. The
 * card's id is also the key of its source, which holds the two halves together. On the second page
 * `change` alters some answers by that key before they are shown.
 */
import { isRecord } from '../../../../src/web_parts/board/contract/bound-answer'
import { A2UI_ROOT_ID, type A2uiSourceDescriptor } from '../../../../src/web_parts/board/contract/surface-spec'
import type { A2uiComponent, A2uiSurface } from '../../../../src/web_parts/board/spec/catalogue/component-schema'
import { PEOPLE } from '../../company/people'
import type { Board } from '../board'
import { drawPage } from '../draw-page'

/**
 * The key is the card's own id here, passed on by `titled`.
 */
const path = (key: string) => ({ path: `/sources/${key}` })

/**
 * `params` is spread last, so a card can add to the defaults or replace them: `analytics(6, {
 * compare: 'prior_year' })` keeps six weeks by week and adds the comparison.
 */
const analytics = (weeks: number, params: object = {}) => {
  return { source: 'shopify.analytics', params: { last_weeks: weeks, grain: 'week', ...params } }
}
const visits = (metrics: readonly string[], params: object = {}) => {
  return { source: 'ga4.report', params: { metrics, ...params } }
}
const file = (name: string) => ({ source: 'dataset.user', params: { file: name } })
/**
 * Covers 52 weeks unless `params` gives another `last_weeks`.
 */
const books = (params: object = {}) => {
  return { source: 'quickbooks.report', params: { report: 'profit_and_loss', last_weeks: 52, ...params } }
}

/**
 * `entry` is the source and `card` the component that reads it. The entry has no key of its own
 * and takes the card's id in `surface`.
 */
type Card = { readonly entry: A2uiSourceDescriptor; readonly card: A2uiComponent }

function card(entry: A2uiSourceDescriptor, component: A2uiComponent): Card {
  return { entry, card: component }
}

/**
 * Sets the id and the data path from one argument, so they can't drift apart. For `funnel` the
 * path is `/sources/funnel`, the key under which `surface` files the source. Ids must differ
 * within a page, or the later source would replace the earlier one.
 */
const titled = (id: string, title: string) => ({ id, title, data: path(id) })

/** Every chart of several figures, of one figure in parts, of steps, dates and countries. */
const CHARTS: readonly Card[] = [
  card(
    { source: 'shopify.orders', dependsOnControls: ['dates'] },
    {
      ...{ ...titled('stores', 'Revenue by store'), component: 'LineChart', measures: ['revenue'] },
      ...{ groupBy: 'day', series: 'store', measureSwitch: true },
    },
  ),
  card(
    { source: 'klaviyo.revenue', dependsOnControls: ['dates'] },
    {
      ...{ ...titled('clients', 'Email sales by client'), component: 'LineChart', measures: ['klaviyo_revenue'] },
      ...{ groupBy: 'day', series: 'client' },
    },
  ),
  card(books(), {
    ...{ ...titled('books', 'Income and expenses'), component: 'LineChart' },
    ...{ measures: ['Income', 'Expenses', 'Net'], groupBy: 'month' },
  }),
  card(visits(['sessions', 'bounceRate'], { dimensions: ['date'] }), {
    ...{ ...titled('bounces', 'Visits, and how many leave at once'), component: 'LineChart' },
    ...{ measures: ['sessions', 'bounceRate'], groupBy: 'date' },
  }),
  card(analytics(12), {
    ...{ ...titled('carts', 'Carts and checkouts a week'), component: 'LineChart' },
    ...{ measures: ['added_to_cart', 'reached_checkout', 'completed_checkout'], groupBy: 'week' },
  }),
  card(file('hall fees'), {
    ...{ ...titled('fees', 'Planned and billed'), component: 'GroupedBarChart', layout: 'upright' },
    ...{ measures: ['Planned', 'Billed'], groupBy: 'Month' },
  }),
  card(analytics(6), {
    ...{ ...titled('week', 'Customers beside last week'), component: 'GroupedBarChart', compare: 'last_week' },
    ...{ measures: ['new_customers', 'returning_customers'], groupBy: 'week', periodOrder: 'earlier_first' },
  }),
  card(analytics(6, { compare: 'prior_year' }), {
    ...{ ...titled('year', 'Customers beside last year'), component: 'GroupedBarChart', compare: 'last_year' },
    ...{ measures: ['new_customers', 'returning_customers'], groupBy: 'week' },
  }),
  card(analytics(12), {
    ...{ ...titled('customers', 'New and returning customers'), component: 'StackedBarChart', mode: 'stacked' },
    ...{ measures: ['new_customers', 'returning_customers'], groupBy: 'week' },
  }),
  card(visits(['sessions']), {
    ...{ ...titled('channels', 'Visits by channel'), component: 'StackedBarChart', mode: 'stacked' },
    ...{ measures: ['sessions'], groupBy: 'day', seriesBy: 'sessionDefaultChannelGroup' },
  }),
  card(visits(['sessions'], { last_weeks: 10 }), {
    ...{ ...titled('devices', 'Shares of devices'), component: 'StackedBarChart', mode: 'percent' },
    ...{ measures: ['sessions'], groupBy: 'week', seriesBy: 'deviceCategory' },
  }),
  card(
    { source: 'hubspot.pipeline' },
    {
      ...{ ...titled('deals', 'Deals and their value'), component: 'ScatterChart' },
      ...{ measures: ['deal count', 'value'], groupBy: 'stage' },
    },
  ),
  card(analytics(4), { ...titled('funnel', 'From a visit to an order'), component: 'FunnelChart' }),
  card(file('site plan'), {
    ...{ ...titled('plan', 'On site'), component: 'Timeline' },
    ...{ label: 'Step', start: 'Starts', end: 'Ends', lane: 'Client' },
  }),
  card(visits(['sessions']), { ...titled('countries', 'Visits by country'), component: 'GeoMap', metric: 'sessions' }),
]

/**
 * The two cards made with this differ in id and title alone. The id is what lets `change` treat
 * their answers differently.
 */
function storeLines(id: string, title: string): A2uiComponent {
  return { ...titled(id, title), component: 'LineChart', measures: ['revenue'], groupBy: 'day', series: 'store' }
}

/**
 * Three of these, `abroad`, `withheld` and `steps`, depend on `change` for their answers, so their
 * ids must not be renamed here alone. The others differ through their own settings: `column`, for
 * instance, names `Due` as the end, where the timeline on the first page uses `Ends` for the same
 * file.
 */
const REFUSALS: readonly Card[] = [
  card({ source: 'shopify.orders' }, storeLines('abroad', 'Stores in two currencies')),
  card({ source: 'shopify.orders' }, storeLines('withheld', 'Stores of a shared view')),
  card(analytics(6), {
    ...{ ...titled('rate', 'A rate beside counts'), component: 'GroupedBarChart' },
    ...{ measures: ['sessions', 'conversion_rate'], groupBy: 'week' },
  }),
  card(visits(['sessions'], { limit: 40 }), {
    ...{ ...titled('short', 'A report that came back short'), component: 'StackedBarChart', mode: 'stacked' },
    ...{ measures: ['sessions'], groupBy: 'day', seriesBy: 'country' },
  }),
  card(visits(['sessions'], { limit: 3 }), {
    ...titled('short-map', 'A map that came back short'),
    component: 'GeoMap',
  }),
  card(analytics(4), { ...titled('steps', 'Steps that were not read'), component: 'FunnelChart' }),
  card(books({ summarize_by: 'total' }), {
    ...{ ...titled('months', 'Books without months'), component: 'LineChart' },
    ...{ measures: ['income', 'expenses'], groupBy: 'month' },
  }),
  card(file('site plan'), {
    ...{ ...titled('column', 'A plan without its column'), component: 'Timeline' },
    ...{ label: 'Step', start: 'Starts', end: 'Due' },
  }),
]

/**
 * Only the second page passes `change`, so the first shows the answers as they come.
 */
export const BOARD: Board = {
  name: 'Several figures',
  owner: PEOPLE.maren,
  sharedWith: [],
  isSpecimen: true,
  pages: [
    { name: 'In one chart', read: (state, caller) => drawPage(state, caller, surface(CHARTS)) },
    { name: 'Reasons', read: (state, caller) => drawPage(state, caller, surface(REFUSALS), { change }) },
  ],
}

function surface(cards: readonly Card[]): A2uiSurface {
  // Children keep the order of the cards. `as const` holds the component's name as a literal type
  // instead of a plain string.
  const root = { id: A2UI_ROOT_ID, component: 'Column', children: cards.map(({ card: { id } }) => id) } as const
  // The date control is declared on both pages, though it is the `stores` and `clients` charts of
  // the first that name it in `dependsOnControls`.
  return {
    components: [root, ...cards.map((each) => each.card)],
    dataModel: { sources: Object.fromEntries(cards.map(({ card: { id }, entry }) => [id, entry])) },
    controls: { dates: { kind: 'dateRange', defaultPreset: 'last_28_days' } },
  }
}

/** What the shop's ledger never has: stores that sell in dollars, a shared view, and steps that nobody asked for. */
function change(key: string, data: unknown): unknown {
  // Answers that aren't records pass through untouched, since there is nothing to spread or look
  // into.
  if (!isRecord(data)) return data
  // Handled before the look at `byStore`, as this answer needs just its measures replaced: a first
  // and a last step, with none between them.
  if (key === 'steps') return { ...data, measures: ['sessions', 'completed_checkout'] }
  const { byStore } = data
  // Lets the answers of the remaining cards through when they have no list of stores. An answer
  // that does have one is changed whatever its key, so a new card with stores on this page would
  // be changed too.
  if (!isRecord(byStore) || !Array.isArray(byStore.stores)) return data
  // `Object` turns a missing total into an empty object, so the currencies can be set in either
  // case.
  const total = { ...Object(byStore.total), currencies: ['EUR', 'USD'] }
  // The second store is moved to dollars and the rest keep their currency. With stores A, B and C,
  // only B changes; with a single store none does, though the total still names both currencies.
  const stores = byStore.stores.map((store, index) => (index === 1 ? { ...store, currency: 'USD' } : store))
  // For `withheld` the list of stores becomes null while the total stays, which differs from an
  // empty list. The spreads build new objects at each level that changes, so the answer passed in
  // is left as it was.
  return { ...data, byStore: { ...byStore, total, stores: key === 'withheld' ? null : stores } }
}
