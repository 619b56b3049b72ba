/*
 * Checks the order of rows, the params that tables add to a source's read, and the colours that
 * values get. The functions are called directly and no component is rendered. For the params, a
 * small helper builds a spec in which all the given tables show one source.
 */
import { expect, test } from 'vitest'
import type { A2uiSurfaceSpec } from '../contract/surface-spec'
import { badgeTone } from '../data/tables/badge-tone'
import { tableRowTintPalette } from './row-tint'
import { a2uiTableReadParamsOf } from './table-read-params'
import { type SortDirection, sortRowsByColumn, sortTableRows } from './table-sort'

test.each<[SortDirection, string, string]>([
  ['asc', 'step 2, Step 10,  , —', '—, (12), 35%, $1,250'],
  ['desc', 'Step 10, step 2,  , —', '$1,250, 35%, (12), —'],
])('the board’s order and the reader’s own, %s', (direction, texts, numbers) => {
  // No `numeric` is given, so the cells decide: "Step 10" is no number, and all are compared as
  // text, with 2 before 10. The blank and the dash stay last in both directions.
  const byText = sortRowsByColumn(['Step 10', ' ', 'step 2', '—'], { value: (text) => text }, direction)
  expect(byText.join(', ')).toBe(texts)
  // Here the dash counts as minus infinity, so it changes ends with the direction. The others are
  // read as -12, 35 and 1250.
  expect(sortTableRows(['35%', '—', '$1,250', '(12)'], (text) => text, true, direction).join(', ')).toBe(numbers)
})

type Table = { readonly limit?: number; readonly sortBy?: string; readonly order?: SortDirection }

/**
 * The pointer in each node and the key asked for at the end must both name `rows`, or no table
 * would count for the source.
 */
function readParams(source: string, params: Record<string, unknown> | undefined, tables: readonly Table[]) {
  const spec: A2uiSurfaceSpec = {
    components: tables.map((table, index) => {
      const node = { id: `table-${index}`, component: 'DataTable', data: { path: '/sources/rows' }, ...table }
      return node
    }),
    dataModel: { sources: { rows: { source, params } } },
  }
  return a2uiTableReadParamsOf(spec, 'rows')
}

test('a source is read in the order that its tables agree on, and with enough rows', () => {
  const metrics = ['sessions', 'transactions']
  const read = (...tables: Table[]) => readParams('ga4.report', { metrics, dimensions: ['country'] }, tables)
  // These two agree: names are compared in normalised form, and the missing order of the second
  // counts as 'desc'.
  expect(read({ sortBy: 'Sessions ', order: 'desc' }, { sortBy: 'sessions' })?.order_by).toEqual({
    metric: 'sessions',
    desc: true,
  })
  expect(read({ sortBy: 'country', order: 'asc' })?.order_by).toEqual({ dimension: 'country', desc: false })
  // The directions differ and no limit is stated, so the params come back without an `order_by`.
  expect(read({ sortBy: 'sessions', order: 'asc' }, { sortBy: 'sessions', order: 'desc' })).toEqual({
    metrics,
    dimensions: ['country'],
  })
  const named = { name: 'Tenders', limit: 10 }
  expect(readParams('dataset.table', named, [{ limit: 40 }, { limit: 25 }])?.limit).toBe(40)
  // `toBe` asks for the same object: 5 rows are fewer than the stated 10, so nothing is copied.
  expect(readParams('dataset.table', named, [{ limit: 5 }])).toBe(named)
})

test('the most common values have the first colours, and of many values only those', () => {
  // "Done" counts twice, because the blanks around one of them are ignored. The dash and null take
  // no place in the legend.
  const { legend, othersUncoloured, classNameFor } = tableRowTintPalette(['Open', 'Done', ' Done ', '—', null, 'Late'])
  expect(legend.map(({ value }) => value)).toEqual(['Done', 'Open', 'Late'])
  expect(othersUncoloured).toBe(false)
  expect([classNameFor('Done') === legend[0]?.className, classNameFor('—')]).toEqual([true, null])
  // Twelve values that occur once each: five get a colour, and "Value 9" is among the rest.
  const many = tableRowTintPalette(Array.from({ length: 12 }, (_, index) => `Value ${index}`))
  expect([many.legend.length, many.othersUncoloured, many.classNameFor('Value 9')]).toEqual([5, true, null])
})

test('a status has the colour of what it means, and no two values have one colour', () => {
  const texts = ['Done', 'Done', 'At risk', 'At risk', 'Paused', 'Odd']
  const { legend } = tableRowTintPalette(texts, badgeTone)
  // Only one of the two groups matches in each class name. `slice(1)` drops the whole match, and
  // `find(Boolean)` takes the group that is filled.
  const hues = legend.map(({ className }) => /--t-(\w+)|(series-\d)/.exec(className)?.slice(1).find(Boolean))
  expect(hues).toEqual(['green', 'amber', 'series-0', 'series-4'])
})
