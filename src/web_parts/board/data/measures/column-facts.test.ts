/*
 * Pins what is known of a column: its format, whether it adds up, the currencies of its payload,
 * and whether all rows are there. The cases move from names alone, through what a spreadsheet
 * declares, to whole payloads. Many rows are empty objects, because completeness rests on their
 * number and on what the payload says, not on their contents.
 */
import { expect, test } from 'vitest'
import { type ColumnAdds, columnFacts, isMoneyColumn } from './column-facts'

const rows = (...list: readonly object[]) => ({ rows: list })

// The payloads have no rows, so the answer comes from source and column name alone. "total" is
// money only because it is listed for stripe.invoices. An undefined format means plain numbers,
// and `satisfies` keeps the last entry within ColumnAdds.
test.each([
  ['stripe.charges', 'amount', 'currency', 'yes'],
  ['stripe.invoices', 'total', 'currency', 'yes'],
  ['shopify.product_sales', 'netItemsSold', undefined, 'yes'],
  ['shopify.product_sales', 'netSales', 'currency', 'yes'],
  ['stripe.invoices', 'paid_invoices', undefined, 'yes'],
  ['klaviyo.performance', 'open_rate', 'percent', 'rate'],
  ['triple_whale.attribution', 'roas', undefined, 'rate'],
  ['meta.ads_insights', 'cost_per_click', 'currency', 'rate'],
  ['workload.distribution', 'people', undefined, 'people'],
  ['meta.ads_insights', 'reach', undefined, 'people'],
  ['shopify.analytics', 'returning_customers', undefined, 'people'],
  ['shopify.analytics', 'new_customers', undefined, 'yes'],
  ['ga4.report', 'sessions', undefined, 'yes'],
  ['ga4.report', 'newUsers', undefined, 'yes'],
  ['ga4.report', 'activeUsers', undefined, 'people'],
  ['ga4.report', 'firstTimePurchasers', undefined, 'people'],
  ['ga4.report', 'returnOnAdSpend', undefined, 'rate'],
  ['ga4.report', 'averageSessionDuration', undefined, 'rate'],
] satisfies readonly (readonly [string, string, string | undefined, ColumnAdds])[])(
  '%s: %s',
  (source, column, format, adds) => {
    const facts = columnFacts(source, rows(), column)
    expect([facts.kind?.format, facts.adds]).toEqual([format, adds])
  },
)

// "budget" and "totalTax" count as money here, although their names give them no currency format.
// "budget_hours" doesn't, since the money word must end the name.
test.each([
  ['amount', true],
  ['totalTax', true],
  ['budget', true],
  ['tax_rate', false],
  ['budget_hours', false],
  ['seats', false],
])('%s in several currencies can’t be added up: %s', (column, isMoney) => {
  expect(isMoneyColumn('stripe.invoices', column)).toBe(isMoney)
})

test('what a spreadsheet declares wins over a name', () => {
  const column = (key: string, more: object) => ({ key, label: key, type: 'number', ...more })
  // "VAT (20 %)" is an amount, because its percent sign follows a number that stands alone. In "Q1
  // %" the digit belongs to a word, so the column is a rate. An undeclared "revenue" adds up, but
  // shows as a plain number and not as money.
  const columns = [
    column('gross_margin', { format: 'currency', currency: 'EUR' }),
    column('amount', { format: 'percent' }),
    column('conversion_rate', {}),
    column('revenue', {}),
    column('roas', {}),
    column('hours_per_week', {}),
    column('revenue_last_year', {}),
    column('unit_price', { format: 'currency', currency: 'EUR' }),
    column('hourly_rate', { format: 'currency', currency: 'EUR' }),
    column('rating', {}),
    column('unique_visitors', {}),
    column('discount', { label: 'Discount %' }),
    column('vat_20', { label: 'VAT (20 %)' }),
    column('q1', { label: 'Q1 %' }),
    column('age', {}),
    column('return_on_ad_spend', {}),
  ]
  const data = { dataset: { columns, rows: [] } }
  // The limit is there to be ignored: a file's rows are complete, whatever limit the card was read
  // with.
  const factsOf = (key: string) => columnFacts('dataset.user', data, key, { limit: 1 })
  expect(columns.map(({ key }) => [factsOf(key).kind?.format, factsOf(key).adds])).toEqual([
    ['currency', 'yes'],
    ['percent', 'rate'],
    ['percent', 'rate'],
    ['number', 'yes'],
    [undefined, 'rate'],
    [undefined, 'yes'],
    ['number', 'yes'],
    ['currency', 'rate'],
    ['currency', 'rate'],
    [undefined, 'yes'],
    [undefined, 'yes'],
    [undefined, 'rate'],
    [undefined, 'yes'],
    [undefined, 'rate'],
    [undefined, 'rate'],
    ['number', 'rate'],
  ])
  expect(factsOf('gross_margin')).toMatchObject({ currencies: ['EUR'], completeness: 'complete' })
})

