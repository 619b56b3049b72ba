/*
 * Checks how rows of varying columns become a category series: which field gives the label, which
 * one the value, when rows are added up, counted or kept apart, and when the outcome is a refusal
 * or holds no series. Most tests pass a few small rows to fromRowShapedPayload and look at the
 * slices. The search for rows and the matching of field names are also tested on their own, and
 * the last test goes through the normalizer.
 */
import { expect, test } from 'vitest'
import { bestFieldMatch } from './category-fields'
import { normalizeCategorySeries } from './category-outcome'
import { findCategoryRows } from './category-rows'
import { fromRowShapedPayload } from './row-shaped-payload'

const CHARGES = [
  { status: 'paid', city: 'Lima', amount: 10, currency: 'USD' },
  { status: 'paid', city: 'Cusco', amount: 5, currency: 'USD' },
  { status: 'failed', city: 'Ica', amount: 1, currency: 'USD' },
]
/**
 * Without the amounts no numeric field is left, so a chart of these rows can only come from
 * counting them.
 */
const WORDS = CHARGES.map(({ status, city }) => ({ status, city }))

/**
 * The extra fields stand beside the rows, at the level of the payload, where a case can name its
 * currencies.
 */
const read = (rows: readonly object[], metric?: string, groupBy?: string, more: object = {}) =>
  fromRowShapedPayload('stripe.charges', { rows, ...more }, metric, groupBy)

test.each([
  ['money is added up by label', CHARGES, 'amount', undefined, { paid: 15, failed: 1 }, 'currency', 'amount'],
  ['rows are counted for a count', CHARGES, 'charge count', 'status', { paid: 2, failed: 1 }, 'number', 'charges'],
  ['a text column is counted', CHARGES, 'status', undefined, { paid: 2, failed: 1 }, 'number', 'charges'],
  ["the source's own rows are counted", WORDS, 'payments', undefined, { paid: 2, failed: 1 }, 'number', 'charges'],
])('%s', (_name, rows, metric, groupBy, values, format, unit) => {
  // toMatchObject wants arrays of equal length in the same order, so this also fixes how many
  // slices there are and that "paid" comes first.
  const slices = Object.entries(values).map(([label, value]) => ({ label, value }))
  expect(read(rows, metric, groupBy)).toMatchObject({ series: { slices, format, unit } })
})

// The three rows share one label and still give three slices, since rates have no sum. Fractions
// are scaled, 0.2 to 20, while 20 stays 20.
test.each([
  ['rates by label stay apart', [0.2, 0.5, 0.9], [20, 50, 90]],
  ['zeros say nothing of the scale', [0, 0, 0], [0, 0, 0]],
  ['percentages stay', [20, 50, 90], [20, 50, 90]],
])('%s', (_name, rates, values) => {
  const rows = rates.map((open_rate) => ({ name: 'Spring', open_rate }))
  expect(read(rows, 'open rate')).toMatchObject({
    series: { slices: values.map((value) => ({ label: 'Spring', value })), format: 'percent' },
  })
})

// 3 and 4 under one label stay two slices and don't become 7.
test.each(['cost_per_click', 'average_order_value'])('values of %s are never added up', (field) => {
  const rows = [3, 4].map((value) => ({ campaign: 'Spring', [field]: value }))
  const slices = [3, 4].map((value) => ({ label: 'Spring', value }))
  expect(read(rows, field)).toMatchObject({ series: { slices, adds: 'rate' } })
})

test('a rate of Shopify’s analytics is read by the unit that its payload names, and never guessed', () => {
  const rows = [{ period: '2026-03-02', conversion_rate: 0.9 }]
  const valueOf = (rate_unit: string) => {
    const data = { source: 'shopify.analytics', rate_unit, rows }
    const outcome = fromRowShapedPayload('shopify.analytics', data, 'conversion rate')
    // A refusal is returned whole, so that it can't pass for the undefined that the unknown unit
    // is expected to give.
    return outcome.kind === 'series' ? outcome.series?.slices[0]?.value : outcome
  }
  // The same 0.9 stays 0.9 as a percentage, becomes 90 as a fraction, and gives no value under a
  // unit that isn't known.
  expect(['percent', 'fraction', 'other'].map(valueOf)).toEqual([0.9, 90, undefined])
})

