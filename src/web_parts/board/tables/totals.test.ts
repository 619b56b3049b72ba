/*
 * Checks the totals under a table: sums of columns, overall rates, the reasons given when there is
 * none, and how a total is written. The first tests share `COLUMNS`, `ROWS` and `RATES`, and
 * `totalsOf` turns each result into a pair of column and value or reason. The later ones call
 * `columnTotal` directly, since they need no rates.
 */
import { expect, test } from 'vitest'
import { columnTotal } from '../data/totals/column-total'
import { resolveTableTotalsWithRates } from './resolve-table-totals'
import { resolveTableRates, tableRatesNote } from './table-rates'
import { formatColumnTotal } from './table-totals'

type Row = Readonly<Record<string, unknown>>
/**
 * The label of `open_rate` is "open rate", so a rate can name a column in a way that differs from
 * its key.
 */
const COLUMNS = ['name', 'revenue', 'orders', 'refunds', 'open_rate'].map((key) => ({
  key,
  label: key.replace('_', ' '),
  value: (row: Row) => row[key],
}))
const ROWS: readonly Row[] = [
  { name: 'Panels', revenue: 900, orders: 3, refunds: 0, open_rate: 0.2 },
  { name: 'Kits', revenue: 100, orders: 2, refunds: 0, open_rate: 0.6 },
]
const rate = (label: string, numerator: string, denominator: string) => ({ label, numerator, denominator })
/**
 * One rate that works and three that meet a problem: a total of zero, an unknown column and a
 * denominator that is itself a rate. "Revenue " has a capital and a trailing space, and must still
 * find its column.
 */
const RATES = resolveTableRates(
  [
    rate('Per order', 'Revenue ', 'orders'),
    rate('Per refund', 'revenue', 'refunds'),
    rate('Per visit', 'revenue', 'visits'),
    rate('Per open', 'revenue', 'open rate'),
  ],
  COLUMNS,
)

/**
 * Sums come before rates in the answer, whatever the order of `columns`. The defaults describe a
 * table read without a limit.
 */
function totalsOf(columns: readonly string[], { source = 'shopify.products', params = {}, rows = ROWS } = {}) {
  const { entries, rateTotals } = resolveTableTotalsWithRates(
    { columns, source, data: { rows }, params },
    rows,
    RATES,
    COLUMNS,
  )
  const ofColumns = entries.map(({ column, outcome }) => [column, outcome.ok ? outcome.total.value : outcome.code])
  return [
    ...ofColumns,
    ...rateTotals.map(({ column, outcome }) => [column, outcome.ok ? outcome.text : outcome.reason]),
  ]
}

// The rows give 900 / 3 = 300 and 100 / 2 = 50, with a mean of 175. The totals give 1000 / 5 =
// 200. Asking for revenue twice, in different case, yields one entry.
test('an overall rate is the ratio of the totals, not a mean of the rows', () => {
  expect(ROWS.map((row) => RATES[0]?.value(row))).toEqual([300, 50])
  expect(totalsOf(['per order', 'Revenue', 'revenue'])).toEqual([
    ['revenue', 1000],
    ['Per order', '200.00'],
  ])
})

test('says why there is no overall rate, and why a column can’t be divided', () => {
  const [zero, missing, already] = totalsOf(['Per refund', 'Per visit', 'Per open'])
  expect(zero).toEqual(['Per refund', 'the total of refunds is zero, so there is no overall rate.'])
  expect(missing).toEqual(['Per visit', 'this table has no column called "visits".'])
  expect(already?.[1]).toContain('the total of revenue by the total of open rate, and open rate has none. This measure')
  // "Per refund" isn't in the note: its columns can be divided, and only its total is zero.
  expect(tableRatesNote(RATES)).toBe(
    'Per visit shows — on every row: this table has no column called "visits". Per open shows — on every row: "open rate" is already a rate, so it is not divided.',
  )
})

