/*
 * Shows on whole cells which numbers are found, which one is taken as the value and by which rule,
 * and what the value is printed as. The first table runs the tokens, the header's marker and the
 * choice together, as cellPrintShape does.
 */
import { expect, test } from 'vitest'
import { cellNumericTokens, cellPrintShape, chooseNumericPrimary, expectedMarkerFromHeader } from './cell-numbers'

test.each([
  ['$1,200 (+4%)', undefined, '$1,200', 'non-delta', false],
  ['$1,200 12%', 'Share (%)', '12%', 'expected-format', false],
  ['$1,200 $900', undefined, '$1,200', 'reading-order', true],
  ['1,200 → 1,400', undefined, '1,200', 'non-delta', false],
  ['$1,200 12%', undefined, '$1,200', 'unit-rank', false],
  ['(1,200.50)', undefined, '(1,200.50)', 'sole', false],
  ['', undefined, undefined, 'none', false],
])('the value of "%s" under "%s" is %s', (cell, header, text, rule, ambiguous) => {
  const tokens = cellNumericTokens(cell)
  const choice = chooseNumericPrimary(tokens, expectedMarkerFromHeader(header))
  // The index is swapped for the text it points to, so that rows can name the number. Without a
  // choice, -1 finds nothing and gives undefined.
  expect({ ...choice, primaryIndex: tokens[choice.primaryIndex ?? -1]?.text }).toEqual({
    primaryIndex: text,
    rule,
    ambiguous,
  })
})

test('an amount in accounting brackets is negative, and marked as a change', () => {
  expect(cellNumericTokens('($1,200)')).toMatchObject([
    { accountingNegative: true, deltaMarked: true, marker: 'currency' },
  ])
})

// In the last row the header has both signs and so decides nothing; the amount wins by its rank.
test.each([
  ['$12', undefined, 'currency'],
  ['12.5%', undefined, 'percentage'],
  ['1200', undefined, 'count'],
  ['1.2M', undefined, undefined],
  ['12.5', undefined, undefined],
  ['n/a', undefined, undefined],
  ['$5 12%', '% or $', 'currency'],
])('"%s" under "%s" prints as %s', (value, header, shape) => {
  expect(cellPrintShape(value, header)).toBe(shape)
})
