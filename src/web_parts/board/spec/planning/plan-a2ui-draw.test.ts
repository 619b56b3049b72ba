/*
 * Tests the plan for a whole board and the offer for a single card against one small dataset. One
 * of its columns holds a negative value, which rules out round charts but not bars, so the same
 * rows give both accepted and refused drawings. The helpers build cards and boards that differ
 * only in what a test is about, and both tests of the plan share one set of options in which a
 * question is allowed.
 */
import { expect, test } from 'vitest'
import type { A2uiBound } from '../../contract/bound-answer'
import type { A2uiComponent, A2uiSurface } from '../catalogue/component-schema'
import type { A2uiVariantOrigin } from './draw-plan'
import { honestVariantsFor } from './honest-variants'
import { planA2uiDraw } from './plan-a2ui-draw'

const columns = [
  { key: 'city', label: 'City', type: 'string' },
  { key: 'change', label: 'Change', type: 'number' },
  { key: 'visits', label: 'Visits', type: 'number' },
]
/**
 * The -3 makes a pie or donut of "Change" refused. "Visits" has only positive values, so every
 * single-measure category drawing accepts it.
 */
const rows = [
  { city: 'Bergen', change: -3, visits: 20 },
  { city: 'Leeds', change: 5, visits: 30 },
]
const data = { dataset: { columns, rows } }

const chart = (component: 'BarChart' | 'PieChart' | 'DonutChart', metric: string, id = 'card'): A2uiComponent => {
  // Measure and grouping name the columns by label ("City"), not by key ("city").
  return { id, component, title: 'x', data: { path: '/sources/file' }, metric, groupBy: 'City' }
}
const board = (...components: A2uiComponent[]): A2uiSurface => {
  return { components, dataModel: { sources: { file: { source: 'dataset.user' } } } }
}
const bound: A2uiBound = { sources: { file: { ok: true, data } } }
const options = { asksSoFar: 0, interactive: true, wide: true }

test('only the first card that can’t be drawn asks, and the next one says what it became', () => {
  const spec = board(
    chart('BarChart', 'Change', 'a'),
    chart('PieChart', 'Change', 'b'),
    chart('DonutChart', 'Change', 'c'),
  )
  const { decisions, asked } = planA2uiDraw(spec, bound, options)
  // Card "a" can be drawn, so it doesn't use up the question. Card "b" is the first one refused,
  // and with the donut refused as well, a bar chart and a table are left, just the two that a
  // question needs.
  expect(asked).toBe('b')
  expect(decisions.a).toEqual({ kind: 'draw' })
  expect(decisions.b).toMatchObject({
    kind: 'ask',
    options: [{ component: 'BarChart', recommended: true }, { component: 'DataTable' }],
  })
  expect(decisions.c).toMatchObject({
    ...{ kind: 'draw-disclosed', component: 'BarChart' },
    disclosure: expect.stringMatching(/^Shown as a bar chart — Some values here are negative/),
  })
  // One question asked earlier is enough to stop this board from asking, although card "b" is
  // still refused.
  expect(planA2uiDraw(spec, bound, { ...options, asksSoFar: 1 }).asked).toBeNull()
})

test('a card whose data failed shows that itself, and without any data only its source is judged', () => {
  const spec = board(chart('PieChart', 'Change'))
  const failed: A2uiBound = { sources: { file: { ok: false, error: 'No file.' } } }
  // A failed read gives no offer at all, so the card stays as specified.
  expect(planA2uiDraw(spec, failed, options).decisions.card).toEqual({ kind: 'draw' })
  // With no answer the negative values aren't known, and the source alone doesn't rule out a pie.
  expect(planA2uiDraw(spec, null, options).decisions.card).toEqual({ kind: 'draw' })
})

function offer(node: A2uiComponent, more: { readonly origin?: A2uiVariantOrigin; readonly linked?: boolean } = {}) {
  const input = { node, source: 'dataset.user', params: undefined, data, wide: true, origin: undefined, linked: false }
  return honestVariantsFor({ ...input, ...more }).options.map(({ component }) => component)
}
const table: A2uiComponent = { id: 'card', component: 'DataTable', title: 'x', data: { path: '/sources/file' } }

test('each card is offered the drawings of its family', () => {
  expect(offer(chart('PieChart', 'Visits'))).toEqual(['PieChart', 'BarChart', 'DonutChart', 'DataTable'])
  // A table has no family of its own. The origin in the next case supplies the family, the measure
  // and the grouping.
  expect(offer(table)).toEqual([])
  const origin = { component: 'BarChart', metric: 'Visits', groupBy: 'City' } as const
  // The table comes first because it is the current drawing and is allowed. GroupedBarChart is
  // missing since it is offered only to itself.
  expect(offer(table, { origin })).toEqual(['DataTable', 'BarChart', 'PieChart', 'DonutChart'])
  expect(offer(chart('PieChart', 'Visits'), { linked: true })).toEqual(['PieChart'])
})
