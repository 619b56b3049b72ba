/*
 * Runs small specifications through the whole of `parseA2uiSpec` and compares the text that an
 * author would read. Each one has a root, a single card and a single entry called "it", so a case
 * varies only the entry, the card or the controls. One table covers what entries ask of their
 * sources, the next covers how a card fits its entry, and a last test brings its own controls. An
 * empty expected text means that the specification is accepted.
 */
import { expect, test } from 'vitest'
import type { DeclaredControls } from '../../contract/declared-controls'
import type { A2uiSourceDescriptor, A2uiSourceLeaf } from '../../contract/surface-spec'
import { parseA2uiSpec } from '../parsing/parse-a2ui-spec'

/**
 * Shared by both account controls. The value is what the params check fills in for an entry that
 * follows one of them.
 */
const accounts = [{ value: 'p', label: 'Main' }]
/**
 * Kinds that can clash with themselves come in pairs: "weeks" and "more", "vs" and "against". The
 * two date ranges differ in their zone, and the two account controls in their connector type.
 * There is no view control here; the last test declares one by itself.
 */
const CONTROLS: DeclaredControls = {
  dates: { kind: 'dateRange' },
  pacific: { kind: 'dateRange', timeZone: 'America/Los_Angeles' },
  weeks: { kind: 'weekRange' },
  more: { kind: 'weekRange' },
  vs: { kind: 'compare' },
  against: { kind: 'compare' },
  country: { kind: 'filter', dimension: 'country', choices: ['Norway'] },
  store: { kind: 'store' },
  client: { kind: 'client' },
  model: { kind: 'attributionModel' },
  shop: { kind: 'account', connectorType: 'shopify', accounts },
  site: { kind: 'account', connectorType: 'google_analytics', accounts },
}

/**
 * Names "card" as its only child, so each card that a case passes has to keep that id.
 */
const root = { id: 'root', component: 'Column', children: ['card'] }
/**
 * The path points at the entry that `errorOf` stores under "it". Other cards spread this one to
 * keep its id, title and data.
 */
const metric = { id: 'card', component: 'MetricCard', title: 'Card', data: { path: '/sources/it' } }

/** What the author is told, without the place of the entry. */
function errorOf(it: A2uiSourceDescriptor, card: object = metric, controls: object = CONTROLS): string {
  // The card and the controls are parsed along with the entry, so a case meant for one rule also
  // has to satisfy the others, or their messages would turn up in its result.
  const parsed = parseA2uiSpec({ components: [root, card], dataModel: { sources: { it } }, controls })
  // Shortens "dataModel.sources.it.derive.of.0.source" to "derive.of.0.source". Paths that start
  // with "components" or "controls" don't hold the prefix and stay whole.
  return parsed.ok ? '' : parsed.error.replaceAll('dataModel.sources.it.', '')
}

/**
 * `follows` lists control names with spaces between them, so "dates vs store" becomes three.
 */
const entry = (source: string, follows = '', params?: A2uiSourceLeaf['params']): A2uiSourceLeaf => {
  // Spreading an empty string or undefined adds no key. An entry without controls or params
  // therefore lacks these fields, rather than having them empty.
  return { source, ...(follows && { dependsOnControls: follows.split(' ') }), ...(params && { params }) }
}
/**
 * `as const` keeps "add" a literal type, which a plain string would lose. A single operand is
 * enough for the rules that refuse an operand whatever its neighbours do.
 */
const sum = (...of: A2uiSourceLeaf[]) => ({ derive: { op: 'add', of } }) as const
const OPERAND = 'is one operand of a calculation — a calculated figure'
/**
 * Rows that append only a space to this leave the list of sources open; the others spell the list
 * out.
 */
const CAN = 'These sources can:'

