/*
 * Runs small hand-made Shopify payloads through the readers and compares the finished texts:
 * figures, captions, last year's line, notes and store cards. Analytics cases go through one
 * helper that extracts the payload first, while orders cases extract their totals and format a
 * headline by measure. The store cards take their raw payload directly. Much of this pins when a
 * dash stands in place of a number.
 */
import { expect, test } from 'vitest'
import { formatFigure } from '../../contract/figure-format'
import { extractShopifyAnalytics } from './shopify-analytics'
import {
  shopifyAnalyticsLastYearLine,
  shopifyAnalyticsMetricReading,
  shopifyAnalyticsRangeNote,
  shopifyAnalyticsReadingCaption,
} from './shopify-analytics-reading'
import { shopifyAnalyticsTableLayout } from './shopify-analytics-table'
import { extractShopifyOrders, shopifyOrdersHeadlineFigure } from './shopify-orders'
import { shopifyStoreCards } from './store-cards'

/**
 * Newest first. The sums are 10 checkouts over 400 sessions, so 2.5%, where the mean of the two
 * weekly rates would be 3%. The uneven session counts keep the two apart.
 */
const WEEKS = [
  { period: '2026-03-09', sessions: 300, completed_checkout: 6, conversion_rate: 0.02 },
  { period: '2026-03-02', sessions: 100, completed_checkout: 4, conversion_rate: 0.04 },
]

/**
 * `more` is spread last, so a case can replace `rows` or `rate_unit`, or add `compare`. The 7
 * among the measures is no string, and extraction has to succeed in spite of it.
 */
function analytics(more = {}) {
  const data = extractShopifyAnalytics({
    source: 'shopify.analytics',
    grain: 'week',
    measures: ['conversion_rate', 'sessions', 'completed_checkout', 7],
    rows: WEEKS,
    rate_unit: 'fraction',
    ...more,
  })
  if (!data) throw new Error('unreadable')
  return data
}

/**
 * Last year's figures for the latest week alone: the week of 2026-03-02 has no row here. The prior
 * period is 364 days earlier, so both dates are Mondays.
 */
const COMPARE = {
  ok: true,
  rate_unit: 'fraction',
  rows: [{ period: '2026-03-09', prior_period: '2025-03-10', values: { sessions: 200, conversion_rate: 0.01 } }],
}

// In order: title, payload changes, measure, figure, caption, last year's line. In the second case
// the 600 sessions must stay out of the division, since 10 / 1000 would give 1%, though the
// caption still runs to that week.
test.each([
  [
    'a rate of several weeks is that of their sums',
    {},
    'conversion rate',
    '2.5%',
    'Conversion rate · 2026-03-02 – 2026-03-09',
    null,
  ],
  [
    'a week without its checkouts doesn’t lower the rate',
    { rows: [...WEEKS, { period: '2026-03-16', sessions: 600, conversion_rate: null }] },
    'conversion rate',
    '2.5%',
    'Conversion rate · 2026-03-02 – 2026-03-16',
    null,
  ],
  [
    'beside last year, the latest week',
    { compare: COMPARE },
    'sessions',
    '300',
    'Sessions · week of 2026-03-09',
    'Last year: 200 (week of 2025-03-10)',
  ],
  [
    'a busy Shopify',
    { compare: { ok: false, reason: 'throttled' } },
    'sessions',
    '300',
    'Sessions · week of 2026-03-09',
    'Last year: — (Shopify is busy, so last year’s figures couldn’t be read)',
  ],
  [
    'an unknown unit',
    { rate_unit: '%', rows: WEEKS.slice(0, 1) },
    'conversion_rate',
    '—',
    'Conversion rate · week of 2026-03-09',
    null,
  ],
])('%s', (_what, more, measure, figure, caption, lastYear) => {
  const data = analytics(more)
  const reading = shopifyAnalyticsMetricReading(data, measure)
  expect([
    formatFigure(reading.figure),
    shopifyAnalyticsReadingCaption(reading, data.grain),
    shopifyAnalyticsLastYearLine(data, measure),
  ]).toEqual([figure, caption, lastYear])
})

