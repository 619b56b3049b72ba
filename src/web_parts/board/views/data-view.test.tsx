/*
 * Renders `DataView` with small payloads and checks the text that a reader would see: formats,
 * totals, sorting, dashes for missing amounts, and the sentences that stand in for a chart. The
 * lazy views are loaded once before all tests, because the queries are synchronous and would
 * otherwise meet the loading card. Each test cleans up its page, so the queries find a single
 * table or card.
 */
import { cleanup, render, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, beforeAll, expect, test } from 'vitest'
import { DataView } from './data-view'
import { preloadSourceViews } from './data-view-body'

/**
 * The headline test also runs once for each of these, so a source added here must show a dash when
 * its payload is bare.
 */
const HEADLINES = ['hubspot.sales_forecast', 'hubspot.pipeline', 'shopify.revenue_breakdown', 'shopify.customers']
const OTHERS = ['agency.clients', 'predictive.churn_risk', 'shopify.orders', 'sheets.range', 'linear.issues']

beforeAll(() => preloadSourceViews([...HEADLINES, ...OTHERS]))
afterEach(cleanup)

/**
 * Barn has no amounts, and counts as 0 in the table. The second School has an unknown status and
 * must not appear at all.
 */
const CLIENTS = {
  clients: [
    { name: 'Hall', status: 'green', mrrCents: 100_000, arCents: 50_000 },
    { name: 'School', status: 'red', mrrCents: 300_000, arCents: 30_000, arDaysOverdue: 40 },
    { name: 'Barn', status: 'red' },
    { name: 'School', status: 'blue' },
  ],
}
/**
 * The text of a row runs its cells together without a gap: "Hall", "$1,000.00" and "0.50" become
 * "Hall$1,000.000.50".
 */
const rowTexts = () =>
  within(screen.getByRole('table'))
    .getAllByRole('row')
    .map((row) => row.textContent)

test('a table of cents has rates and totals in whole units, and sorts by its headers', async () => {
  const rates = [{ label: 'AR by fee', numerator: 'AR', denominator: 'MRR', digits: 2 }]
  const card = { kind: 'table' as const, source: 'agency.clients', data: CLIENTS, columns: ['mrrCents'], rates }
  const { rerender } = render(<DataView {...card} totals={['MRR', 'AR by fee']} />)
  // Hall's rate is 500 / 1000 = 0.50 and School's is 300 / 3000 = 0.10. Barn would divide by 0,
  // and gets a dash.
  const drawn = ['Hall$1,000.000.50', 'School$3,000.000.10', 'Barn$0.00—']
  // The total rate comes from the sums, 800 / 4000 = 0.20. The mean of the two rates would be
  // 0.30. AR takes part although only MRR was asked for.
  expect(rowTexts()).toEqual(['ClientMRRAR by fee', ...drawn, 'Total $4,000.000.20'])
  await userEvent.click(screen.getByRole('button', { name: 'MRR' }))
  // The first click puts the largest amount on top.
  expect(rowTexts()[1]).toBe('School$3,000.000.10')
  // Sorts by a column that isn't shown. Hall leads with 500 of AR against School's 300, so the
  // limit of 1 must apply after the sort.
  rerender(<DataView {...card} sortBy="AR" order="desc" limit={1} />)
  expect(rowTexts().slice(1)).toEqual(['Hall$1,000.000.50'])
})

test.each([
  [
    'a chart over rows',
    'hubspot.crm',
    { rows: [{ id: 1, name: 'Roof' }] },
    'Shown as a table: it has no figures over time.',
  ],
  [
    'a chart over a figure',
    'predictive.churn_risk',
    { confidence: 'full', atRisk: 1, total: 8 },
    /^This data can't be drawn/,
  ],
  ['a payload of another source', 'shopify.orders', { totals: 3 }, 'Shopify orders: these figures couldn’t be read.'],
])('says why there is no chart: %s', (_name, source, data, sentence) => {
  // A trend is asked of payloads that can't give one: rows without a time, a lone figure, and a
  // shape that the source's view can't read.
  render(<DataView kind="trend" source={source} data={data} title="Card" />)
  expect(screen.getByText(sentence)).toBeTruthy()
})

