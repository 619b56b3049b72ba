/*
 * Checks the layout's rules on plain nodes, without rendering: how a root's children are cut into
 * lines of twelve columns, which texts count as a heading, and when a section takes over a title
 * or a row of figures.
 */
import { expect, test } from 'vitest'
import type { A2uiComponent } from '../../spec/catalogue/component-schema'
import { a2uiRootSegments } from './root-segments'
import { a2uiIsSectionFiguresRow, a2uiSectionOwnsChartTitle } from './sections'
import { a2uiTextIsHeading } from './text-is-heading'

const data = { path: '/sources/x' }
/**
 * Figures made here share the id `f`, which does no harm while only their order counts. Where
 * nodes are looked up by id, each needs its own, as in the last test.
 */
const figure = (width?: 'half'): A2uiComponent => ({ id: 'f', component: 'MetricCard', title: 'f', data, width })
const trend = (width?: 'half' | 'full'): A2uiComponent => {
  return { id: 't', component: 'TrendChart', title: 't', data, metric: 'm', groupBy: 'day', width }
}
const pie: A2uiComponent = { id: 'p', component: 'PieChart', title: 'p', data, metric: 'm', groupBy: 'g' }
const many = (count: number) => Array.from({ length: count }, () => figure())

// A number is the span of one block. Three pies of 4 fill the line and don't grow, and the fourth
// has the next line alone, so it gets 12. In the last case the third figure no longer fits: the
// first grows to 12 - 6 = 6 beside the half, and the third takes 12.
test.each([
  { name: 'a chart alone takes the line', nodes: [trend()], lines: [12] },
  { name: 'two charts fill it', nodes: [trend(), trend()], lines: [6, 6] },
  { name: 'free cards share what is left', nodes: [trend('half'), pie], lines: [6, 6] },
  { name: 'a full line stays as it is', nodes: [pie, pie, pie, pie], lines: [4, 4, 4, 12] },
  { name: 'figures share a row of their own', nodes: [trend(), ...many(4), trend()], lines: [12, '4 tiles', 12] },
  { name: 'too many figures for one row take two', nodes: many(6), lines: [4, 4, 4, 4, 4, 4] },
  { name: 'a width of its own ends a row of figures', nodes: [figure(), figure('half'), figure()], lines: [6, 6, 12] },
])('$name', ({ nodes, lines }) => {
  const segments = a2uiRootSegments(nodes, () => true)
  expect(segments.map((part) => (part.kind === 'block' ? part.span : `${part.nodes.length} tiles`))).toEqual(lines)
})

test('what isn’t drawn takes no place', () => {
  // The pie is dropped before lines are cut; if it still counted, the chart would have to share
  // the 12 columns.
  const segments = a2uiRootSegments([pie, trend()], ({ id }) => id === 't')
  expect(segments).toEqual([{ kind: 'block', node: trend(), span: 12 }])
})

// Blank lines don't count, so the second text has two lines and passes, while `One` and `Two` make
// three. The 161 characters are one more than a caption may have.
test.each([
  ['# Sales', true],
  ['\n## Sales\n\nOrders of all stores\n', true],
  ['## Sales\n- one', false],
  ['## Sales\n## Costs', false],
  ['## Sales\n\nOne\n\nTwo', false],
  ['    # code', false],
  [`# Sales\n${'x'.repeat(161)}`, false],
  ['  ', false],
])('%j is a heading: %s', (text, isHeading) => {
  expect(a2uiTextIsHeading(text)).toBe(isHeading)
})

test('a section with a view takes over its chart’s title, and its row of figures', () => {
  const figures = [1, 2, 3].map((index) => ({ ...figure(), id: `f${index}` }) as A2uiComponent)
  const row: A2uiComponent = { id: 'row', component: 'Row', children: figures.map(({ id }) => id) }
  const board = (section: { view?: 'retention'; children: string[] }) => {
    const nodes = [...figures, row, trend(), { id: 's', component: 'Section', title: 't', ...section } as A2uiComponent]
    return new Map(nodes.map((node) => [node.id, node]))
  }
  expect(a2uiSectionOwnsChartTitle(trend(), board({ view: 'retention', children: ['t'] }))).toBe(true)
  expect(a2uiSectionOwnsChartTitle(trend(), board({ children: ['t'] }))).toBe(false)
  expect(a2uiIsSectionFiguresRow(row, board({ view: 'retention', children: ['row'] }))).toBe(true)
  // The chart beside the row is what makes this false, as it isn't one that moves its tabs into
  // the heading.
  expect(a2uiIsSectionFiguresRow(row, board({ view: 'retention', children: ['row', 't'] }))).toBe(false)
  expect(a2uiIsSectionFiguresRow(row, board({ children: ['row'] }))).toBe(false)
})
