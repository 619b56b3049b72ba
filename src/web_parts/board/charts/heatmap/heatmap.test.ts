/*
 * Checks the heatmap from payload to captions, along with the nouns for dates and the movement by
 * keys. Most cases go through the local gridOf, which wraps short rows of city, week and visits in
 * a payload and runs the real normalizeHeatmapSeries on it. No chart is rendered here.
 */
import { expect, test } from 'vitest'
import { heatmapKeyTarget } from './heatmap-chart'
import { normalizeHeatmapSeries } from './heatmap-series'
import { dateAxisNoun } from './heatmap-texts'

type Cell = string | number | null

const SPEC = { metric: 'Visits', rowBy: 'City', columnBy: 'Week' }

/**
 * Week is declared as a string column, so a date axis in these tests comes from the labels and not
 * from the column type.
 */
function gridOf(rows: readonly (readonly [Cell, Cell, Cell])[], format?: string, spec = SPEC) {
  const columns = [
    { key: 'city', label: 'City', type: 'string' },
    { key: 'week', label: 'Week', type: 'string' },
    { key: 'visits', label: 'Visits', type: 'number', ...(format && { format }) },
  ]
  const payload = { dataset: { columns, rows: rows.map(([city, week, visits]) => ({ city, week, visits })) } }
  return normalizeHeatmapSeries(payload, spec)
}

test('values of one pair are added up, and rows without one are counted', () => {
  // Bergen/A adds up to 6, the lowest cell, and Ghent/B is the highest with 10, hence the shades 0
  // and 1. The fourth row has no week and may only appear in the count of skipped rows.
  const grid = gridOf([
    ['Bergen', 'A', 2],
    ['Ghent', 'B', 10],
    ['Bergen', 'A', 4],
    ['Bergen', null, 4],
  ])
  expect(grid).toMatchObject({
    kind: 'grid',
    rows: ['Bergen', 'Ghent'],
    cells: [
      [{ value: 6, shade: 0 }, null],
      [null, { value: 10, shade: 1 }],
    ],
    captions: [
      '1 cell adds up the Visits of several rows, 2 in all.',
      '1 row was left out because its City, Week or Visits is blank.',
    ],
  })
})

// The row with -1 has no city, so it shows that negatives are looked for before blank rows are
// skipped.
test.each([
  [
    'an unknown column',
    gridOf([], undefined, { metric: 'Sales', rowBy: 'x', columnBy: 'y' }),
    '"Sales" is not a column',
  ],
  ['no name', gridOf([], undefined, { ...SPEC, rowBy: ' ' }), 'No column was named, so the grid has no rows.'],
  ['a text', gridOf([], undefined, { ...SPEC, metric: 'City' }), '"City" does not hold numbers'],
  ['a loss in a row without a name', gridOf([[null, 'A', -1]]), 'below zero in 1 row'],
  [
    'percentages of one pair',
    gridOf(
      [
        ['Bergen', 'A', 1],
        ['Bergen', 'A', 2],
      ],
      'percent',
    ),
    '1 City/Week pair has more than one row',
  ],
])('%s is refused', (_what, series, reason) => {
  // Anything but a refusal is handed over whole, so that the assertion fails on it.
  expect(series?.kind === 'refusal' ? series.reason : series).toContain(reason)
})

test('the highest rows and the latest dates stay, in the order of their axis', () => {
  // C0 has 99 and the others fall from 29 to 9, so C20 and C21 are the two that go.
  const many = Array.from({ length: 22 }, (_, city) => [`C${city}`, 'A', city === 0 ? 99 : 30 - city] as const)
  const rows = gridOf(many)
  expect(rows?.kind === 'grid' && [rows.rows[0], rows.rows.length]).toEqual(['C0', 20])
  expect(rows?.kind === 'grid' && rows.captions[0]).toContain(
    'the largest Visits totals are shown; 2 more are left out',
  )

  // Runs from 2024-01 to 2025-05. With 16 columns kept, the first one left is 2024-02.
  const months = Array.from({ length: 17 }, (_, month) => {
    return ['Bergen', `${2024 + Math.floor(month / 12)}-${String((month % 12) + 1).padStart(2, '0')}`, 1] as const
  })
  // Reversed, so that the order has to come from sorting and not from the rows.
  const columns = gridOf(months.toReversed())
  expect(columns?.kind === 'grid' && [columns.columns[0], columns.captions[0]]).toEqual([
    '2024-02',
    'The latest 16 months are shown; 1 more is left out.',
  ])
})

test('no rows and only zeros have a sentence, and other payloads have nothing', () => {
  expect(gridOf([])?.kind).toBe('empty')
  expect(gridOf([['Bergen', 'A', 0]])).toMatchObject({ note: expect.stringContaining('zero everywhere') })
  expect(normalizeHeatmapSeries({ rows: [] }, SPEC)).toBeNull()
})

test('dates are called what they are', () => {
  const nouns = [
    ['2026-01', '2026-02'],
    ['2026-01-05', '2026-01-19'],
    ['2026-01-05', '2026-01-13'],
    ['2026-01-05', 'x'],
  ]
  expect(nouns.map(dateAxisNoun)).toEqual(['months', 'weeks', 'days', 'dates'])
})

test('the keys walk the grid, and stop at its edges', () => {
  // A grid of 3 rows and 4 columns, with cells counted row by row: index 3 ends the first row, and
  // index 9 lies in the last. Home goes from 6 to 4, the start of its row, and with toEnds to 0.
  const from = (key: string, index: number, toEnds = false) => heatmapKeyTarget(key, index, 3, 4, toEnds)
  expect([from('ArrowRight', 3), from('ArrowDown', 9), from('ArrowDown', 1), from('Home', 6)]).toEqual([3, 9, 5, 4])
  expect([from('End', 0, true), from('Home', 11, true), from('a', 5)]).toEqual([11, 0, null])
})
