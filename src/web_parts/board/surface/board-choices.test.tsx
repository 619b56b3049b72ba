/*
 * Draws whole boards from small hand-made specs and checks what a reader finds on the screen.
 * `show` takes the nodes, the entries they read and the controls, and builds the two halves of a
 * page: a spec that declares sources and controls, and the bound answers and choices under the
 * same keys. Views load lazily, so each test first awaits something that must appear, and asserts
 * that something is absent only after that.
 */
import { render, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test } from 'vitest'
import { webBoard as Board } from './web-board'

/** What a board's choices, and what a reader may not see, do to its cards and headings. */

const DAYS = ['2026-03-02', '2026-03-03']
const text = (id: string, more: object = {}) => ({ id, component: 'Text', text: `card ${id}`, ...more })
/**
 * The id is also the title and the key of the entry: a node `bars` reads `/sources/bars`, which
 * `show` fills from `entries.bars`.
 */
const over = (id: string, component: string, more: object = {}): Node => {
  return { id, component, title: id, data: { path: `/sources/${id}` }, ...more }
}
/**
 * Serves whole as an entry that the reader has no access to, or lends just its `answer` to an
 * entry of another source.
 */
const withheld = { source: 'shopify.orders', answer: { ok: false, error: 'access_denied' } }
/**
 * The view stands at `cro`, so a node marked `retention` is left out.
 */
const storesOnly = { kind: 'view', view: 'cro', clients: [{ id: 'a', name: 'A' }] }

type Node = { readonly id: string; readonly [property: string]: unknown }
type Entry = { readonly source: string; readonly follows?: readonly string[]; readonly answer: object }

/**
 * The first component becomes the only child of the root, so a test has to list its outermost node
 * first.
 */
function show(components: readonly Node[], entries: Record<string, Entry>, controls: Record<string, object>) {
  const read = Object.entries(entries)
  // `follows` names the controls that an entry depends on. Without it the entry follows none, even
  // if the board has controls.
  const sources = read.map(([key, { source, follows = [] }]) => [key, { source, dependsOnControls: follows }])
  // The spec learns only the kind of each control; what is chosen in it goes into `bound`.
  const kinds = Object.entries(controls).map(([key, control]) => [key, { kind: Reflect.get(control, 'kind') }])
  const spec = {
    components: [{ id: 'root', component: 'Column', children: [components[0]?.id] }, ...components],
    dataModel: { sources: Object.fromEntries(sources) },
    controls: Object.fromEntries(kinds),
  }
  const bound = { sources: Object.fromEntries(read.map(([key, { answer }]) => [key, answer])), controls }
  const draw = { weekStart: '2026-03-09', controlValues: {}, theme: null, brand: null }
  const page = { format: 'a2ui', spec, bound }
  const content = { kind: 'layout', draw: { ...draw, page }, dashboardId: 'd1' } as const
  return render(<Board content={content} workspaceId="w1" fallback="unread" />).container
}

// The row under `emails` loses both cards, one to the view and one to the denied access, so its
// section has nothing left and the heading must go too. The `stores` section keeps a card and
// proves that the board was drawn at all; otherwise a blank page would pass the check for the
// missing heading.
test('a section goes with its last card, whether the view leaves that out or nobody may see it', async () => {
  const section = (id: string, ...children: string[]) => ({ id, component: 'Section', title: `About ${id}`, children })
  show(
    [
      { id: 'page', component: 'Column', children: ['stores', 'emails'] },
      ...[section('stores', 'shown'), section('emails', 'row')],
      { id: 'row', component: 'Row', children: ['left-out', 'withheld'] },
      ...[text('shown'), text('left-out', { view: 'retention' }), over('withheld', 'MetricCard')],
    ],
    { withheld },
    { view: storesOnly },
  )
  await screen.findByText('card shown')
  screen.getByText('About stores')
  expect(screen.queryByText('About emails')).toBeNull()
})

// The one card belongs to another view, so the page has to state that it is empty instead of
// staying blank.
test('a page that its view empties says so', async () => {
  show([text('left-out', { view: 'retention' })], {}, { view: storesOnly })
  await screen.findByText('This page has nothing that you can see.')
})

