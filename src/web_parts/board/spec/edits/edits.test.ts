/*
 * Checks that deleting a component leaves a specification that still parses, with data, controls,
 * citations, pages and tile links brought into line, and that a viewer's projection does the same
 * for the cards denied to them. A small builder derives sources and date controls from the metric
 * cards, so a test can tell by id what should have gone. Results are mostly compared as a string
 * of the remaining ids in component order, or as the text of the refusal.
 */
import { expect, test } from 'vitest'
import type { A2uiComponent, A2uiSurface } from '../catalogue/component-schema'
import { deleteNode, subtreeOf } from './delete-node'
import { projectA2uiSpecForViewer } from './project-for-viewer'

const card = (id: string, more: object = {}) =>
  ({ id, component: 'MetricCard', title: id, data: { path: `/sources/${id}` }, ...more }) as A2uiComponent
const box = (component: 'Column' | 'Row' | 'Section', id: string, ...children: string[]): A2uiComponent => {
  return { id, component, children }
}

/**
 * Gives each metric card a source of its own and a date control that only this source follows:
 * card "a" has source "a" and control "a-dates". Keys in `more` replace the derived controls, but
 * not the data model, which is spread last.
 */
function surface(components: readonly A2uiComponent[], more: object = {}): A2uiSurface {
  const cards = components.filter(({ component }) => component === 'MetricCard')
  const sources = cards.map(({ id }) => [id, { source: 'shopify.orders', dependsOnControls: [`${id}-dates`] }])
  const controls = cards.map(({ id }) => [`${id}-dates`, { kind: 'dateRange' }])
  return {
    ...{ components, controls: Object.fromEntries(controls), ...more },
    dataModel: { sources: Object.fromEntries(sources), form: { name: '' } },
  }
}

const BOARD = surface([
  box('Column', 'root', 'row', 'column', 'insights', 'name', 'a'),
  box('Row', 'row', 'b'),
  box('Column', 'column', 'section'),
  box('Section', 'section', 'c'),
  ...['a', 'b', 'c'].map((id) => card(id)),
  { id: 'insights', component: 'Insights', cites: ['a', 'c'] },
  { id: 'name', component: 'TextField', label: 'Name', value: { path: '/form/name' } },
])

const without = (spec: A2uiSurface, id: string) => {
  const edited = deleteNode(spec, id)
  return edited.ok ? edited.spec : edited.error
}
const idsOf = (spec: A2uiSurface | string | null) =>
  typeof spec === 'object' ? spec?.components.map(({ id }) => id).join(' ') : spec

// Deleting "c" empties the Section, and that empties "column", so both go. Deleting "b" is
// refused, because "row" isn't a Section and loses its only child directly.
test.each([
  ['root', 'the root component cannot be deleted'],
  ['x', 'no component with id "x"'],
  ['b', '"row" would be left with no children — delete it instead'],
  ['c', 'root row a b insights name'],
  ['row', 'root column section a c insights name'],
  ['name', 'root row column section a b c insights'],
])('without "%s"', (id, left) => {
  // The copy is taken first, so the last check shows that the deletion left its input alone.
  const before = structuredClone(BOARD)
  expect(idsOf(without(BOARD, id))).toBe(left)
  expect(BOARD).toEqual(before)
})

test('what nothing uses any more goes along', () => {
  const spec = without(BOARD, 'c')
  expect(spec).toMatchObject({ dataModel: { form: { name: '' } } })
  if (typeof spec === 'string') return
  expect([Object.keys(spec.dataModel.sources), Object.keys(spec.controls ?? {})]).toEqual([
    ['a', 'b'],
    ['a-dates', 'b-dates'],
  ])
  expect(spec.components.find(({ id }) => id === 'insights')).toMatchObject({ cites: ['a'] })
  // The block "insights" cites only "a" by now, so it goes with that card.
  expect(idsOf(without(spec, 'a'))).toBe('root row b name')
  const withoutForm = without(BOARD, 'name')
  expect(typeof withoutForm === 'object' && Object.keys(withoutForm.dataModel)).toEqual(['sources'])
})

test('the board keeps its view switch, which no card follows', () => {
  const switched: A2uiSurface = { ...BOARD, controls: { ...BOARD.controls, view: { kind: 'view' } } }
  expect(without(switched, 'c')).toHaveProperty('controls.view')
})

test('pages and tile links are mended', () => {
  // Three pages lose one and two remain. The next deletion leaves a single page, and the list is
  // dropped.
  const pages = ['a', 'b', 'c'].map((id) => ({ id, name: id, children: [id] }))
  const paged = surface([box('Column', 'root', 'a', 'b', 'c'), ...['a', 'b', 'c'].map((id) => card(id))], { pages })
  const two = without(paged, 'a')
  expect(two).toMatchObject({ pages: [{ id: 'b' }, { id: 'c' }] })
  // `Object` keeps `in` from throwing should the deletion answer with an error string.
  expect(typeof two === 'object' && 'pages' in Object(without(two, 'b'))).toBe(false)

  // A surface with `page` may lose its last card, and keeps a root without children.
  const page = surface([box('Column', 'root', 'a'), card('a')], { page: { id: 'p' } })
  expect(without(page, 'a')).toMatchObject({ components: [{ id: 'root', children: [] }] })

  const trend = (id: string) =>
    ({ ...card(id), component: 'TrendChart', metric: 'revenue', groupBy: 'day' }) as A2uiComponent
  const tiles = [card('a', { shows: 'x', shown: true }), card('b', { shows: 'y' })]
  // Tile "a" loses its link together with "x", so the start state `shown` passes to "b", which
  // still has a chart.
  const linked = surface([box('Column', 'root', 'a', 'b', 'x', 'y'), ...tiles, trend('x'), trend('y')])
  const edited = without(linked, 'x')
  expect(typeof edited === 'object' && edited.components.slice(1, 3)).toEqual([
    card('a'),
    card('b', { shows: 'y', shown: true }),
  ])
})

test('a viewer gets the cards that aren’t denied, or nothing', () => {
  // An id that is no top-level card changes nothing, and the same object comes back.
  expect(projectA2uiSpecForViewer(BOARD, new Set(['elsewhere']))).toBe(BOARD)
  expect(idsOf(projectA2uiSpecForViewer(BOARD, new Set(['row', 'a'])))).toBe('root column section c insights name')
  expect(projectA2uiSpecForViewer(BOARD, new Set(['row', 'column', 'insights', 'name', 'a']))).toBeNull()
  expect(subtreeOf(BOARD, 'column')?.map(({ id }) => id)).toEqual(['column', 'section', 'c'])
})