/**
 * The figures are texts, as "0.9", so these cases also need them parsed. Equal start and stop
 * dates make the row a single day.
 */
const adsRow = (day: string, publisher_platform?: string) => {
  return { account_currency: 'EUR', clicks: '13', ctr: '0.9', date_start: day, date_stop: day, publisher_platform }
}
/**
 * The stop date comes after the spread, so it replaces the single day's and makes a longer period.
 */
const period = (date_start: string, date_stop: string) => ({ ...adsRow(date_start), date_stop })
// The label follows what tells the rows apart: two platforms on one day are named by platform, one
// platform over two days by day. Names made of digits, "9" or "1", must still be read as names.
test.each([
  ['platforms', 'facebook', [adsRow('2026-03-01', 'facebook'), adsRow('2026-03-01', 'instagram')]],
  ['a single platform', 'facebook', [adsRow('2026-03-01', 'facebook')]],
  ['platforms, one of them a number', 'facebook', [adsRow('2026-03-01', 'facebook'), adsRow('2026-03-01', '9')]],
  ['the days of a platform', '2026-03-01', [adsRow('2026-03-01', 'facebook'), adsRow('2026-03-02', 'facebook')]],
  ['a single day', '2026-03-01', [adsRow('2026-03-01')]],
  ['weeks', '2026-03-02', [period('2026-03-02', '2026-03-08'), period('2026-03-09', '2026-03-15')]],
  ['ad sets called "1" and "2"', '1', ['1', '2'].map((adset_name) => ({ ...adsRow('2026-03-01'), adset_name }))],
])('Meta’s rates are percentages, by the names of %s', (_which, label, data) => {
  const outcome = fromRowShapedPayload('meta.ads_insights', { source: 'meta.ads_insights', data }, 'ctr')
  expect(outcome.kind === 'series' && outcome.series?.slices[0]).toEqual({ label, value: 0.9 })
})

// Each row has a device, but the name of an ad group goes before it where there is one.
test.each([
  ['devices', [{}, {}], ['MOBILE', 'DESKTOP']],
  ['ad groups', [{ adGroup: { name: 'Shoes' } }, { adGroup: { name: 'Hats' } }], ['Shoes', 'Hats']],
])('Google’s clicks by device have the names of the %s', (_what, groups, labels) => {
  const results = groups.map((group, at) => {
    return { ...group, metrics: { clicks: '12' }, segments: { device: ['MOBILE', 'DESKTOP'][at] } }
  })
  const slices = labels.map((label) => ({ label }))
  expect(fromRowShapedPayload('google.ads', { results }, 'clicks')).toMatchObject({ series: { slices } })
})

// A lone row over 31 days gets no label from its start date, unlike the two weeks above, and the
// outcome is an empty one, not a refusal.
test('the first day of a month isn’t the name of what Meta says of the whole month', () => {
  const data = [period('2026-03-01', '2026-03-31')]
  expect(fromRowShapedPayload('meta.ads_insights', { data }, 'clicks')).toEqual({ kind: 'series', series: null })
})

// The sentences are compared in full. In the last case the rows all say USD, so the refusal comes
// from the currencies that the payload lists.
test.each([
  [
    'a measure that no field means',
    CHARGES,
    'visitors',
    undefined,
    {},
    'Stripe payments has no measure "visitors" to chart.',
  ],
  ['a group that no field means', WORDS, 'count', 'weather', {}, 'Stripe payments has no field "weather" to group by.'],
  [
    'money in two currencies',
    CHARGES,
    'amount',
    undefined,
    { currencies: ['EUR', 'USD'] },
    'These amounts are in different currencies (EUR, USD), so their bars cannot share one axis.',
  ],
])('%s is refused', (_name, rows, metric, groupBy, more, reason) => {
  expect(read(rows, metric, groupBy, more)).toEqual({ kind: 'refusal', reason })
})