// The payload's own currency counts only for a row that names none. In the first case both rows
// name one, so USD is absent; in the third, the empty row brings it in. Codes are compared in
// capitals, so "EUR" and "eur" are one.
test.each([
  ['those of the rows', { currency: 'usd', ...rows({ currency: 'eur' }, { account_currency: 'JPY' }) }, ['EUR', 'JPY']],
  ['those of rows under any name', { tickets: [{ currency: 'eur' }, { currency: 'usd' }] }, ['EUR', 'USD']],
  ['its own for a row without one', { currency: 'usd', ...rows({ currency: 'eur' }, {}) }, ['EUR', 'USD']],
  ['those of its clients', { currency: 'usd', clients: [{ currency: 'eur' }, { currency: 'JPY' }] }, ['EUR', 'JPY']],
  ['its own without rows', { currency: 'usd' }, ['USD']],
  ['one that is written in two ways', { currencies: ['EUR'], ...rows({ currency: 'eur' }) }, ['EUR']],
])('the currencies of a payload are %s', (_which, payload, currencies) => {
  expect(columnFacts('stripe.charges', payload, 'amount').currencies).toEqual(currencies)
})

const three = rows({}, {}, {})
// A read is cut short when a reported count exceeds the three rows, when the payload says so or
// has a next page, or when the rows reach the limit. Three rows at a limit of 3 are therefore
// truncated, but not for Google Analytics, whose rowCount of 3 settles it. A limit of "all"
// without a count proves neither.
test.each([
  ['ga4.report', { ...three, rowCount: 50 }, {}, 'truncated'],
  ['ga4.report', { data: { ...three, rowCount: 3 } }, { limit: 3 }, 'complete'],
  ['klaviyo.performance', { ...three, complete: false }, {}, 'truncated'],
  ['klaviyo.performance', { ...three, complete: true }, {}, 'complete'],
  ['klaviyo.performance', three, { limit: 3 }, 'truncated'],
  ['shopify.customer_spend', rows(...Array(50).fill({})), undefined, 'truncated'],
  ['shopify.product_sales', { ...three, otherSales: { netSales: 5 } }, {}, 'truncated'],
  ['linear.issues', three, { limit: 'all' }, 'unknown'],
  ['linear.issues', { ...three, row_count: 90 }, {}, 'truncated'],
  ['linear.issues', { data: { issues: { nodes: three.rows, pageInfo: { hasNextPage: true } } } }, {}, 'truncated'],
  ['linear.issues', { data: { issues: { nodes: three.rows, pageInfo: { hasNextPage: false } } } }, {}, 'complete'],
  ['jira.issues', { issues: three.rows, total: 90 }, {}, 'truncated'],
  ['meta.ads_insights', { data: three.rows, paging: { next: 'https://example.com' } }, {}, 'truncated'],
])('%s with %j, read with %j, is %s', (source, payload, params, completeness) => {
  // The column doesn't matter here, since completeness belongs to the payload and its params.
  expect(columnFacts(source, payload, 'amount', params).completeness).toBe(completeness)
})
