/*
 * Runs whole specifications through the parser and compares the error text, with an empty text
 * standing for success. The cases follow the stages: shape, tree, pages, and then the rules for
 * single components and their links. Small builders make valid nodes, so that a case spells out
 * just the property it is about. Expected errors are mostly fragments, since a faulty
 * specification may raise several issues in one stage.
 */
import { expect, test } from 'vitest'
import { parseA2uiSpec } from './parse-a2ui-spec'

/**
 * Looser than the real component type, so that the cases can hold unknown components and wrong
 * properties.
 */
type Node = { readonly id: string; readonly component: string; readonly [property: string]: unknown }

const data = { path: '/sources/orders' }
const card = (id: string, more = {}): Node => ({ id, component: 'MetricCard', title: id, data, ...more })
const trend = (id: string, more = {}): Node => {
  return { id, component: 'TrendChart', title: id, data, metric: 'revenue', groupBy: 'day', ...more }
}
const column = (id: string, ...children: string[]): Node => ({ id, component: 'Column', children })

/**
 * Its only source is "orders", which the shared `data` pointer names. `more` adds or replaces
 * top-level keys such as `pages` and `controls`.
 */
function surface(components: readonly Node[], more = {}) {
  return { components, dataModel: { sources: { orders: { source: 'shopify.orders' } } }, ...more }
}

/** The error, or an empty text for a board that can be drawn. */
function errorOf(value: unknown): string {
  const parsed = parseA2uiSpec(value)
  return parsed.ok ? '' : parsed.error
}

test('a specification comes back as it was, to the last key', () => {
  // The text has `children` before `id`, a source called "__proto__" and an unknown key at the
  // end. `JSON.parse` makes "__proto__" an ordinary own key, and comparing the text shows that
  // neither order nor keys were lost.
  const text = `{"page":{"id":"p"},"dataModel":{"sources":{"__proto__":{"source":"ga4.report"}}},"components":[{"children":[],"id":"root","component":"Column"}],"later":1}`
  const parsed = parseA2uiSpec(JSON.parse(text))
  expect(parsed.ok && JSON.stringify(parsed.spec)).toBe(text)
})

// The name "constructor" exists on every plain object, so a careless lookup would take it for a
// known component. That case also has no root, but the component's name is reported first. In the
// last case `derive` decides how the entry is read, although `source` is there as well.
test.each([
  { value: null, error: '(root): ' },
  { value: { components: 'none' }, error: 'components: ' },
  // The first stage that finds something is the only one that speaks.
  {
    value: surface([column('a', 'b'), { id: 'b', component: 'constructor' }]),
    error: 'unknown component "constructor"',
  },
  {
    value: { components: [], dataModel: { sources: { x: { derive: { op: 'power', of: [] }, source: 'ga4.report' } } } },
    error: 'dataModel.sources.x.derive.op: ',
  },
])('a malformed specification says "$error"', ({ value, error }) => {
  expect(errorOf(value)).toContain(error)
})

/**
 * A chain of columns, one in the other. `deep(3)` gives "root", "c1" and "c2", the last without
 * children.
 */
const deep = (levels: number) =>
  Array.from({ length: levels }, (_, level) =>
    column(level === 0 ? 'root' : `c${level}`, ...(level < levels - 1 ? [`c${level + 1}`] : [])),
  )

// Depth counts the root as the first level, so eight levels end at "c7" and the ninth, "c8", is
// refused. In the last case "a" and "b" hold each other but hang from nothing, and both are
// reported as unreachable.
test.each([
  { name: 'eight levels', components: deep(8), error: '' },
  { name: 'nine levels', components: deep(9), error: 'components.c8: nesting deeper than 8 levels' },
  { name: 'two roots', components: [column('root'), column('root')], error: 'components.root: duplicate component id' },
  { name: 'no root', components: [column('a')], error: 'components: no component with id "root"' },
  { name: 'a missing child', components: [column('root', 'a')], error: 'references undefined component id "a"' },
  {
    name: 'a child listed twice',
    components: [column('root', 'a', 'a'), card('a')],
    error: 'listed as a child 2 times',
  },
  { name: 'a cycle', components: [column('root', 'a'), column('a', 'root')], error: 'cycle detected' },
  {
    name: 'a cycle beside the tree',
    components: [column('root'), column('a', 'b'), column('b', 'a')],
    error: 'components.a: unreachable from "root" — every component must be a descendant of the root; components.b: ',
  },
])('$name', ({ components, error }) => {
  const found = errorOf(surface(components))
  // `toContain('')` would hold for any text, so a case without an error needs the exact
  // comparison.
  if (error) expect(found).toContain(error)
  else expect(found).toBe('')
})

test('a page is drawn with an account switcher that offers none, and with cards of one view', () => {
  const site = { kind: 'account', connectorType: 'google_analytics', accounts: [] }
  const components = [column('root', 'a'), card('a', { view: 'cro', source: 'shopify' })]
  expect(errorOf(surface(components, { controls: { site } }))).toBe('')
})

/**
 * "c" lies inside "b", not directly under the root. It belongs to the page of "b", and no page may
 * list it.
 */
const PAGED = [column('root', 'a', 'b'), card('a'), column('b', 'c'), card('c')]

