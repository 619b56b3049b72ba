/*
 * Checks how several measures are read onto one axis, and how such series are stacked. Small
 * payloads go through the normalizers, and toMatchObject compares just the fields that a case
 * lists, so other fields can change without failing it. The arithmetic of shares and spans is
 * tested on series built by stackOf, which keeps the payload readers out of those cases.
 */
import { expect, test } from 'vitest'
import { addDays } from '../../../../renderer/shared/dates/day-text'
import type { MeasureAxisSeries } from '../categories/category-series'
import {
  asShares,
  normalizeStackedMeasureSeries,
  stackedChartEmptyStateMessage,
  stackedReadout,
  stackedSpan,
} from '../stacks/stacked-series'
import { normalizeGroupedBarSeries } from './grouped-bar-series'
import { normalizeMultiMeasureCategorySeries } from './multi-measure-series'

const products = {
  rows: [
    { name: 'Panel', gross_sales: 120, refunds: 20, orders: 3 },
    { name: 'Kit', gross_sales: 300, refunds: 10, orders: 2 },
  ],
}
/**
 * Income is 100 plus the place of the month in the given list, and expenses stay at 80. An income
 * of 100 therefore marks the first month that was passed in.
 */
const books = (months: readonly string[]) => ({
  ...{ source: 'quickbooks.report', report: 'profit_and_loss', months, currency: 'EUR' },
  series: { income: months.map((_, place) => 100 + place), expenses: months.map(() => 80) },
})

test('each measure is found among the columns, and the largest category comes first', () => {
  const read = (measures: string[], data: object = products) =>
    normalizeMultiMeasureCategorySeries('shopify.product_sales', data, measures)
  // Kit's 300 ranks above Panel's 120, although Panel comes first in the rows. The empty object
  // asks only that a second series exists.
  expect(read(['gross sales', 'refunds'])).toMatchObject({
    labels: ['Kit', 'Panel'],
    series: [{ measure: 'gross sales', format: 'currency', slices: [{ value: 300 }, { value: 120 }] }, {}],
  })
  // Blank names are dropped after trimming, so these two leave no measure to look for.
  expect(read([' ', ''])).toMatchObject({ code: 'no-measure' })
  expect(read(['gross sales', 'margin', 'refunds'])).toMatchObject({ code: 'unknown-measure' })
  // Four names meet three number columns, and that count is compared before any name is looked up.
  // The answer is therefore about the number of columns, not about the unknown "tax". The case
  // above has three names for three columns, so it gets as far as "margin".
  expect(read(['gross sales', 'refunds', 'orders', 'tax'])).toMatchObject({ code: 'too-few-measures' })
  expect(read(['gross sales', 'refunds'], { ...products, currencies: ['EUR', 'USD'] })).toMatchObject({
    code: 'shared-axis',
    reason: expect.stringContaining('their bars cannot share one axis'),
  })
})

test('two names for one column are the same measure', () => {
  const pipeline = { source: 'hubspot.pipeline', rows: [{ group: 'Won', deal_count: 2, total_value: 90 }] }
  const read = (measures: string[]) => normalizeMultiMeasureCategorySeries('hubspot.pipeline', pipeline, measures)
  expect(read(['deal count', 'number of deals'])).toMatchObject({ code: 'duplicate-measure' })
})

test('the books have months, and refuse any other axis', () => {
  const read = (measures: string[], groupBy: string) =>
    normalizeMultiMeasureCategorySeries('quickbooks.report', books(['2026-01', '2026-02']), measures, groupBy)
  // February has an income of 101 and January 100, with equal expenses, so the larger month leads
  // here and not the earlier one.
  expect(read(['income', 'expenses'], 'month')).toMatchObject({ labels: ['2026-02', '2026-01'] })
  expect(read(['income', 'expenses'], 'week')).toMatchObject({ reason: expect.stringContaining('"month"') })
  expect(read(['income', 'total revenue'], 'month')).toMatchObject({ code: 'duplicate-measure' })
  expect(read(['income', 'net'], 'month')).toMatchObject({ code: 'unknown-measure' })
})

test('groups of dates stay in order, and the newest stay', () => {
  // A step of 31 days is at least as long as any month, so the 15 labels all differ. They run from
  // newest to oldest, and November 2025 is skipped on the way.
  const months = Array.from({ length: 15 }, (_, index) => addDays('2026-01-01', -31 * index).slice(0, 7))
  const read = (labels: readonly string[]) =>
    normalizeGroupedBarSeries('quickbooks.report', books(labels), ['income', 'expenses'], undefined, undefined, {
      datesInOrder: true,
    })
  // The 12 newest months are the first 12 of the list, reversed to run oldest first. The newest
  // month lands at place 11 and still has its income of 100, which shows that the slices moved
  // together with their labels.
  expect(read(months)).toMatchObject({
    ...{ labels: months.slice(0, 12).reverse(), axisCut: 'recent', omitted: 3 },
    series: [{ slices: { 11: { label: months[0], value: 100 } } }, {}],
  })
  // One label that isn't a date sends all 16 groups to the ranked reading, which keeps 12 and
  // omits 4.
  expect(read([...months, 'Later'])).toMatchObject({ axisCut: 'ranked', omitted: 4 })
})