// The row alone would give 100 / 50 = 2, so the null shows that single rows are refused too, not
// just the total.
test('amounts in two currencies aren’t divided', () => {
  const columns = ['EUR', 'USD'].map((currency) => ({ key: currency, currency, value: (row: Row) => row[currency] }))
  const rows = [{ EUR: 100, USD: 50 }]
  const rates = resolveTableRates([rate('Part', 'EUR', 'USD')], columns)
  const request = { columns: ['Part'], source: 'dataset.user', data: { rows } }
  const { rateTotals } = resolveTableTotalsWithRates(request, rows, rates, columns)
  expect([rates[0]?.value({ EUR: 100, USD: 50 }), rateTotals[0]?.outcome.ok]).toEqual([null, false])
  expect(tableRatesNote(rates)).toContain('different currencies (EUR, USD)')
})

// A sum counts only if the rows are all there. Two rows under a limit of 2 may have been cut off,
// while 60 rows under a limit of 200 were not, and give 60 × 100 = 6000. An unknown column is
// reported as such in each case.
test.each([
  ['that was read whole', {}, 1000],
  ['that may go on after its limit', { params: { limit: 2 } }, 'rows-truncated'],
  [
    'whose source stops by itself',
    { source: 'shopify.product_sales', rows: Array(50).fill(ROWS[0]) },
    'rows-truncated',
  ],
  [
    'that was read beyond the size at which its source stops',
    { source: 'shopify.product_sales', params: { limit: 200 }, rows: Array(60).fill(ROWS[1]) },
    6000,
  ],
  ['with a limit that says nothing', { params: { limit: 'all' } }, 'completeness-unknown'],
])('the total of a table %s', (_case, read, total) => {
  expect(totalsOf(['revenue', 'Costs'], read)).toEqual([
    ['revenue', total],
    ['Costs', 'no-such-column'],
  ])
})

// Each pair of rows adds up to 1000. The source decides what that means: `fee_cents` reads as
// $10.00 for one and as a plain 1,000 for another.
test.each([
  ['shopify.orders', 'revenue', {}, '1,000.00'],
  ['shopify.orders', 'revenue', { currency: 'EUR' }, '€1,000.00'],
  ['linear.issues', 'fee_cents', {}, '1,000'],
  ['agency.clients', 'fee_cents', {}, '$10.00'],
])('the total of %s’ %s reads like its cells, with %j', (source, column, data, text) => {
  const rows = [{ [column]: 900 }, { [column]: 100 }]
  const outcome = columnTotal({ source, data, rows, column })
  expect(outcome.ok && formatColumnTotal(outcome.total)).toBe(text)
})

// The rows have no `opens_unique`, so the 12 can only come from the totals that the source
// reports.
test.each([
  ['all campaigns', { complete: true }, 12],
  ['a part of the campaigns', { complete: false }, null],
  ['text messages, which nobody can open', { complete: true, channel: 'sms' }, null],
])('the unique opens that a source reports for %s', (_which, facts, total) => {
  const data = { ...facts, totals: { opens_unique: 12 } }
  const rows = [{ name: 'Spring' }]
  const outcome = columnTotal({ source: 'klaviyo.performance', data, rows, column: 'opens_unique' })
  expect(outcome.ok ? outcome.total.value : null).toBe(total)
})

// Both sources refuse `loadRatio`, so the refusal doesn't hang on one of them. The plain sum,
// 0.0004 + 0.0004, would read as zero if it were rounded to two digits.
test('ratios have no sum, and a plain total keeps the digits of its cells', () => {
  const totalOf = (source: string, column: string) => {
    return columnTotal({ source, data: {}, rows: [{ [column]: 0.0004 }, { [column]: 0.0004 }], column })
  }
  for (const source of ['workload.distribution', 'dataset.user']) {
    expect(totalOf(source, 'loadRatio')).toMatchObject({ ok: false, code: 'rate-column' })
  }
  const plain = totalOf('dataset.user', 'thickness')
  expect(plain.ok && formatColumnTotal(plain.total)).toBe('0.0008')
})
