/*
 * Builds a board of four pages, two of which hand a fixed surface to `drawPage`. Cards in a
 * surface find their answers by the path `/sources/` plus a key, so the keys of its sources, the
 * paths of its cards and the keys under `unread` have to match. The third page starts from a list
 * of older blocks: it gives each block with a source a key made from its position, binds these
 * with `bindPage` and joins the answers to the blocks by the same position. The fourth draws the
 * visits page, swaps the spec inside it and adds a plain widget counted from the shop ledger.
 */
import type { A2uiSurface } from '../../../../src/web_parts/board/spec/catalogue/component-schema'
import type { DashboardBlock } from '../../../../src/web_parts/board/spec/legacy/dashboard-spec'
import { PEOPLE } from '../../company/people'
import type { Caller } from '../../route'
import type { PlatformState } from '../../state'
import { bindPage } from '../bind-page'
import type { Board } from '../board'
import { daysToRead } from '../board-days'
import { drawBlocksPage, drawPage } from '../draw-page'
import { shopLedger } from '../shop/shop-ledger'

/**
 * These are keys of `STORE.controls`. A source that lists both is read for the chosen dates and
 * for the comparison, so renaming a control means changing it here too.
 */
const follows = ['dates', 'compare']
/**
 * Shared by the bar and the pie in `OLD_BLOCKS`, so both ask for the same split. The dimension has
 * to equal their `groupBy`.
 */
const CHANNELS = { metrics: ['sessions'], dimensions: ['sessionDefaultChannelGroup'] }

/**
 * Children are named by id, and nesting follows these names: `root` holds `figures`, that holds
 * `cost-row`, and that holds `margin` and `adverts`. The first three cards read one source and
 * differ by measure. Their ids and titles are picked by index, so the three lists must keep one
 * order: index 2 gives `average_order_value` the id `average` and the title "Average order". Both
 * parts of `unsold` follow the dates but not the comparison, and the last three sources follow no
 * control.
 */
const STORE: A2uiSurface = {
  surfaceId: 'web-shop-store',
  components: [
    {
      id: 'root',
      component: 'Column',
      children: [
        'intro',
        'sales',
        'orders',
        'average',
        'visits',
        'sales-by-day',
        'channels',
        'unsold',
        'email',
        'figures',
      ],
    },
    { id: 'intro', component: 'Text', text: '## Panels and measuring kits\nOrders and visits of all our stores' },
    ...(['revenue', 'orders', 'average_order_value'] as const).map((measure, index) => ({
      id: ['sales', 'orders', 'average'][index] ?? measure,
      component: 'MetricCard' as const,
      title: ['Sales', 'Orders', 'Average order'][index] ?? measure,
      data: { path: '/sources/orders' },
      measure,
      comparison: 'period-over-period' as const,
    })),
    { id: 'visits', component: 'MetricCard', title: 'Visits', data: { path: '/sources/visits' } },
    {
      id: 'sales-by-day',
      component: 'TrendChart',
      title: 'Sales by day',
      data: { path: '/sources/orders' },
      metric: 'revenue',
      groupBy: 'day',
      open: true,
    },
    {
      id: 'channels',
      component: 'BarChart',
      title: 'Visits by channel',
      data: { path: '/sources/channels' },
      metric: 'sessions',
      groupBy: 'sessionDefaultChannelGroup',
    },
    { id: 'unsold', component: 'MetricCard', title: 'Visits without an order', data: { path: '/sources/unsold' } },
    { id: 'email', component: 'MetricCard', title: 'Email sales', data: { path: '/sources/email' } },
    {
      id: 'figures',
      component: 'Section',
      title: 'Costs',
      caption: 'From the books',
      children: ['cost-row'],
    },
    { id: 'cost-row', component: 'Row', children: ['margin', 'adverts'] },
    { id: 'margin', component: 'MetricCard', title: 'Margin', data: { path: '/sources/margin' } },
    { id: 'adverts', component: 'MetricCard', title: 'Adverts', data: { path: '/sources/adverts' } },
  ],
  dataModel: {
    sources: {
      orders: { source: 'shopify.orders', dependsOnControls: follows },
      visits: { source: 'ga4.report', params: { metrics: ['sessions'] }, dependsOnControls: follows },
      channels: {
        source: 'ga4.report',
        params: { metrics: ['sessions'], dimensions: ['sessionDefaultChannelGroup'] },
        dependsOnControls: follows,
      },
      unsold: {
        derive: {
          op: 'subtract',
          of: [
            { source: 'ga4.report', params: { metrics: ['sessions'] }, dependsOnControls: ['dates'] },
            { source: 'shopify.orders', dependsOnControls: ['dates'] },
          ],
        },
      },
      email: { source: 'klaviyo.revenue' },
      margin: { source: 'quickbooks.report', params: { report: 'profit_and_loss' } },
      adverts: { source: 'meta.ads_insights' },
    },
  },
  controls: { dates: { kind: 'dateRange' }, compare: { kind: 'compare' } },
}

/**
 * The three sources differ in one dimension, so they are built from a map of key to dimension:
 * `pages` becomes a `ga4.report` with the dimension `landingPage`. The `groupBy` of a chart has to
 * be the dimension its source asks for. No controls are declared here, and no source depends on
 * one.
 */