/**
 * Each argument is one part of the stack, with one number for each group. The labels are counted
 * from the first part, so all parts need the same length. Without arguments there are no labels
 * and no series.
 */
function stackOf(...parts: readonly (readonly number[])[]): MeasureAxisSeries {
  const labels = (parts[0] ?? []).map((_, place) => `Group ${place}`)
  const series = parts.map((values, index) => ({
    measure: `Part ${index}`,
    slices: values.map((value, place) => ({ label: `Group ${place}`, value })),
    ...({ format: 'number', currency: null, unit: null } as const),
  }))
  return { kind: 'series', labels, series, omitted: 0, zerosOmitted: 0, axisCut: 'ranked' }
}

test('customers of one name each have bars', () => {
  const rows = [9, 5].map((orders) => ({ customer: 'Eline Costa', orders, returns: 1 }))
  const series = normalizeMultiMeasureCategorySeries('shopify.customer_spend', { rows }, ['orders', 'returns'])
  expect(series).toMatchObject({ labels: ['Eline Costa', 'Eline Costa (2)'] })
})

test('rates are never stacked, but the percentages of a file can be parts of a whole', () => {
  const measures = ['added_to_cart_rate', 'conversion_rate']
  const rows = [{ period: '2026-03-02', added_to_cart_rate: 8, conversion_rate: 2 }]
  const shop = { source: 'shopify.analytics', grain: 'week', rate_unit: 'percent', measures, rows }
  expect(normalizeStackedMeasureSeries('shopify.analytics', shop, measures, 'stacked')).toMatchObject({
    code: 'not-additive',
  })
  const share = (key: string) => ({ key, label: key, type: 'number', format: 'percent' })
  const columns = [{ key: 'team', label: 'Team', type: 'string' }, share('Billed'), share('Internal')]
  const file = { dataset: { columns, rows: [{ team: 'Design', Billed: 70, Internal: 30 }] } }
  expect(normalizeStackedMeasureSeries('dataset.user', file, ['Billed', 'Internal'], 'stacked')?.kind).toBe('series')
})

test('a stack of income and expenses says that they have no sum', () => {
  const stack = normalizeStackedMeasureSeries(
    'quickbooks.report',
    books(['2026-01']),
    ['income', 'expenses'],
    'stacked',
  )
  expect(stack).toMatchObject({ barNotes: [expect.stringContaining('aren’t parts of one total')] })
  const series = stack?.kind === 'series' ? stack.series : []
  // The pattern allows no capital T between "income: " and the end of the text, so a "Total" after
  // the parts would fail it.
  expect(stackedReadout('2026-01', series, 0, 9, 'stacked', '—')).toMatch(/income: [^T]*$/)
})

test('a stack of shares has no part below zero, and no empty column', () => {
  expect(asShares(stackOf([3, 5], [1, -2]))).toMatchObject({
    code: 'share-negative-part',
    reason: expect.stringContaining('"Part 1" is below zero for "Group 1"'),
  })
  // Group 0 is 0 in both parts, and shares of a sum of 0 can't be worked out. It leaves the axis
  // and is counted in zerosOmitted.
  expect(asShares(stackOf([0, 5], [0, 2]))).toMatchObject({ labels: ['Group 1'], zerosOmitted: 1 })
  const mixed = stackOf([5, 2], [-3, -1])
  // The span reaches from the lowest negative part, -3, to the highest positive one, 5. The net
  // sums of the two groups are 2 and 1 and would not cover the bars.
  expect(stackedSpan(mixed)).toEqual([-3, 5])
  expect(stackedReadout('May', mixed.series, 0, 2, 'stacked', '—')).toBe('May · Part 0: 5 · Part 1: -3 · Total: 2')
  // The column's sum of 4 is passed in, so 1 and 3 read as 25% and 75%. This mode adds no "Total".
  expect(stackedReadout('May', stackOf([1], [3]).series, 0, 4, 'percent', '—')).toBe(
    'May · Part 0: 1 (25%) · Part 1: 3 (75%)',
  )
  expect(stackedChartEmptyStateMessage(['Fees'], stackOf())).toBe('No categories to break down for Fees yet.')
})