test.each([
  { pages: [['a'], ['b']], names: ['Sales', 'Costs'], error: '' },
  { pages: [['a'], ['b']], names: ['Sales', 'sales'], error: 'pages.1: two pages have the same name "sales"' },
  { pages: [['a'], ['c']], names: ['Sales', 'Costs'], error: '"c" is not a top-level card' },
  { pages: [['a', 'b'], ['b']], names: ['Sales', 'Costs'], error: 'pages.1.children: "b" is already on page "p0"' },
])('pages $pages called $names', ({ pages, names, error }) => {
  // Page ids come from the position, which is why a message can name "p0" as the page that already
  // has a card.
  const list = pages.map((children, index) => ({ id: `p${index}`, name: names[index], children }))
  const found = errorOf(surface(PAGED, { pages: list }))
  if (error) expect(found).toContain(error)
  else expect(found).toBe('')
})

// The tiles are called "m0", "m1" and so on, beside one chart "t1". A linked group needs a tile
// that starts shown, a chart can have only one tile, and a tile that points to itself points to a
// metric card, not a chart.
test.each([
  { tiles: [{ shows: 't1', shown: true }], error: '' },
  { tiles: [{ shows: 't1' }], error: 'no linked tile in "root" starts "shown"' },
  { tiles: [{ shown: true }], error: '"shown" needs "shows"' },
  { tiles: [{ shows: 'm0', shown: true }], error: '"m0" is a MetricCard — a tile can only show' },
  { tiles: [{ shows: 't1', shown: true }, { shows: 't1' }], error: '"t1" is already shown by "m0"' },
])('tiles that show charts: $tiles', ({ tiles, error }) => {
  const cards = tiles.map((tile, index) => card(`m${index}`, tile))
  const root = column('root', 't1', ...cards.map(({ id }) => id))
  const found = errorOf(surface([root, trend('t1'), ...cards]))
  if (error) expect(found).toContain(error)
  else expect(found).toBe('')
})

const category = { title: 'x', data, groupBy: 'channel' }
const row = { component: 'WeeklyGridRow', label: 'x', data, measure: 'orderCount' }

// Each node stands alone under the root. Some cases break the shape, such as a key the component
// doesn't take; others break a rule between properties, such as `formats` naming "c" when the
// measures are "a" and "b".
test.each([
  { node: { component: 'GroupedBarChart', ...category, measures: ['a', 'b'], metric: 'a' }, error: 'Unrecognized key' },
  { node: { component: 'DeltaBadge', title: 'x', data, format: 'currency' }, error: 'Unrecognized key' },
  { node: { component: 'CallBoard', title: 'x', scorecardId: 'x' }, error: 'a scorecard id is a UUID' },
  { node: { component: 'CallBoard', title: 'x', scorecardId: '00000000-0000-0000-0000-00000000000A' }, error: '' },
  {
    node: { ...trend('x'), compareLayout: 'lines', compare: 'previous_period' },
    error:
      'compareLayout: TrendChart "compareLayout" draws this year beside last year — it needs "compare": "prior_year" (got "previous_period")',
  },
  {
    node: { ...trend('x'), component: 'AreaChart', metric: 'bounceRate', seriesBy: 'country', compare: 'prior_year' },
    error: 'a split chart draws one period only',
  },
  {
    node: { component: 'StackedBarChart', ...category, measures: ['sessions'], mode: 'stacked' },
    error: 'a StackedBarChart stacks 2-3 measures — or ONE measure split by "seriesBy"',
  },
  {
    node: { component: 'LineChart', ...category, groupBy: 'week', measures: ['revenue'], series: 'store' },
    error: 'groupBy: with "series":"store" the lines run over days, so "groupBy" is "day"',
  },
  {
    node: { component: 'LineChart', ...category, measures: ['a', 'b'], formats: { c: 'currency' } },
    error: 'formats.c: "formats" names "c"',
  },
  {
    node: { component: 'FunnelChart', title: 'x', data, steps: ['sessions', 'sessions'] },
    error: 'a funnel step can appear only once',
  },
  { node: { component: 'Insights', cites: ['a', 'a'] }, error: 'cites.1: "a" is cited twice' },
])('$node.component says "$error"', ({ node, error }) => {
  // The id is set last, so that it is "x" for nodes with and without an id of their own.
  const found = errorOf(surface([column('root', 'x'), { ...node, id: 'x' }]))
  if (error) expect(found).toContain(error)
  else expect(found).toBe('')
})

test('a rate needs what it is divided by, and nothing else takes that', () => {
  const grid = { id: 'grid', component: 'WeeklyGrid', title: 'x', weeks: 8, children: ['row'] }
  // `more` comes last and so can replace the row's measure.
  const withRow = (more: object) => errorOf(surface([column('root', 'grid'), grid, { ...row, id: 'row', ...more }]))
  expect(withRow({ kind: 'count' })).toBe('')
  expect(withRow({ kind: 'rate' })).toContain('a rate row needs "per"')
  // A source that reports the rate of each week needs none.
  expect(withRow({ kind: 'rate', measure: 'conversion_rate' })).not.toContain('"per"')
  // `per` is refused here, though the same property is what a rate row asks for.
  expect(withRow({ kind: 'money', per: 'sessions' })).toContain('a money row sums one measure')
})