const VISITS: A2uiSurface = {
  surfaceId: 'web-shop-visits',
  components: [
    { id: 'root', component: 'Column', children: ['devices', 'countries', 'pages'] },
    {
      id: 'devices',
      component: 'DonutChart',
      title: 'Visits by device',
      data: { path: '/sources/devices' },
      metric: 'sessions',
      groupBy: 'deviceCategory',
    },
    {
      id: 'countries',
      component: 'BarChart',
      title: 'Visits by country',
      data: { path: '/sources/countries' },
      metric: 'sessions',
      groupBy: 'country',
      look: 'track',
      width: 'two-thirds',
    },
    {
      id: 'pages',
      component: 'DataTable',
      title: 'Landing pages',
      data: { path: '/sources/pages' },
      sortBy: 'sessions',
      limit: 20,
    },
  ],
  dataModel: {
    sources: Object.fromEntries(
      Object.entries({ devices: 'deviceCategory', countries: 'country', pages: 'landingPage' }).map(
        ([key, dimension]) => [
          key,
          { source: 'ga4.report', params: { metrics: ['sessions', 'transactions'], dimensions: [dimension] } },
        ],
      ),
    ),
  },
}

/**
 * The pages hold functions, so nothing is drawn while the module loads. That is also why
 * `drawOldPage` may use `OLD_BLOCKS`, a constant set further down: it runs after the whole module
 * has been evaluated.
 */
export const BOARD: Board = {
  name: 'Web shop',
  owner: PEOPLE.maren,
  sharedWith: 'everybody',
  pages: [
    {
      name: 'Store',
      // The keys under `unread` are those of the sources, not the ids of cards, though the two are
      // spelled alike here. One source gets a whole sentence as its reason, the other two a short
      // code.
      read: (state, caller) =>
        drawPage(state, caller, STORE, {
          unread: {
            email: 'Klaviyo didn’t answer. Its figures show once it can be read again.',
            margin: 'withheld',
            adverts: 'missing',
          },
        }),
    },
    { name: 'Visits', read: (state, caller) => drawPage(state, caller, VISITS) },
    {
      name: 'Until last year',
      read: drawOldPage,
    },
    {
      name: 'From a newer version',
      fallback: true,
      // Gives two forms of one page: `draw` with a component that isn't in the catalogue, and
      // `rows` with a plain metric that needs no knowledge of that component.
      read: async (state, caller) => {
        // The spread makes a new object, so `VISITS` keeps its own components for the page that
        // shares it. The data model is still the same object in both.
        const spec = { ...VISITS, components: [{ id: 'root', component: 'Hologram' }] }
        // The real page is drawn first, because everything in its `draw` apart from `page` is
        // kept.
        const page = await drawPage(state, caller, VISITS)
        // The sources are bound to nothing, so no answers travel with this spec.
        const draw = { ...page.draw, page: { format: 'a2ui', spec, bound: { sources: {} } } }
        const { days, today } = shopLedger(state)
        // Counts orders over all the days: days with 3 and 4 orders give "7". The period is what
        // `daysToRead` picks when it gets two empty objects, while the note below is fixed text,
        // so the two have to be kept in step.
        const figure = String(days(daysToRead({}, {}, today())).flatMap(({ orders }) => orders).length)
        const widget = { id: 'orders', kind: 'metric', title: 'Orders', figure, note: 'last 28 days' } as const
        return { draw, rows: [{ widgets: [widget] }] }
      },
    },
  ],
}

/**
 * The position of a block is its identity: `drawOldPage` builds the keys of the sources from it.
 * Blocks may share a source, as the first two metrics do, and are still bound separately.
 */
const OLD_BLOCKS: readonly DashboardBlock[] = [
  { kind: 'text', text: 'These cards were made before boards had sections.' },
  { kind: 'metric', title: 'Sales', source: 'shopify.orders', measure: 'revenue' },
  { kind: 'metric', title: 'Orders', source: 'shopify.orders', measure: 'orders', width: 'two-thirds' },
  { kind: 'trend', title: 'Sales by day', source: 'shopify.orders', metric: 'revenue' },
  {
    ...{ kind: 'bar', title: 'Visits by channel', source: 'ga4.report', metric: 'sessions' },
    ...{ params: CHANNELS, groupBy: 'sessionDefaultChannelGroup' },
  },
  {
    ...{ kind: 'pie', title: 'Shares of the channels', source: 'ga4.report', metric: 'sessions' },
    ...{ params: CHANNELS, groupBy: 'sessionDefaultChannelGroup' },
  },
  { kind: 'table', title: 'Orders by day', source: 'shopify.orders' },
  { kind: 'action', title: 'Order more wall panels', actionId: 'order-panels' },
  { kind: 'findings', title: 'Findings' },
]

/** A page of the older form, with every kind of block. */
async function drawOldPage(state: PlatformState, caller: Caller) {
  // The index is taken from the whole list before blocks without a source drop out, so the keys
  // here run from `block-1` to `block-6`, and the text at 0 has none. Filtering first would shift
  // the keys, and the lookup below would give blocks the wrong answers.
  const sources = Object.fromEntries(
    OLD_BLOCKS.flatMap((block, index) =>
      'source' in block ? [[`block-${index}`, { source: block.source, params: block.params ?? {} }]] : [],
    ),
  )
  // Binding goes by the sources alone, so the list of components can stay empty.
  const answer = await bindPage(state, caller, { components: [], dataModel: { sources } })
  // Walks the full list again, so the indexes match the keys made above. The findings block has no
  // source and gets a fixed error. The text at 0 and the action at 7 find no answer and get null.
  return drawBlocksPage(
    state,
    OLD_BLOCKS.map((block, index) => ({
      block,
      bound:
        block.kind === 'findings'
          ? { ok: false, error: 'The old shop’s findings are no longer kept.' }
          : (answer.sources[`block-${index}`] ?? null),
    })),
  )
}