test('every dash of the table has its reason, and the notes name each once', () => {
  // The latest week says why it has no match, and the other week has no compare row, which gives
  // two different reasons.
  const rows = [{ period: '2026-03-09', missing: 'no_such_week', values: {} }]
  const { headers, rows: shown, notes } = shopifyAnalyticsTableLayout(analytics({ compare: { ...COMPARE, rows } }))
  expect(shown.every((row) => row.cells.length === headers.length)).toBe(true)
  // Holds both ways: a dash without a reason fails, and so does a reason beside a real value.
  expect(shown.flatMap((row) => row.cells).every((cell) => (cell.text === '—') === (cell.reason !== null))).toBe(true)
  expect(notes).toEqual([
    'Last year shows a dash where Shopify returned no figures for that week last year.',
    'Last year shows a dash where last year had no week 53 to compare with.',
  ])
})

test('an average over no orders is no figure, and no orders are 0', () => {
  const orders = extractShopifyOrders({ totals: { grossRevenue: 0, orderCount: 0 }, days: [], currency: 'EUR' })
  const figures = ['average_order_value', 'orders', 'revenue'].map((measure) => {
    return orders && formatFigure(shopifyOrdersHeadlineFigure(orders, null, measure))
  })
  expect(figures).toEqual(['—', '0', '€0.00'])
})

test('orders in several currencies are counted, and have no sum', () => {
  const totals = { grossRevenue: 300, orderCount: 4 }
  const orders = extractShopifyOrders({ totals, days: [], currency: null, currencies: ['EUR', 'GBP'] })
  const figures = ['average_order_value', 'orders', 'revenue'].map((measure) => {
    return orders && formatFigure(shopifyOrdersHeadlineFigure(orders, null, measure))
  })
  expect(figures).toEqual(['—', '4', '—'])
})

test('shows a card for each store, and no figure that mixes currencies', () => {
  const store = (label: string, revenue: number, more = {}) => ({
    ...{ id: label, label, days: [], totals: { revenue, orders: revenue && 5 }, currency: 'EUR' },
    ...{ priorRevenue: { value: 200, currency: 'EUR' }, priorBenchmark: 'last_year' },
    ...more,
  })
  const byStore = {
    window: { startDate: '2026-03-01', endDate: '2026-03-02' },
    total: { currencies: ['EUR', 'GBP'], days: [] },
    stores: [
      store('Steady', 200.04),
      store('Abroad', 900, { currency: null, lastCurrency: 'EUR' }),
      store('Up', 225),
      store('New', 0, { currency: null, priorRevenue: undefined }),
    ],
  }
  const cards = shopifyStoreCards('shopify.orders', { byStore })
  if (cards.kind !== 'cards') throw new Error(cards.kind)
  // 200.04 against 200 is 0.02%, which rounds to flat; 225 against 200 is 12.5%. The mixed store
  // makes the ranking go by orders (5, 5, 5, 0), and the stable sort keeps ties as given, so 900
  // doesn't come first.
  expect(cards.cards.map((card) => [card.label, card.sales, card.change, card.salesMissing])).toEqual([
    ['Steady', '€200.04', '→ 0.0% vs last year', null],
    ['Abroad', null, '—', 'mixed_currency'],
    ['Up', '€225.00', '▲ 12.5% vs last year', null],
    ['New', null, '—', 'not_synced'],
  ])
  expect(cards.cards[0]?.trend?.points).toEqual([
    { label: '2026-03-01', value: 0 },
    { label: '2026-03-02', value: 0 },
  ])
  expect(cards.notes).toHaveLength(1)
})

test('a sum over several weeks names the one that Shopify has no figure for', () => {
  const rows = [...WEEKS, { period: '2026-03-16', sessions: null }]
  expect(shopifyAnalyticsRangeNote(analytics({ rows }), 'sessions')).toContain('2026-03-16')
  expect(shopifyAnalyticsRangeNote(analytics(), 'sessions')).toBeNull()
  // No sessions means nothing to divide, so the missing rate isn't a gap to name.
  const closed = { period: '2026-03-16', sessions: 0, conversion_rate: null }
  expect(shopifyAnalyticsRangeNote(analytics({ rows: [...WEEKS, closed] }), 'conversion_rate')).toBeNull()
})