// The first five rows are accepted, and each marks the edge of a rule: two week ranges may stand
// together, a date range may carry the zone that its source keeps, operands may follow a store
// control if all do, and an unknown source isn't refused here. "constructor" shows that a name
// every object inherits doesn't count as a declared control. In the last row `names` holds only
// text and passes, so the path leads to the numbers in `rows.list`.
test.each<[A2uiSourceDescriptor, string]>([
  [entry('shopify.orders', 'dates vs store'), ''],
  [entry('shopify.orders', 'weeks more'), ''],
  [entry('tiktok_shop.performance', 'pacific'), ''],
  [sum(entry('shopify.orders', 'store'), entry('shopify.orders', 'store')), ''],
  [entry('nobody.knows', 'dates'), ''],
  [
    entry('shopify.orders', 'constructor'),
    'dependsOnControls: "constructor" does not resolve — controls has no "constructor" entry',
  ],
  [
    entry('ga4.report', '', { board_filter: {} }),
    'params.board_filter: "board_filter" is set by a board filter control, never written into a spec — declare a {"kind":"filter"} control and name it in "dependsOnControls" instead',
  ],
  [
    sum(entry('meta.ads_insights')),
    'derive.of.0.source: "meta.ads_insights" does not report a single number, so it cannot be part of a calculation — these can: quickbooks.report, harvest.capacity, asana.workload, agency.client_rollup, shopify.orders, ga4.report',
  ],
  [
    sum(entry('ga4.report', 'country')),
    `derive.of.0.dependsOnControls: "ga4.report" ${OPERAND} cannot follow the filter control "country", because its other figures would stay unfiltered`,
  ],
  [
    sum(entry('ga4.report', 'vs')),
    `derive.of.0.dependsOnControls: "ga4.report" ${OPERAND} has no prior period to compare against, so it cannot follow the compare control "vs"`,
  ],
  [
    sum(entry('shopify.orders', 'store'), entry('shopify.orders')),
    `derive.of.0.dependsOnControls: "shopify.orders" ${OPERAND} can follow the store control "store" only when every figure in it does, or one figure would read one shop while the others read every shop`,
  ],
  [
    sum(entry('shopify.orders', 'shop'), entry('shopify.orders')),
    `derive.of.0.dependsOnControls: "shopify.orders" ${OPERAND} can follow the account control "shop" only when every figure in it does, or one figure would read one account while the others read every account`,
  ],
  [
    entry('shopify.orders', 'site'),
    'dependsOnControls: "shopify.orders" cannot follow the account control "site" — it reads no account of that system. Leave it off "dependsOnControls"',
  ],
  [
    entry('shopify.orders', 'client'),
    'dependsOnControls: "client" is a client control, which chooses the client of the whole board and changes no single read. Leave it off "dependsOnControls"',
  ],
  [
    entry('hubspot.crm', 'weeks'),
    `dependsOnControls: "hubspot.crm" cannot follow the week-range control "weeks" — it does not read a date range. ${CAN} `,
  ],
  [entry('quickbooks.report', 'weeks', { report: 'balance_sheet' }), ' (quickbooks.report only for "profit_and_loss")'],
  [
    entry('hubspot.crm', 'dates'),
    `dependsOnControls: "hubspot.crm" cannot follow the date-range control "dates" — it does not filter by a date range here. ${CAN} dataset.user, `,
  ],
  [
    entry('shopify.orders', 'country'),
    `dependsOnControls: "shopify.orders" cannot follow the filter control "country" — it cannot be narrowed to one channel, device or country, so its block would show everything while the filter says otherwise. ${CAN} ga4.report. Leave it off "dependsOnControls"; the board says the filter does not apply to it`,
  ],
  [
    entry('hubspot.crm', 'vs'),
    `dependsOnControls: "hubspot.crm" cannot follow the compare control "vs" — it has no prior period to compare against. ${CAN} dataset.user, shopify.orders, shopify.analytics, ga4.report, klaviyo.revenue`,
  ],
  [
    entry('ga4.report', 'store'),
    `dependsOnControls: "ga4.report" cannot follow the store control "store" — it cannot be narrowed to one shop here, so its block would keep showing every shop while the picker says otherwise. ${CAN} `,
  ],
  [
    entry('ga4.report', 'model'),
    `dependsOnControls: "ga4.report" cannot follow the attribution model control "model" — it is not read under an attribution model. ${CAN} triple_whale.attribution. Leave it off "dependsOnControls"`,
  ],
  [
    entry('shopify.orders', 'dates weeks'),
    'dependsOnControls: follows "dates" and "weeks", but a block can follow only one date control — both set the dates it reads. Keep one of them in "dependsOnControls"',
  ],
  [
    entry('shopify.orders', 'pacific'),
    'dependsOnControls: follows the date range "pacific", which counts America/Los_Angeles days, but "shopify.orders" keeps UTC days. Take "timeZone" off that control, or follow another one',
  ],
  [
    entry('tiktok_shop.performance', 'dates'),
    'dependsOnControls: follows the date range "dates", which counts UTC days, but "tiktok_shop.performance" keeps its days in America/Los_Angeles. Add "timeZone": "America/Los_Angeles" to that control',
  ],
  [
    entry('shopify.orders', 'vs against'),
    'dependsOnControls: follows "vs" and "against", but a block can follow only one compare control — each picks what its change is measured against. Keep one of them in "dependsOnControls"',
  ],
  [
    entry('dataset.user', 'vs'),
    'dependsOnControls: a file has no previous period of its own — it can follow "compare" only beside a "dateRange" control, which cuts both periods from its first date column. Add that control to "dependsOnControls", or take "compare" off',
  ],
  [
    entry('shopify.orders', 'store', { store: 'a' }),
    `params.store: names a shop in "store" and also follows the store control "store" — the board's store picker decides which shop this block reads. Take "store" out of its params`,
  ],
  [
    entry('ga4.report', 'site', { property_id: 'p' }),
    `params: names an account in "property_id" and also follows the account control "site" — the board's account switcher decides which account this block reads. Take "property_id" out of its params`,
  ],
  [
    entry('shopify.orders', 'store shop'),
    'dependsOnControls: follows the store control "store" and the account control "shop", which both decide which shop this block reads. Keep one of them in "dependsOnControls"',
  ],
  [
    entry('dataset.user', '', { rows: { list: [1, 2] }, names: ['a'] }),
    'params.rows.list: params name what to read and never hold figures',
  ],
])('%o says "%s"', (source, error) => {
  // A space at either end of the expected text marks it as a fragment, which has to occur
  // somewhere in the message; so does the "params.rows" row, whose message goes on. Other rows
  // must match in full, the empty ones included, which as fragments would match anything. Rows
  // that spell out a list of sources, such as the one for "vs" over "hubspot.crm", have to be
  // updated when that list changes.
  const found = errorOf(source)
  // A list of sources grows with the registry.
  if (error.endsWith(' ') || error.startsWith(' ') || error.startsWith('params.rows')) expect(found).toContain(error)
  else expect(found).toBe(error)
})

