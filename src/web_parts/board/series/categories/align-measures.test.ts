/*
 * Checks when measures may share an axis and which categories are left on it. `measure` builds
 * each one from a plain record of values, and `asTheyAre` leaves the labels unchanged, so the
 * results come from the alignment alone. Refusals are compared by code, apart from one case that
 * reads the sentence.
 */
import { expect, test } from 'vitest'
import { alignMeasuresOnSharedAxis, type ResolvedMeasure } from './align-measures'
import type { CategoryFormat } from './category-series'

type Values = Readonly<Record<string, number>>

/**
 * By default a measure is a plain count whose field is its own name, so two of them clash as
 * duplicates only where a case gives them the same field.
 */
function measure(name: string, values: Values, kind: Partial<Kind> = {}): ResolvedMeasure {
  const { format = 'number', currency = null, field = name, ratioScaled = false } = kind
  const slices = Object.entries(values).map(([label, value]) => ({ label, value }))
  return { name, field, ratioScaled, series: { slices, format, currency, unit: null } }
}
type Kind = { format: CategoryFormat; currency: string | null; field: string; ratioScaled: boolean }

const asTheyAre = (label: string) => label
const usd = { format: 'currency', currency: 'USD' } as const
const A = { a: 1 }

// The last column is the expected code, or null where the measures may share the axis. A scale for
// a second kind helps exactly two measures: orders and sales pass, but with refunds added they are
// refused, although refunds is a count like orders. Allowing mixed kinds doesn't lift the check on
// rate scales.
test.each([
  ['one field twice', [measure('revenue', A, { field: 'sales' }), measure('sales', A)], {}, 'duplicate-measure'],
  ['a count and money', [measure('orders', A), measure('sales', A, usd)], {}, 'shared-axis'],
  ['two scales for them', [measure('orders', A), measure('sales', A, usd)], { ownScaleForASecondKind: true }, null],
  [
    'a third kind',
    [measure('orders', A), measure('sales', A, usd), measure('refunds', A)],
    { ownScaleForASecondKind: true },
    'shared-axis',
  ],
  [
    'money without a currency beside dollars',
    [measure('sales', A, usd), measure('fees', A, { format: 'currency' })],
    {},
    'shared-axis',
  ],
  [
    'rates on two scales',
    [measure('open', A, { format: 'percent', ratioScaled: true }), measure('click', A, { format: 'percent' })],
    { allowMixedMeasureKinds: true },
    'rate-scale-mismatch',
  ],
  ['labels that differ by a blank', [measure('orders', { 'a ': 1, a: 2 })], {}, 'duplicate-category'],
])('%s: %#', (_name, measures, options, code) => {
  const aligned = alignMeasuresOnSharedAxis(measures, ['a'], asTheyAre, 10, options)
  expect(aligned.kind === 'refusal' ? aligned.code : null).toBe(code)
})

test('three kinds name each currency', () => {
  // "a" and "b" agree and only "c" differs, yet the sentence gives the currency of all three.
  const measures = [
    measure('a', A, usd),
    measure('b', A, usd),
    measure('c', A, { format: 'currency', currency: 'EUR' }),
  ]
  expect(alignMeasuresOnSharedAxis(measures, ['a'], asTheyAre, 10, { ownScaleForASecondKind: true })).toMatchObject({
    reason: expect.stringContaining(
      '"a" is an amount of money in USD, "b" is an amount of money in USD and "c" is an amount of money in EUR.',
    ),
  })
})

test('the largest categories stay, and those without a value leave', () => {
  const labels = ['small', 'none', 'zero', 'large', 'middle']
  // The sums are large 5 + 1 = 6, middle 3, small 1 and zero 0. With room for two, small counts as
  // omitted and zero as a zero left out. "none" has no value in either measure and is in neither
  // count.
  const measures = [measure('x', { small: 1, zero: 0, large: 5 }), measure('y', { middle: 3, large: 1 })]
  expect(alignMeasuresOnSharedAxis(measures, labels, asTheyAre, 2)).toMatchObject({
    labels: ['large', 'middle'],
    axisCut: 'ranked',
    omitted: 1,
    zerosOmitted: 1,
    series: [{ slices: [{ value: 5 }, { value: null }] }, { slices: [{ value: 1 }, { value: 3 }] }],
  })
  // Keeping empty categories also keeps "none" and "zero", so all five labels stay in the order
  // given.
  expect(
    alignMeasuresOnSharedAxis(measures, labels, asTheyAre, 9, { preserveSourceOrder: true, keepEmptyCategories: true }),
  ).toMatchObject({ labels, axisCut: 'first', zerosOmitted: 0 })
  // A negative maximum draws nothing. Passed straight to `slice`, -1 would keep all but the last
  // category.
  expect(alignMeasuresOnSharedAxis(measures, labels, asTheyAre, -1)).toMatchObject({ labels: [], omitted: 3 })
})

test('an axis of zeros stays whole', () => {
  // Leaving out the zeros would empty this axis, so they stay and aren't counted as left out.
  const aligned = alignMeasuresOnSharedAxis([measure('x', { a: 0, b: 0 })], ['a', 'b'], asTheyAre, 9)
  expect(aligned).toMatchObject({ labels: ['a', 'b'], zerosOmitted: 0 })
})
