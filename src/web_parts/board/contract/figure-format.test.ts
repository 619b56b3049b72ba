/*
 * Pins down the exact text that figures, money, durations and table cells are shown as, and how
 * chart series get their fill. Most cases sit on an edge: rounding, a lost minus sign, an unusable
 * currency code, or a cell that only resembles a number.
 */
import { expect, test } from 'vitest'
import { chartSeriesFill } from '../charts/chart-series-fill'
import type { Figure } from './figure-format'
import {
  formatDatasetNumber,
  formatDurationSeconds,
  formatFigure,
  formatMetricValue,
  formatMoneyMetric,
  presentScalarCell,
} from './figure-format'

test.each<[Figure, string]>([
  [{ text: '—' }, '—'],
  [{ value: 1234.5678 }, '1,234.568'],
  [{ value: 1234.5678, format: 'amount' }, '1,234.57'],
  [{ value: 1234.5678, format: 'percent' }, '1,234.57%'],
  [{ value: 12.5, format: 'percent' }, '12.5%'],
  [{ value: -1234.5, fractionDigits: 0 }, '-1,235'],
  [{ value: 1234.5, format: 'currency' }, '$1,234.50'],
  [{ value: -1234.5, format: 'currency', fractionDigits: 0 }, '-$1,235'],
  [{ value: 1234.5, format: 'currency', currency: 'JPY' }, '¥1,235'],
  [{ value: 1234.5, format: 'currency', currency: 'JPY', fractionDigits: 2 }, '¥1,234.50'],
  [{ value: 1234.5, format: 'currency', currency: 'eur' }, '€1,234.50'],
  [{ value: 1234.5, format: 'currency', currency: 'dollars' }, '$1,234.50'],
  [{ value: 1234.5, format: 'currency', currency: '' }, '$1,234.50'],
  [{ value: 0.3 - 0.1 - 0.2, format: 'currency' }, '$0.00'],
  [{ value: -0.0001 }, '0'],
  [{ value: 1, format: 'days' }, '1 days'],
  [{ value: 90, format: 'duration' }, '90s'],
])('%o reads %s', (figure, text) => {
  expect(formatFigure(figure)).toBe(text)
})

test('a format that nobody knows is a plain number', () => {
  // A lookup in a plain object would find the inherited `constructor`, which is why this name is
  // tried.
  expect(formatMetricValue(1234.5, 'constructor')).toBe('1,234.5')
})

test('money without a currency has no symbol, and money of no known source is in dollars', () => {
  expect(formatMoneyMetric(1234.5, null)).toBe('1,234.50')
  expect(formatMoneyMetric(1234.5, undefined)).toBe('$1,234.50')
})

test('a number of a dataset keeps up to ten digits', () => {
  expect([1234.5, 0.1234567, 1 / 3].map((value) => formatDatasetNumber(value))).toEqual([
    '1,234.5',
    '0.1234567',
    '0.3333333333',
  ])
})

// Rounding comes before the split into units, so 59.5 reads 1m 0s and not 60s. From an hour on the
// seconds are left out: 90,061 is 25h 1m 1s, and hours don't turn into days.
test.each([
  [-0.4, '0s'],
  [59.5, '1m 0s'],
  [-90, '-1m 30s'],
  [36_000, '10h 0m'],
  [90_061, '25h 1m'],
])('%d seconds read %s', (seconds, text) => {
  expect(formatDurationSeconds(seconds)).toBe(text)
})

test.each([
  ['12.50', '12.50'],
  [' 3.140 ', '3.140'],
  ['1,234', '1,234'],
  ['-7', '-7'],
  [`0.${'1'.repeat(120)}`, /^0\.1111/],
])('the cell "%s" is a figure', (text, shown) => {
  const cell = presentScalarCell(text)
  expect(cell.numeric).toBe(true)
  expect(formatFigure(cell.figure)).toMatch(shown)
})

// These would change if read as numbers: 007 would lose its zeros, and the last one has more
// digits than a double holds exactly.
test.each(['abc', '', ' ', '007', '1e5', '12%', '1,23', '1 234', '12345678901234567890'])('"%s" is text', (text) => {
  expect(presentScalarCell(text)).toEqual({ figure: { text }, numeric: false })
})

test('series take their colours by position, and the second pass is lighter', () => {
  expect(chartSeriesFill(13).fill).toBe(chartSeriesFill(3).fill)
  expect(chartSeriesFill(13).fillOpacity).toBeLessThan(1)
  // A position that is negative, fractional or not a number falls back to the first fill.
  for (const index of [-1, 0.7, Number.NaN]) expect(chartSeriesFill(index)).toEqual(chartSeriesFill(0))
})
