/*
 * Checks the choice and order of points, the sentences for series that relate nothing, the refusal
 * of three measures, and the thinning of tick labels. Most cases go through `pointsOf`, which
 * builds a small dataset and normalizes it.
 */
import { expect, test } from 'vitest'
import { scatterTickLabels } from './scatter-chart'
import { normalizeScatterSeries, type ScatterSeries, scatterChartEmptyStateMessage } from './scatter-series'

type Pair = readonly [number | null, number | null]

/**
 * Each pair becomes a row `H0`, `H1` and so on. Columns are asked for by label, not by key, and
 * anything but a series throws, so a broken fixture fails at once.
 */
function pointsOf(pairs: readonly Pair[]): ScatterSeries {
  const columns = [
    { key: 'hall', label: 'Hall', type: 'string' },
    { key: 'fees', label: 'Fees', type: 'number' },
    { key: 'share', label: 'Share', type: 'number', format: 'percent' },
  ]
  const rows = pairs.map(([fees, share], index) => ({ hall: `H${index}`, fees, share }))
  const series = normalizeScatterSeries('dataset.user', { dataset: { columns, rows } }, ['Fees', 'Share'], 'Hall')
  if (series?.kind !== 'series') throw new Error(series?.reason)
  return series
}

test('the first points of the source are kept, then sorted from left to right', () => {
  // X falls from 75 to 1. The first 60 rows hold 75 down to 16, which sorting turns round; sorting
  // before the cut would have kept 1 to 60.
  const series = pointsOf(Array.from({ length: 75 }, (_, index) => [75 - index, index] as const))
  expect([series.points.length, series.omitted, series.points[0]?.x, series.points.at(-1)?.x]).toEqual([60, 15, 16, 75])
})

test.each<[Pair[], string]>([
  [[], 'No categories carry both Fees and Share — relating two measures needs at least 2 points.'],
  [
    [
      [1, 2],
      [1, null],
    ],
    'Only one category carries both Fees and Share — relating two measures needs at least 2 points. 1 category left out — no "Share" value.',
  ],
  [
    [
      [0, 0],
      [0, 0],
    ],
    'Every value of Fees and Share is zero, so there is no relationship to plot.',
  ],
])('%j relates nothing', (pairs, sentence) => {
  expect(scatterChartEmptyStateMessage(pointsOf(pairs))).toBe(sentence)
})

test('three measures are no pair', () => {
  // The blank name is dropped, which leaves three.
  expect(normalizeScatterSeries('dataset.user', {}, ['a', ' ', 'b', 'c'])).toMatchObject({ code: 'not-a-measure-pair' })
})

test('a number under the plot that would cover another one is left out', () => {
  const scale = { span: [0, 100], ticks: [0, 50, 100], tickLabels: ['€0.00', '€30,000.00', '€60,000.00'] } as const
  // The middle label stands at 150 in the wide plot and at 60 in the narrow one, where the first
  // label's text and gap reach into it.
  const shown = (width: number) => scatterTickLabels(scale, { left: 0, right: width }).map(({ label }) => label)
  expect([shown(300), shown(120)]).toEqual([scale.tickLabels, ['€0.00', '€60,000.00']])
})