// Here only the rows name the currencies. Both have the same customer, so without the refusal 5
// euros and 5 dollars could end up as one sum.
test('money whose column doesn’t say so is refused in two currencies, too', () => {
  const rows = ['eur', 'usd'].map((currency) => ({ customer: 'Hall', total: 5, currency }))
  expect(fromRowShapedPayload('stripe.invoices', { rows }, 'total')).toMatchObject({ kind: 'refusal' })
})

// "gross" alone is no match: the sales of 5 must not be drawn as a margin.
test('another figure that shares a word with the measure never stands in for it', () => {
  expect(read([{ name: 'Mug', gross_sales: 5 }], 'gross margin')).toEqual({ kind: 'series', series: null })
})

// The campaign still serves as the label while the revenue is the value, so 5 and 7 add up to 12
// under "Spring".
test('a name that means a label and a number alike means the number', () => {
  const rows = [5, 7].map((revenue) => ({ campaign: 'Spring', revenue }))
  expect(read(rows, 'campaign revenue')).toMatchObject({ series: { slices: [{ label: 'Spring', value: 12 }] } })
})

test('rows are found three levels down, with the fields of their nested records', () => {
  const rows = [{ id: 1, attributes: { id: 2, name: 'Spring' } }]
  // The list stands at the fourth level, one beyond the limit, so it isn't found.
  expect(findCategoryRows({ data: { results: { items: { rows } } } })).toBeNull()
  // At the third level it is, and the row's own id 1 wins over the nested 2.
  expect(findCategoryRows({ data: { results: { items: rows } } })).toEqual([{ id: 1, name: 'Spring' }])
  // Under a key that isn't a known one only a list is looked at, so the record in "other" is never
  // entered.
  expect(findCategoryRows({ other: { rows } })).toBeNull()
})

// An abbreviation and its long form meet both ways, "aov" and "return on ad spend". With "spend"
// as the only field the latter gives null, since a part of the name isn't the measure.
test.each([
  ['aov', ['total', 'average_order_value'], 'average_order_value'],
  ['revenue', ['amount', 'total_revenue'], 'total_revenue'],
  ['net_sales', ['gross', 'net'], 'net'],
  ['return on ad spend', ['spend', 'roas'], 'roas'],
  ['return on ad spend', ['spend'], null],
  ['ad', ['spend_ad_x_y', 'ad'], 'ad'],
  ['x', ['y'], null],
])('%s means one of %j', (name, fields, field) => {
  expect(bestFieldMatch(fields, name)).toBe(field)
})

// The row's other fields are the traps: a change in percent that has "revenue" in its name, or a
// rate where opens are asked for. Micros are divided by a million only for money: 1061080000 is
// 1061.08, while a latency of 1200 stays.
test.each([
  ['triple_whale.attribution', 'revenue', { channel: 'Email', this_week: 90, revenue_wow_pct: 12 }, 90, 'currency'],
  ['klaviyo.performance', 'opens', { name: 'Spring', open_rate: 0.3 }, undefined, undefined],
  ['klaviyo.performance', 'open rate', { name: 'Spring', opens: 40, open_rate: 0.3 }, 30, 'percent'],
  ['google.ads', 'cost', { campaign: 'Spring', metrics: { costMicros: '1061080000' } }, 1061.08, 'currency'],
  ['google.ads', 'latency', { campaign: 'Spring', metrics: { latencyMicros: '1200' } }, 1200, 'number'],
  [
    'shopify.analytics',
    'Sessions with a cart',
    { period: '2026-03-02', sessions: 900, added_to_cart: 80 },
    80,
    'number',
  ],
])('%s: "%s" is never another figure', (source, metric, row, value, format) => {
  const outcome = fromRowShapedPayload(source, { rows: [row] }, metric)
  const series = outcome.kind === 'series' ? outcome.series : null
  expect([series?.slices[0]?.value, series?.format]).toEqual([value, format])
})

// Spends of 900 and 300 stay two slices and don't become 1200, although rows of one campaign are
// added up above.
test('two customers of one name aren’t one customer', () => {
  const rows = [900, 300].map((spend) => ({ customer: 'Eline Costa', spend }))
  const series = normalizeCategorySeries('shopify.customer_spend', { rows }, 'spend')
  expect(series?.slices.map(({ value }) => value)).toEqual([900, 300])
})