test('years and order numbers stay as they are written, and figures don’t', () => {
  const values = [
    ['Year', 'Order ID', 'Num', 'Visits', 'Umsatz'],
    ['2026', '104233', '1040', '1200', '987'],
  ]
  const sheet = { valueRanges: [{ values: [...values, ['2025', '98', '7', '7.5', '12.500']] }] }
  const { rerender } = render(<DataView kind="table" source="sheets.range" data={sheet} />)
  // The cells are 2026, 104233, 1040, 1,200.0 and 987. Visits gets a decimal because the other row
  // has 7.5, while the year and the numbers of orders get no separators.
  expect(rowTexts()[1]).toBe('202610423310401,200.0987')
  rerender(
    <DataView kind="table" source="linear.issues" data={{ rows: [{ year: 2026, orderId: 104233, visits: 1200 }] }} />,
  )
  // The same rule holds for field names: `orderId` keeps its digits together, and `visits` gets a
  // comma.
  expect(rowTexts()[1]).toBe('20261042331,200')
})

test('amounts sort as amounts, under the names of their payload, and an inexact sum keeps its cents', () => {
  const values = [
    ['Client', 'Fee last year', 'Hours'],
    ['Arena', '$ -', '1'],
    ['Brook', '$99.00', '99.99'],
    ['Hall', '$1,200.50', String(0.1 + 0.2)],
  ]
  const sheet = { valueRanges: [{ values }] }
  const { rerender } = render(<DataView kind="table" source="sheets.range" data={sheet} sortBy="Fee last year" />)
  // As text, "$99.00" would come before "$1,200.50" in falling order. "$ -" holds no amount and
  // goes last. The sum 0.1 + 0.2 is 0.30000000000000004 in floating point, and is shown as 0.30.
  expect(rowTexts().slice(1)).toEqual(['Hall$1,200.500.30', 'Brook$99.0099.99', 'Arena$ -1.00'])
  const rows = [5, 90].map((total_value) => ({ group: `Stage ${total_value}`, deal_count: 1, total_value }))
  const pipeline = { source: 'hubspot.pipeline', rows }
  // The sort uses the payload's field name, not a header. The row with 90 stands second in the
  // payload, so it is left only if sorting comes before the limit.
  rerender(<DataView kind="table" source="hubspot.pipeline" data={pipeline} sortBy="total_value" limit={1} />)
  expect(rowTexts().slice(1)).toEqual(['Stage 901$90.00'])
})

test.each(HEADLINES)('a headline that %s left out is a dash, not a zero', (source) => {
  render(<DataView kind="metric" source={source} data={{ source }} title="Card" />)
  expect(screen.getByTestId('genui-stat-value').textContent).toBe('—')
})

test('an amount that a source left out of a row is a dash, too', () => {
  // `total_value` is missing here and must show as a dash, unlike a client's missing fee, which
  // becomes $0.00.
  const data = { source: 'hubspot.pipeline', rows: [{ group: 'Proposal', deal_count: 3 }] }
  render(<DataView kind="table" source="hubspot.pipeline" data={data} title="Pipeline" />)
  expect(rowTexts()[1]).toBe('Proposal3—')
})

test('only a safe address is a link', () => {
  // The two rows differ only in the scheme of their address, so the one link found must be that of
  // "Row 1".
  const rows = ['javascript:alert(1)', 'https://example.com/1'].map((url, index) => ({ name: `Row ${index}`, url }))
  render(<DataView kind="table" source="linear.issues" data={{ rows }} title="Issues" />)
  expect(screen.getAllByRole('link').map((link) => link.textContent)).toEqual(['Row 1'])
})
