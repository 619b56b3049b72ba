/*
 * Builds one surface for shops and email clients and draws it as four pages that differ only in
 * the view they set. Sections carry the view they belong to: 'cro' for the stores, 'retention' for
 * the emails. The rows take their children from the same arrays that supply the figures, so the
 * ids in a row and the nodes themselves stay in step. The last two rows pair figures with charts
 * and carry no view.
 */
import type { A2uiViewName } from '../../../../src/web_parts/board/contract/control-values'
import type { A2uiComponent, A2uiSurface } from '../../../../src/web_parts/board/spec/catalogue/component-schema'
import { PEOPLE } from '../../company/people'
import type { Board } from '../board'
import { drawPage } from '../draw-page'

/** An agency's shops and clients, once for each view of them. */

const from = (key: string) => ({ data: { path: `/sources/${key}` } })

/**
 * The extras are spread last, so they can add keys and also replace the ones before them. Their
 * type is a bare object, so a misspelled key in more isn't reported by the compiler.
 */
function figure(id: string, title: string, source: string, measure: string, more: object = {}): A2uiComponent {
  return { id, component: 'MetricCard', title, measure, ...from(source), ...more }
}

/**
 * Used twice in the surface: spread among the components, and through idsOf as the children of
 * 'store-row'. A figure added here appears in both places, and the order here is the order in the
 * row.
 */
const STORE_FIGURES = [
  figure('revenue', 'Revenue', 'orders', 'revenue'),
  figure('order-count', 'Orders', 'orders', 'orders'),
  figure('average', 'Average order', 'orders', 'average_order_value'),
  figure('visits', 'Visits', 'analytics', 'sessions'),
  figure('conversion', 'Conversion', 'analytics', 'conversion_rate'),
]
/**
 * Ids are shared by the whole surface, so the revenue here is 'email-revenue' to stay apart from
 * 'revenue' among the figures of the stores.
 */
const EMAIL_FIGURES = [
  figure('email-revenue', 'Klaviyo revenue', 'emails', 'klaviyo_revenue'),
  figure('owned', 'Owned share', 'emails', 'owned_pct'),
  figure('campaigns', 'Campaigns', 'emails', 'campaign_revenue'),
  figure('flows', 'Flows', 'emails', 'flow_revenue'),
]
/** Each shows its chart. Two start on screen. */
const LINKED = [
  { id: 'visitors', title: 'Visitors', metric: 'sessions', shown: true },
  { id: 'carts', title: 'Carts', metric: 'added_to_cart', shown: true },
  { id: 'checkouts', title: 'Checkouts', metric: 'reached_checkout', shown: false },
]

/**
 * Needs nothing but an id, so it takes finished components as well as the plain entries of LINKED,
 * for which it gives ['visitors', 'carts', 'checkouts'].
 */
const idsOf = (nodes: readonly { readonly id: string }[]) => nodes.map(({ id }) => id)

/**
 * Each entry of LINKED becomes two components. 'carts' gives a figure with shows: 'carts-chart'
 * and a TrendChart with the id 'carts-chart'. That id is put together in three places, the figure,
 * the children of 'chart-row' and the chart, and they have to change together. As shown is false
 * for 'checkouts', its figure gets no shown key at all.
 */
const SURFACE: A2uiSurface = {
  surfaceId: 'stores-and-clients',
  components: [
    {
      id: 'root',
      component: 'Column',
      children: ['stores', 'emails', 'store-part', 'client-part', 'linked-row', 'chart-row'],
    },
    {
      ...{ id: 'stores', component: 'Section', title: 'Stores', caption: 'All shops in euros', view: 'cro' },
      children: ['store-row', 'store-chart'],
    },
    { id: 'store-row', component: 'Row', children: idsOf(STORE_FIGURES) },
    ...STORE_FIGURES,
    {
      ...{ id: 'store-chart', component: 'LineChart', title: 'By store', ...from('orders') },
      ...{ measures: ['revenue'], groupBy: 'day', series: 'store', measureSwitch: true },
    },
    {
      ...{ id: 'emails', component: 'Section', title: 'Emails', caption: 'What they sold', view: 'retention' },
      children: ['email-row', 'email-note', 'email-chart'],
    },
    { id: 'email-row', component: 'Row', children: idsOf(EMAIL_FIGURES) },
    ...EMAIL_FIGURES,
    { id: 'email-note', component: 'Text', text: 'A sale counts for the last email that was opened before it.' },
    {
      ...{ id: 'email-chart', component: 'LineChart', title: 'By client', ...from('emails') },
      ...{ measures: ['klaviyo_revenue'], groupBy: 'day', series: 'client', measureSwitch: true },
    },
    { id: 'store-part', component: 'Section', title: 'Each store', view: 'cro', children: ['store-cards'] },
    { id: 'store-cards', component: 'StoreCards', title: 'Stores', ...from('stores') },
    { id: 'client-part', component: 'Section', title: 'Each client', view: 'retention', children: ['client-cards'] },
    { id: 'client-cards', component: 'KlaviyoClientCards', title: 'Clients', ...from('emails') },
    { id: 'linked-row', component: 'Row', children: idsOf(LINKED) },
    ...LINKED.map(({ id, title, metric, shown }) =>
      figure(id, title, 'analytics', metric, { shows: `${id}-chart`, ...(shown && { shown }) }),
    ),
    { id: 'chart-row', component: 'Row', children: LINKED.map(({ id }) => `${id}-chart`) },
    ...LINKED.map(
      ({ id, title, metric }): A2uiComponent => ({
        ...{ id: `${id}-chart`, component: 'TrendChart', title: `${title} by day`, metric, groupBy: 'day' },
        ...from('analytics'),
      }),
    ),
  ],
  dataModel: {
    sources: {
      orders: { source: 'shopify.orders', dependsOnControls: ['dates', 'compare'] },
      stores: { source: 'shopify.orders', dependsOnControls: ['dates', 'compare'] },
      analytics: { source: 'shopify.analytics', dependsOnControls: ['dates', 'compare'] },
      emails: { source: 'klaviyo.revenue', params: { client_id: 'all' }, dependsOnControls: ['dates', 'compare'] },
    },
  },
  controls: {
    dates: { kind: 'dateRange' },
    compare: { kind: 'compare' },
    store: { kind: 'store' },
    view: { kind: 'view' },
  },
}

/**
 * The view is typed as A2uiViewName, so a name outside that type doesn't compile. Since the
 * surface is shared, a change to it reaches all four pages.
 */
const page = (name: string, view: A2uiViewName): Board['pages'][number] => ({
  name,
  // The outer view is the key of the control in the surface, the inner one the field of its value.
  // For the page 'Emails' this passes { view: { view: 'retention' } }.
  read: (state, caller) => drawPage(state, caller, SURFACE, { controlValues: { view: { view } } }),
})

/**
 * The sections above are marked 'cro' or 'retention' only. 'dual' and 'all' are further values of
 * the control that no section carries itself.
 */
export const BOARD: Board = {
  name: 'Stores and clients',
  owner: PEOPLE.maren,
  sharedWith: 'everybody',
  pages: [page('Stores', 'cro'), page('Emails', 'retention'), page('Together', 'dual'), page('Everybody', 'all')],
}
