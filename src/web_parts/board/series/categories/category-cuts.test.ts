/*
 * Checks the steps between a category series and its drawing: cutting to the largest bars, folding
 * small slices, splitting off an outlier, refusing a pie and writing a value as text. The slices
 * are labelled `c0`, `c1` and so on by their place in the input, so an expected label shows where
 * a slice came from after sorting.
 */
import { expect, test } from 'vitest'
import { dominantOutlier, OTHER_SLICE_LABEL, pieRefusalReason, topCategories, withOtherSlice } from './category-cuts'
import type { CategoryFormat, CategorySeries } from './category-series'
import { formatCategoryMeasureValue } from './category-value-text'

const slicesOf = (...values: number[]) => values.map((value, index) => ({ label: `c${index}`, value }))
/**
 * The cuts look at `adds` and not at `format`, so a percent series has to be marked as a rate here
 * to be treated as one.
 */
const seriesOf = (format: CategoryFormat, ...values: number[]): CategorySeries => ({
  slices: slicesOf(...values),
  format,
  currency: null,
  unit: null,
  ...(format === 'percent' && { adds: 'rate' as const }),
})
const labels = (slices: readonly { label: string }[]) => slices.map(({ label }) => label)

// The zero is dropped before counting, so three categories fit into 3 and keep the given order.
// With room for 2 the ranking by size takes over: 3 and 2 stay, and 1 is omitted.
test("the source's order holds while every category fits", () => {
  const slices = slicesOf(1, 0, 3, 2)
  const order = ['c2', 'c0', 'c3']
  expect(topCategories(slices, 3, order)).toMatchObject({ omitted: 0, zerosOmitted: 1 })
  expect(labels(topCategories(slices, 3, order).shown)).toEqual(order)
  expect(labels(topCategories(slices, 2, order).shown)).toEqual(['c2', 'c3'])
  expect(topCategories(slices, 2, order).omitted).toBe(1)
})

test('the smallest slices fold into one, and nothing of the total is lost', () => {
  // The five largest stay and 3 + 2 + 1 = 6 are folded, so the total is still 36. The folded slice
  // comes last even though it is larger than 4 and 5.
  const { shown, aggregated } = withOtherSlice(slicesOf(1, 2, 3, 4, 5, 6, 7, 8), 6)
  expect(shown.at(-1)).toEqual({ label: OTHER_SLICE_LABEL, value: 6 })
  expect([shown.length, aggregated, shown.reduce((sum, { value }) => sum + value, 0)]).toEqual([6, 3, 36])
})

test('one category that dwarfs the rest is found', () => {
  // Without the zero, four categories remain, just enough for a split. 900 is 450 times the median
  // 2 of the others and about 99% of the total.
  expect(dominantOutlier(seriesOf('number', 1, 900, 2, 3, 0))).toMatchObject({
    outlier: { value: 900 },
    remainder: [{ value: 3 }, { value: 2 }, { value: 1 }],
    zerosOmitted: 1,
  })
  // Counts of people still allow the split, but give no share of a total.
  expect(dominantOutlier({ ...seriesOf('number', 1, 900, 2, 3), adds: 'people' })).toMatchObject({ share: null })
  expect(dominantOutlier(seriesOf('number', 1, 900, 2, -3))).toBeNull()
  expect(dominantOutlier(seriesOf('percent', 1, 900, 2, 3))).toBeNull()
  expect(dominantOutlier(seriesOf('number', 5, 9, 7, 6))).toBeNull()
})

// The rate is also negative, which pins the order of the checks: being a rate is reported first.
test.each([
  ['a rate', seriesOf('percent', -1), /rate/],
  ['an average', { ...seriesOf('currency', 3, 4), adds: 'rate' as const }, /rate/],
  ['a negative part', seriesOf('number', 1, -1), /negative/],
  ['zeros', seriesOf('number', 0, 0), /zero/],
])('%s has no shares', (_name, series, reason) => {
  expect(pieRefusalReason(series)).toMatch(reason)
  expect(pieRefusalReason(seriesOf('number', 1, 0))).toBeNull()
})

test.each([
  [{ format: 'currency', currency: null }, '$12.30'],
  [{ format: 'currency', currency: 'EUR' }, '€12.30'],
  [{ format: 'percent', currency: null, decimals: 0 }, '12%'],
  [{ format: 'percent', currency: null }, '12.3%'],
  [{ format: 'number', currency: null }, '12.3'],
  [{ format: 'number', currency: null, decimals: 2 }, '12.30'],
  [{ format: 'duration', currency: null }, '12s'],
] as const)('%j reads %s', (format, text) => {
  expect(formatCategoryMeasureValue(format, 12.3)).toBe(text)
})
