/*
 * Checks the figures worked out of a dataset, from a single column up to a tile's comparison and
 * the totals of a table. Two helpers build the input: one makes a small dataset out of bare cells,
 * the other wraps it in a request with defaults that a case overrides. Expected values are mostly
 * the formatted texts, since rounding, units and the wording of the coverage are part of what is
 * tested.
 */
import { expect, test } from 'vitest'
import { FIRST_SEED } from '../../../../../tests/first-seed'
import { formatFigure } from '../../contract/figure-format'
import { datasetMetric } from './dataset-metric'
import { projectDatasetColumns, resolveDatasetTotals } from './dataset-table-columns'
import { type DatasetTileRequest, datasetTile } from './dataset-tile'
import type { Dataset, DatasetCell, DatasetColumn, DatasetWindow } from './tabular-dataset'

/**
 * Columns get the keys c0, c1 and so on, and cells are placed by position, with null where a row
 * is too short. A column may override its label or type, but an overridden key would no longer
 * match the rows, which keep the numbered ones.
 */
function sheet(columns: readonly Partial<DatasetColumn>[], cells: readonly (readonly DatasetCell[])[]): Dataset {
  const keys = columns.map((_column, index) => `c${index}`)
  return {
    columns: columns.map((column, index) => ({
      key: `c${index}`,
      label: `Column ${index}`,
      type: 'number',
      ...column,
    })),
    rows: cells.map((row) => Object.fromEntries(keys.map((key, index) => [key, row[index] ?? null]))),
  }
}

/**
 * The dataset goes in twice, as the raw payload and as the checked dataset. A case that passes its
 * own data replaces only the payload.
 */
function request(dataset: Dataset, more: Partial<DatasetTileRequest['request']> = {}): DatasetTileRequest['request'] {
  return { source: 'dataset.user', data: { dataset }, dataset, column: 'c0', aggregation: 'total', ...more }
}

const MONEY = { format: 'currency', currency: 'EUR' }
/**
 * In order: the name, the column's overrides, its cells, the request's overrides, the formatted
 * figure and the coverage text.
 */
type Case = [string, Partial<DatasetColumn>, DatasetCell[], Partial<DatasetTileRequest['request']>, string, string]

// Empty cells count neither in a sum nor in a mean: 1, null and 2 average to 3 / 2 = 1.50, not 3 /
// 3. Asking for percent adds the sign to 12 + 40 = 52, but leaves 0.12 + 0.4 as a plain 0.52,
// because nothing tells that the fractions were meant as shares. Money without a settled currency
// keeps its two decimals and loses the symbol.
test.each<Case>([
  [
    'a sum leaves empty cells out',
    { label: 'Sales' },
    [12, null, 30],
    {},
    '42',
    'Total Sales · 2 of 3 rows carry a figure',
  ],
  [
    'a mean is over the filled rows',
    MONEY,
    [1, null, 2],
    { aggregation: 'average' },
    '€1.50',
    'Average Column 0 · 2 of 3 rows carry a figure',
  ],
  [
    'a count is never money',
    MONEY,
    [5, null],
    { aggregation: 'count', format: 'currency' },
    '1',
    'Count of Column 0 · of 2 rows',
  ],
  ['whole percentages stay whole', {}, [12, 40], { format: 'percent' }, '52%', 'Total Column 0 · all 2 rows'],
  ['fractions are not scaled', {}, [0.12, 0.4], { format: 'percent' }, '0.52', 'Total Column 0 · all 2 rows'],
  ['a small sum is no zero', {}, [0.0003, 0.0001], {}, '0.0004', 'Total Column 0 · all 2 rows'],
  [
    'money of no single currency',
    { unsettledCurrency: true },
    [3, 4.5],
    { format: 'currency' },
    '7.50',
    'Total Column 0 · all 2 rows',
  ],
])('%s', (_what, column, cells, more, text, coverage) => {
  const outcome = datasetMetric(
    request(
      sheet(
        [column],
        cells.map((cell) => [cell]),
      ),
      more,
    ),
  )
  // Shows the reason of a refusal as the test's error, and narrows the type for the line below.
  if (!outcome.ok) throw new Error(outcome.reason)
  expect([formatFigure(outcome.figure.display), outcome.figure.coverage]).toEqual([text, coverage])
})

test('ratios have an average and no total', () => {
  const dataset: Dataset = {
    columns: [{ key: 'roas', label: 'ROAS', type: 'number' }],
    rows: [{ roas: 2 }, { roas: 4 }],
  }
  // Nothing in the column declares a rate, and still the total is refused, while the average gives
  // (2 + 4) / 2 = 3.
  const figureOf = (aggregation: 'average' | 'total') =>
    datasetMetric(request(dataset, { column: 'ROAS', aggregation }))
  expect(figureOf('average')).toMatchObject({ figure: { value: 3 } })
  expect(figureOf('total')).toMatchObject({ ok: false })
})

// A single text among numbers is enough to refuse the total, and the reason differs from that of a
// column with no number at all. Only a part of each reason is compared.
test.each<[string, Partial<DatasetColumn>, DatasetCell[], string]>([
  ['Revnue', { label: 'Revenue' }, [1], '"Revnue" is not a column in this file. The columns here are "Revenue".'],
  ['c0', { format: 'percent' }, [1], 'This measure is a rate'],
  ['c0', { type: 'string' }, ['12', 'many'], 'Some rows have no value in this column'],
  ['c0', { type: 'string' }, ['few', 'many'], 'This column does not hold numbers'],
])('refuses a total of %s %j', (column, declared, cells, reason) => {
  const outcome = datasetMetric(
    request(
      sheet(
        [declared],
        cells.map((cell) => [cell]),
      ),
      { column },
    ),
  )
  expect(outcome.ok ? '' : outcome.reason).toContain(reason)
})

