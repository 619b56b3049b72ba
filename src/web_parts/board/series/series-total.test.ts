/*
 * Checks when a series has a total, when it has shares and when it needs a note, by applying
 * different facts to the same two values. The last test follows reported totals from a payload
 * through normalizeCategorySeries.
 */
import { expect, test } from 'vitest'
import { normalizeCategorySeries } from './categories/category-outcome'
import { seriesTotal, type TotalFacts } from './series-total'

// After the name and the facts come the expected value, whether there are shares, and whether
// there is a note. The values add up to 0.3: a reported 9 is out of their reach and takes the
// shares away, while a reported 0.1 is exceeded and keeps them.
test.each<[string, TotalFacts, number | null, boolean, boolean]>([
  ['values that add up', {}, 0.3, true, false],
  ['a part of the rows', { isPartial: true }, null, false, true],
  ['rows of which some have no value', { hasBlanks: true }, null, false, true],
  ['a file in which some rows have no value', { skipsBlanks: true }, 0.3, true, true],
  ['blanks that a reported total shows to be 0', { hasBlanks: true, reportedTotal: 0.3 }, 0.3, true, false],
  ['rates', { adds: 'rate' }, null, false, false],
  ['people', { adds: 'people' }, null, true, true],
  ['people whom the source counted once', { adds: 'people', reportedTotal: 0.2 }, 0.2, true, true],
  ['a total that the values reach', { reportedTotal: 0.3 }, 0.3, true, false],
  ['a read that stopped at its last row', { isPartial: true, reportedTotal: 0.3 }, 0.3, true, false],
  ['a total that was rounded by itself', { reportedTotal: 0.4 }, 0.4, true, false],
  ['a total that the values don’t reach', { reportedTotal: 9 }, 9, false, true],
  ['figures that are counted in several rows', { reportedTotal: 0.1 }, 0.1, true, true],
])('the total of %s', (_name, facts, value, hasShares, hasNote) => {
  // In floating point 0.1 + 0.2 gives 0.30000000000000004, so expecting exactly 0.3 also shows
  // that the sum is rounded.
  const total = seriesTotal(facts, [0.1, 0.2])
  expect([total.value, total.hasShares, total.note !== null]).toEqual([value, hasShares, hasNote])
})

test('amounts without a name are one more category, and cents are told in whole units with their reported total', () => {
  const rows = [
    { group: 'Won', deal_count: 1, total_value: 10 },
    { group: null, deal_count: 2, total_value: 90 },
  ]
  const pipeline = normalizeCategorySeries('hubspot.pipeline', { source: 'hubspot.pipeline', total_value: 100, rows })
  expect(pipeline).toMatchObject({ slices: [{ label: 'Won' }, { label: 'Unknown', value: 90 }], reportedTotal: 100 })
  // Both the row and the total are 5000 cents and have to come out as 50. If only one were
  // converted, they would no longer agree.
  const rollup = { groupBy: 'status', metric: 'mrr', value: 5000, rows: [{ group: 'red', mrrCents: 5000 }] }
  expect(normalizeCategorySeries('agency.client_rollup', rollup)).toMatchObject({
    slices: [{ value: 50 }],
    reportedTotal: 50,
  })
})