/**
 * Grouped by month to suit the books. Cases over other sources override `groupBy` and `metric`
 * where they need to.
 */
const trend = { ...metric, component: 'TrendChart', metric: 'income', groupBy: 'month' }
/**
 * Used twice with the same date range: accepted in a MetricCard and refused in a TrendChart, which
 * shows that the card makes the difference.
 */
const books = entry('quickbooks.report', 'dates', { report: 'profit_and_loss' })
const file = entry('dataset.user')

// Here the expected paths start at "components.card", since the fault lies in the pairing of card
// and entry. The first row is accepted as the counterpart of the second. In the citation row both
// ids are unknown, but the message starts with "x", as an Insights block reports its first bad
// citation.
test.each<[string, A2uiSourceDescriptor, object, string]>([
  ['the books as one figure', books, metric, ''],
  [
    'the books by month',
    books,
    trend,
    'components.card.data: TrendChart charts the books month by month, so it cannot follow the date-range control "dates": QuickBooks reports whole months, and most date ranges would cut the first and last months short while still labelling them as whole months. Over the books a date range can drive a MetricCard or a DataTable — show the figures there, or take "dependsOnControls" off this chart\'s source.',
  ],
  [
    'rows that dates don’t change',
    entry('harvest.capacity', 'dates'),
    { ...metric, component: 'ProgressBar' },
    'components.card.data: ProgressBar cannot follow the date-range control "dates" over "harvest.capacity" — this way of showing it does not change with the dates, so the picker would move nothing. Show it in a MetricCard, or take "dependsOnControls" off this source',
  ],
  [
    'a calculation in a table',
    sum(entry('shopify.orders')),
    { ...metric, component: 'DataTable' },
    'components.card.data: "it" is a calculated figure, which only a MetricCard can show',
  ],
  [
    'another source than the only one',
    file,
    { ...metric, component: 'FindingsList' },
    'components.card.data: a FindingsList reads only agent.findings, got "dataset.user"',
  ],
  [
    'a line without a column',
    file,
    { ...metric, sparkline: true },
    `components.card.sparkline: "sparkline" can't be drawn here — the card names no column to work its figure out of, so there is no line to draw under it.`,
  ],
  [
    'an earlier period by week',
    entry('ga4.report'),
    { ...trend, groupBy: 'week', compare: 'previous_period' },
    'components.card.compare: TrendChart "compare": "previous_period" over "ga4.report" is drawn day by day only — set "groupBy": "day" (got "week"), or drop "compare"',
  ],
  [
    'a switch to a figure that isn’t read',
    entry('ga4.report', '', { metrics: ['sessions', { name: 'totalUsers' }] }),
    { ...trend, metric: 'sessions', groupBy: 'day', measureSwitch: true },
    'components.card.measureSwitch: "measureSwitch" redraws the report this TrendChart\'s entry already reads',
  ],
  [
    'a column of a source without any',
    entry('ga4.report'),
    { ...metric, column: 'Hours', aggregate: 'total' },
    'components.card.column: "column" and "aggregate" work out one figure from a spreadsheet',
  ],
  [
    'an unknown citation',
    file,
    { id: 'card', component: 'Insights', cites: ['x', 'y'] },
    'components.card.cites: cites "x", which is not a component on this surface',
  ],
])('%s', (_name, source, card, error) => {
  const found = errorOf(source, card)
  // Only the start is compared, so a row may stop before the end of a long message. Any text
  // starts with an empty one, which is why the accepted case needs the exact comparison below.
  if (error) expect(found.startsWith(error)).toBe(true)
  else expect(found).toBe('')
})

test('a Klaviyo source of one account can’t stand beside a view switch, nor dates in an unknown zone', () => {
  // Replaces `CONTROLS` instead of adding to it. The entry doesn't name the view control, and is
  // refused all the same because the control is on the board.
  const view = { view: { kind: 'view' } }
  expect(errorOf(entry('klaviyo.performance'), metric, view)).toBe(
    `source: "klaviyo.performance" reads one Klaviyo account whatever the view control "view" lists, so it cannot sit on a board with a view switch — use "klaviyo.revenue", which follows the view's clients`,
  )
  // The entry follows no control here, so the refusal comes from the declaration of the control
  // itself, and its path starts at "controls".
  const moon = { dates: { kind: 'dateRange', timeZone: 'Moon/Tycho' } }
  expect(errorOf(entry('shopify.orders'), metric, moon)).toBe('controls.dates.timeZone: no known time zone')
})