test('sums of money are exact to the cent, whatever their order', () => {
  // A fixed seed makes every run draw the same numbers. The product stays far below the largest
  // exact integer, so the sequence loses no digits.
  let state = FIRST_SEED
  const next = () => {
    state = (state * 48_271) % 2_147_483_647
    return state
  }
  for (let run = 0; run < 200; run += 1) {
    // Up to 400 amounts from -9,000.00 to 11,000.00, so sums can cancel out as well as grow. The
    // expected total is added in whole cents, which is exact.
    const cents = Array.from({ length: 1 + (next() % 400) }, () => (next() % 2_000_001) - 900_000)
    const total = cents.reduce((sum, cent) => sum + cent, 0)
    // Most hundredths have no exact binary form, so plain adding could drift with the order. Both
    // directions must match the total to the last bit, as no tolerance is given.
    const [one, other] = [cents, cents.toReversed()].map((list) => {
      const outcome = datasetMetric(
        request(
          sheet(
            [MONEY],
            list.map((cent) => [cent / 100]),
          ),
        ),
      )
      return outcome.ok ? outcome.figure.value : null
    })
    expect([one, other], `seed ${FIRST_SEED}, run ${run}`).toEqual([total / 100, total / 100])
  }
})

/**
 * Only the previous rows vary between cases. The covered days enclose both periods, so missing
 * coverage is no reason to refuse a comparison, and c1 stays empty.
 */
const window = (previous: DatasetCell[]): DatasetWindow => ({
  kind: 'applied',
  start: '2026-03-01',
  end: '2026-03-31',
  covers: { start: '2026-01-01', end: '2026-04-30' },
  previous: {
    start: '2026-02-01',
    end: '2026-02-28',
    benchmark: 'previous_period',
    rows: previous.map((cell) => ({ c0: cell, c1: null })),
  },
})

// The card's own column adds up to 0.6. Against 0.3 that is up 0.30, and against the 1.00 of c1 it
// is down 0.40, for which no window is needed. A switch that is off wins over both a window and a
// compare column, and "column 0" is recognised as the header of c0.
test.each<[string, Partial<DatasetTileRequest>, DatasetWindow | undefined, string]>([
  ['equal sums, added in another order', {}, window([0.3, 0.1, 0.2]), 'No change'],
  ['a rise', {}, window([0.3]), 'Up €0.30'],
  ['a switch that is off', { compareSwitch: 'off', compareColumn: 'c1' }, window([1]), 'No comparison is chosen.'],
  ['no dates', { compareSwitch: 'on' }, undefined, 'No comparison — this file has no date column.'],
  ['another column', { compareColumn: 'c1' }, undefined, 'Down €0.40'],
  ['the same column', { compareColumn: 'column 0' }, undefined, `No comparison — "Column 0" is the card's own column.`],
])('compares with %s', (_what, more, dates, text) => {
  const dataset = sheet(
    [MONEY, MONEY],
    [
      [0.1, 0.5],
      [0.2, 0.25],
      [0.3, 0.25],
    ],
  )
  // The window travels in the raw payload, not in the dataset, so the payload is replaced here.
  const { comparison } = datasetTile({ request: request(dataset, { data: { dataset, window: dates } }), ...more })
  expect(comparison?.kind === 'movement' ? comparison.movementText : comparison?.reason).toBe(text)
})

test('a change smaller than the figure’s own digits is no zero', () => {
  // The change is 1.2004 - 1.2 = 0.0004, which would vanish if it were rounded to the digits of
  // the figure.
  const dataset = sheet([{}, {}], [[1.2004, 1]])
  const { comparison } = datasetTile({ request: request(dataset, { data: { dataset, window: window([1.2]) } }) })
  expect(comparison).toMatchObject({ movementText: 'Up 0.0004' })
})

test('cents turn into whole units where a card shows them as money', () => {
  const columns: DatasetColumn[] = [{ key: 'fee_cents', label: 'Fee (cents)', type: 'number' }]
  const dataset = { columns, rows: [{ fee_cents: 1250 }] }
  // The same 1250 stays a plain number without a format and is divided by 100 once currency is
  // asked for.
  const shown = [undefined, 'currency'].map((format) => {
    const outcome = datasetMetric(request(dataset, { column: 'fee_cents', format }))
    return outcome.ok && formatFigure(outcome.figure.display)
  })
  expect(shown).toEqual(['1,250', '$12.50'])
})

test('totals and columns of a table', () => {
  const dataset = sheet(
    [{ label: 'Fee cents' }, { label: 'Share', format: 'percent' }],
    [
      [150, 1],
      [50, 2],
    ],
  )
  // Naming c0 twice must still give one total, as the expected list has two entries. The fee
  // column is summed in cents, 150 + 50 = 200, and isn't scaled because nothing shows it as money.
  const request = { columns: ['c0', 'c1', 'c0'], source: 'dataset.user', data: { dataset } }
  expect(resolveDatasetTotals(request, dataset)).toMatchObject([
    { column: 'c0', outcome: { ok: true, total: { value: 200, minorPerMajor: null } } },
    { column: 'c1', outcome: { ok: false, code: 'rate-column' } },
  ])
  // Unknown names are skipped, but when none matches, the very same array comes back, so a table
  // is not left without columns.
  expect(projectDatasetColumns(dataset.columns, [' SHARE ', 'nothing'])).toEqual([dataset.columns[1]])
  expect(projectDatasetColumns(dataset.columns, ['nothing'])).toBe(dataset.columns)
})