// Both runs draw the same figures and differ only in the switch. Revenue of 120 against 100 is up
// by €20.00, sessions of 120 against 100 are up by 20.0%, and the client brings its 7.5%
// ready-made.
test.each([
  { on: true, badge: 'Up €20.00' },
  { on: false, badge: 'No comparison is chosen.' },
])('changes are shown as the comparison switch says (on: $on)', async ({ on, badge }) => {
  const period = (startDate: string, endDate: string, gross: number) => ({ startDate, endDate, gross, currency: 'EUR' })
  const pair = {
    ...{ currentPeriod: period('2026-03-02', '2026-03-08', 120), priorPeriod: period('2026-02-23', '2026-03-01', 100) },
    ...{ comparable: true, measureUnit: 'money', measureId: 'revenue' },
  }
  const visits = (value: string) => ({
    dimensionHeaders: [{ name: 'deviceCategory' }],
    metricHeaders: [{ name: 'sessions', type: 'TYPE_INTEGER' }],
    rows: [{ dimensionValues: [{ value: 'mobile' }], metricValues: [{ value }] }],
  })
  const report = { ...visits('120'), priorPeriodCategories: { report: visits('100'), benchmark: 'previous_period' } }
  const client = {
    ...{ clientId: 'a', name: 'Harbour Hall', status: 'ok', currency: 'EUR', klaviyoRevenue: 50 },
    changes: { klaviyoRevenue: '+7.5%' },
  }
  // The chart asks for a comparison by itself, so the run with the switch off shows that the
  // reader's choice wins over the node.
  const asked = { metric: 'sessions', groupBy: 'deviceCategory', comparison: 'period-over-period' }
  const container = show(
    [
      { id: 'page', component: 'Column', children: ['badge', 'bars', 'clients'] },
      over('badge', 'DeltaBadge'),
      over('bars', 'BarChart', asked),
      over('clients', 'KlaviyoClientCards'),
    ],
    {
      badge: { source: 'shopify.orders', follows: ['vs'], answer: { ok: true, data: pair } },
      bars: { source: 'ga4.report', follows: ['vs'], answer: { ok: true, data: report } },
      clients: { source: 'klaviyo.revenue', follows: ['vs'], answer: { ok: true, data: { clients: [client] } } },
    },
    { vs: { kind: 'compare', on } },
  )
  await screen.findByText(badge, { exact: false })
  // Each of the three cards has its own lazy view, so each is awaited. Without this, the checks
  // below could find no percentage merely because the card wasn't drawn yet.
  await expect.poll(() => container.textContent).toContain('120')
  await screen.findByText('Harbour Hall')
  // `on` is the expected result too: the percentage must be there when the switch is on and gone
  // when it is off.
  expect(container.textContent?.includes('20.0%')).toBe(on)
  expect(container.textContent?.includes('7.5%')).toBe(on)
})

// The same store is chosen in both runs, and only `follows` differs. A choice that the chart's
// entry doesn't depend on must not put the store's name in the heading.
test.each([
  { follows: ['store'], title: 'Revenue of Harbour' },
  { follows: [], title: 'Revenue by store' },
])('a heading names a store if its chart follows the choice: "$title"', async ({ follows, title }) => {
  // The control holds the store's address while the heading shows its label, so the data has to
  // carry both.
  const harbour = {
    ...{ id: 'a', label: 'Harbour', address: 'harbour.example', currency: 'EUR' },
    days: DAYS.map((date) => ({ date, revenue: 100, orders: 1 })),
    totals: { revenue: 200, orders: 2 },
  }
  const days = DAYS.map((date) => ({ date, revenue: 100, orders: 1 }))
  const byStore = {
    ...{ window: { startDate: DAYS[0], endDate: DAYS[1] }, stores: [harbour], total: { currencies: ['EUR'], days } },
  }
  const lines = { measures: ['revenue'], groupBy: 'day', series: 'store', measureSwitch: true }
  const data = { source: 'shopify.orders', currency: 'EUR', byStore }
  show(
    [{ id: 'part', component: 'Section', title: 'Stores', children: ['chart'] }, over('chart', 'LineChart', lines)],
    { chart: { source: 'shopify.orders', follows, answer: { ok: true, data } } },
    { store: { kind: 'store', store: 'harbour.example', choices: ['harbour.example'] } },
  )
  await screen.findByRole('heading', { level: 3, name: title })
})

// The first card is a readable Shopify one, and the second varies. Two Shopify cards share a mark;
// a readable GA4 card beside it leaves no mark that fits both; a GA4 card that is withheld doesn't
// count, so the Shopify mark is back.
test.each([
  { source: 'shopify.orders', answer: { ok: true, data: {} }, mark: './connector-icons/shopify.svg' },
  { source: 'ga4.report', answer: { ok: true, data: {} }, mark: undefined },
  { source: 'ga4.report', answer: withheld.answer, mark: './connector-icons/shopify.svg' },
])('a heading has the mark of all figures under it: $source, $answer', async ({ source, answer, mark }) => {
  show(
    [
      { id: 'part', component: 'Section', title: 'Shop', view: 'cro', children: ['row'] },
      { id: 'row', component: 'Row', children: ['one', 'two'] },
      ...[over('one', 'MetricCard'), over('two', 'MetricCard')],
    ],
    { one: { source: 'shopify.orders', answer: { ok: true, data: {} } }, two: { source, answer } },
    {},
  )
  const heading = await screen.findByRole('heading', { name: 'Shop' })
  // Without an image the chain ends in `undefined`, which is just what the second row expects.
  expect(within(heading).queryByRole('presentation')?.getAttribute('src')).toBe(mark)
})

// Applying the dates as they stand must not bring up the notice, but leaving the bound store for
// all stores must. The check for absence has to come before the store is changed.
test('whoever chooses something else is told where that is done', async () => {
  const dates = { kind: 'dateRange', preset: 'last_28_days', start: '2026-02-11', end: '2026-03-10' }
  show([text('shown')], {}, { dates, store: { kind: 'store', store: 'a.example', choices: ['a.example'] } })
  // The button is looked up when this is called, which is after the dates menu was opened.
  const apply = async () => userEvent.click(await screen.findByRole('button', { name: 'Apply' }))
  await userEvent.click(await screen.findByRole('button', { name: /^Dates/ }))
  await apply()
  expect(screen.queryByText(/on the web/)).toBeNull()
  await userEvent.click(screen.getByRole('button', { name: /a\.example/ }))
  await userEvent.click(screen.getByRole('menuitemradio', { name: 'All stores' }))
  await screen.findByText(/on the web/)
})
