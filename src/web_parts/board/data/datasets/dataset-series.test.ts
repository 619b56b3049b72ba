/*
 * Checks which series, refusals and notes the chart functions make of small tables. The bound
 * helper builds each dataset from plain rows and the shared COLUMNS, so the keys of the first row
 * decide which columns a test has. Most checks match only a part of the result, and the fields
 * they name are the ones that matter.
 */
import { expect, test } from 'vitest'
import { datasetCategoryOutcome, datasetMultiMeasureSeries, datasetTrendSeries } from './dataset-series'
import type { DatasetColumn, ListTasks, TabularDataset } from './tabular-dataset'

const TEXT = { type: 'string' } as const
/**
 * The declared type and format steer the results: sales can be added up, while rate is a
 * percentage and can't.
 */
const COLUMNS: Readonly<Record<string, DatasetColumn>> = {
  status: { key: 'status', label: 'Status', ...TEXT },
  sales: { key: 'sales', label: 'Sales', type: 'number' },
  rate: { key: 'rate', label: 'Rate', type: 'number', format: 'percent' },
  day: { key: 'day', label: 'Day', type: 'date' },
}

/**
 * The first row must have all keys of the test, and a key that COLUMNS lacks gives no column.
 * Without rows there are no columns either.
 */
function bound(rows: TabularDataset['dataset']['rows'], listTasks?: ListTasks): TabularDataset {
  const columns = Object.keys(rows[0] ?? {}).flatMap((key) => COLUMNS[key] ?? [])
  return { dataset: { columns, rows }, listTasks }
}

const DONE_AND_DOING = [{ status: 'Done' }, { status: 'Doing' }, { status: 'Done' }, { status: '—' }]

test('counts rows where there is nothing to measure, and never in place of a measure', () => {
  const tally = {
    slices: [
      { label: 'Done', value: 2 },
      { label: 'Doing', value: 1 },
    ],
    unit: 'rows',
    format: 'number',
  }
  // The dash stands for an empty cell, so only three of the four rows count.
  expect(datasetCategoryOutcome(bound(DONE_AND_DOING))).toMatchObject({ kind: 'series', series: tally })
  // One "Doing" and one "Done": no label repeats, so there is nothing worth counting.
  expect(datasetCategoryOutcome(bound(DONE_AND_DOING.slice(1, 3)))).toEqual({ kind: 'series', series: null })
  expect(datasetCategoryOutcome(bound(DONE_AND_DOING), 'revenue')).toEqual({
    kind: 'missing-measure',
    metric: 'revenue',
  })
  const options = { options: ['To do', 'Doing', 'Done'].map((label) => ({ label })) }
  const field = { kind: 'field', fieldId: 'f', name: 'Status', fieldType: 'dropdown', config: options } as const
  const list = bound(DONE_AND_DOING, { canEdit: false, columns: { status: field }, rows: [] })
  // "To do" keeps its place although no row has it.
  expect(datasetCategoryOutcome(list)).toMatchObject({ series: { categoryOrder: ['To do', 'Doing', 'Done'] } })
})

test('adds sales up by category, and never rates', () => {
  const rows = [
    { status: 'Won', sales: 3, rate: 10 },
    { status: 'Won', sales: 4, rate: 30 },
  ]
  expect(datasetCategoryOutcome(bound(rows), 'Sales')).toMatchObject({ series: { slices: [{ value: 7 }] } })
  const blank = { status: 'Won', sales: null, rate: null }
  expect(datasetCategoryOutcome(bound([...rows, blank]), 'Sales')).toMatchObject({ series: { skipsBlanks: true } })
  // The two rates of "Won" stay two slices, where the sales above became 3 + 4 = 7.
  expect(datasetCategoryOutcome(bound(rows), 'rate')).toMatchObject({
    series: { slices: [{ value: 10 }, { value: 30 }] },
  })
  expect(datasetMultiMeasureSeries(bound(rows), ['Sales', 'Rate'])).toMatchObject({
    kind: 'refusal',
    code: 'shared-axis',
  })
  // Three names meet two number columns, and that is refused before any name is looked up.
  expect(datasetMultiMeasureSeries(bound(rows), ['Sales', 'Rate', 'Cost'])).toMatchObject({ code: 'too-few-measures' })
  // The column has no currency of its own, so the chart's format brings in the default one.
  const money = datasetMultiMeasureSeries(bound(rows), ['Sales'], null, 12, {}, { Sales: 'currency' })
  expect(money).toMatchObject({
    series: [{ format: 'currency', currency: 'USD', slices: [{ label: 'Won', value: 7 }] }],
  })
})

test('draws a day once, in the order of time', () => {
  const rows = [
    { day: '2024-03-02', sales: 1, rate: 50 },
    { day: '2024-03-01', sales: 2, rate: 40 },
    { day: '2024-03-02', sales: 3, rate: 60 },
  ]
  const points = [
    { label: '2024-03-01', value: 2 },
    { label: '2024-03-02', value: 4 },
  ]
  expect(datasetTrendSeries(bound(rows), 'sales')).toMatchObject({ points, isMoney: false, unit: 'Sales' })
  // The 7 has no day to stand on, so the points stay as they were and only the flag tells of it.
  const undated = { day: null, sales: 7, rate: 10 }
  expect(datasetTrendSeries(bound([...rows, undated]), 'sales')).toMatchObject({ points, skipsBlanks: true })
  // Two rates fall on 2 March, so there is no line. The first two rows alone have one rate a day
  // and can be drawn.
  expect(datasetTrendSeries(bound(rows), 'rate')).toBeNull()
  expect(datasetTrendSeries(bound(rows.slice(0, 2)), 'rate')).toMatchObject({ isPercent: true })
})

test('a sum over a row without a value says so', () => {
  const notesOf = (costs: readonly (number | null)[], format: 'number' | 'percent' = 'number') => {
    const cost = { key: 'cost', label: 'Cost', type: 'number', format } as const
    const rows = costs.map((each) => ({ status: 'Won', sales: 3, cost: each }))
    const columns = [COLUMNS.status, COLUMNS.sales, cost].filter((column) => column !== undefined)
    const series = datasetMultiMeasureSeries({ dataset: { columns, rows } }, ['Sales', 'Cost'], null, 9, {
      allowMixedMeasureKinds: true,
    })
    // A refusal would give false here, which fails each of the checks below, so it can't pass for
    // a missing note.
    return series?.kind === 'series' && series.barNotes?.join(' ')
  }
  expect(notesOf([10, null])).toContain('"Cost"')
  expect(notesOf([10, 5])).toBeUndefined()
  // A percentage is no sum.
  expect(notesOf([10, null], 'percent')).toBeUndefined()
})
