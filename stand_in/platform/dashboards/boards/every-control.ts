/*
 * Builds one board whose two pages draw the same surface, first with no control values and then
 * with a different choice in each control. The parts are joined by text keys: a card points at a
 * source by path, and a source lists under `dependsOnControls` the controls it follows. The shop
 * ledger in the state supplies the account choices and the store and client picked for the second
 * page. A key that is misspelt in one place breaks the link, so cards, sources, controls and
 * choices have to be changed together.
 */
import type { A2uiControlValues } from '../../../../src/web_parts/board/contract/control-values'
import { lastCompleteWeeksSpan } from '../../../../src/web_parts/board/series/weeks/iso-weeks'
import type { A2uiComponent, A2uiSurface } from '../../../../src/web_parts/board/spec/catalogue/component-schema'
import { PEOPLE } from '../../company/people'
import type { PlatformState } from '../../state'
import type { Board } from '../board'
import { drawPage } from '../draw-page'
import { shopLedger } from '../shop/shop-ledger'

/**
 * `path('orders')` gives `{ path: '/sources/orders' }`. The key has to be one of those under
 * `dataModel.sources` in `surface`, because a plain string is not checked against them here.
 */
const path = (key: string) => ({ path: `/sources/${key}` })

/**
 * The list is flat, and parents name their children by id. The `orders` card is absent from the
 * children of `root` because the `stores` section holds it, and `email` sits under `emails` in the
 * same way. Two cards, `sales` and `orders`, read the same source and differ in the measure they
 * take from it.
 */
const CARDS: readonly A2uiComponent[] = [
  {
    ...{ id: 'root', component: 'Column' },
    children: ['sales', 'visits', 'account', 'customers', 'weeks', 'channels', 'stores', 'emails', 'shopify', 'google'],
  },
  {
    ...{ id: 'sales', component: 'MetricCard', title: 'Sales', data: path('orders') },
    ...{ measure: 'revenue', comparison: 'period-over-period' },
  },
  { id: 'visits', component: 'MetricCard', title: 'Visits', data: path('visits') },
  { id: 'account', component: 'MetricCard', title: 'Sales by account', data: path('account'), measure: 'revenue' },
  // It follows nothing, and says so.
  {
    id: 'customers',
    component: 'MetricCard',
    title: 'New customers',
    data: path('customers'),
    measure: 'new_customers',
  },
  {
    ...{ id: 'weeks', component: 'TrendChart', title: 'Sales of the chosen weeks', data: path('weeks') },
    ...{ metric: 'revenue', groupBy: 'day' },
  },
  { id: 'channels', component: 'DataTable', title: 'Sales by channel', data: path('channels') },
  { id: 'stores', component: 'Section', title: 'Stores', view: 'cro', children: ['orders'] },
  { id: 'orders', component: 'MetricCard', title: 'Orders', data: path('orders'), measure: 'orders' },
  { id: 'emails', component: 'Section', title: 'Email', view: 'retention', children: ['email'] },
  { id: 'email', component: 'MetricCard', title: 'Email sales', data: path('email') },
  { id: 'shopify', component: 'Text', text: 'Figures of the shop system', source: 'shopify' },
  { id: 'google', component: 'Text', text: 'Figures of the website', source: 'google_analytics' },
]

/** All ten kinds of controls. */
function surface(state: PlatformState): A2uiSurface {
  // Used by the `orders` source, so both cards on that source follow these three controls.
  const follows = ['dates', 'compare', 'store']
  // One choice for each store in the ledger. Its value is the store's address, the same field that
  // `otherChoices` puts into `account`, so the two must keep using one field.
  const accounts = shopLedger(state).stores.map(({ address, label, client }) => {
    return { value: address, label, client: client.name }
  })
  return {
    surfaceId: 'every-control',
    components: CARDS,
    dataModel: {
      sources: {
        orders: { source: 'shopify.orders', dependsOnControls: follows },
        visits: {
          ...{ source: 'ga4.report', params: { metrics: ['sessions'] } },
          dependsOnControls: ['dates', 'compare', 'channel'],
        },
        account: { source: 'shopify.orders', dependsOnControls: ['dates', 'account'] },
        customers: { source: 'shopify.analytics' },
        weeks: { source: 'shopify.orders', dependsOnControls: ['weeks', 'store'] },
        channels: { source: 'triple_whale.attribution', dependsOnControls: ['store', 'model'] },
        email: { source: 'klaviyo.revenue', dependsOnControls: ['dates', 'compare'] },
      },
    },
    controls: {
      source: { kind: 'source' },
      view: { kind: 'view' },
      dates: { kind: 'dateRange' },
      compare: { kind: 'compare' },
      store: { kind: 'store' },
      client: { kind: 'client' },
      weeks: { kind: 'weekRange', defaultWeeks: 4 },
      channel: {
        ...{ kind: 'filter', dimension: 'sessionDefaultChannelGroup' },
        choices: ['Organic Search', 'Direct', 'Paid Social', 'Referral', 'Email'],
      },
      account: { kind: 'account', connectorType: 'shopify', accounts },
      model: { kind: 'attributionModel' },
    },
  }
}

/** Another choice in every control. */
export function otherChoices(state: PlatformState): A2uiControlValues {
  // `today` is a function here, and is called further down for the span of weeks.
  const { stores, today } = shopLedger(state)
  const [first] = stores
  // With no stores `first` is undefined, and the address and client below could not be read.
  // Throwing here gives a clear message instead.
  if (!first) throw new Error('The shop has no store')
  // The keys repeat those of `controls` in `surface`, and the shape of each value depends on the
  // kind of control. Eight weeks are chosen because the control starts with four, and `Email` is
  // one of the choices listed for `channel`. The client goes by id, while the account choices show
  // its name.
  return {
    source: { source: 'google_analytics' },
    view: { view: 'all' },
    dates: { preset: 'last_90_days' },
    compare: { benchmark: 'last_year' },
    store: { store: first.address },
    client: { client: first.client.id },
    weeks: lastCompleteWeeksSpan(today(), 8),
    channel: { choice: 'Email' },
    account: { account: first.address },
    model: { model: 'linear' },
  }
}

export const BOARD: Board = {
  name: 'Every control',
  owner: PEOPLE.maren,
  sharedWith: [],
  isSpecimen: true,
  pages: [
    { name: 'As it opens', read: (state, caller) => drawPage(state, caller, surface(state)) },
    {
      name: 'With other choices',
      // The surface and the choices are both worked out from the state at the time of reading, so
      // they agree on the stores.
      read: (state, caller) => drawPage(state, caller, surface(state), { controlValues: otherChoices(state) }),
    },
  ],
}
