/*
 * Checks the lines drawn for each store, the notes beside them, and the grouping of days into
 * buckets. Small builders make a payload from a few stores, and `read` and `notes` run the same
 * payload through both functions, so a test can hold what is drawn against what is said about it.
 * Most expectations match only the fields they name, but a list still has to have the right
 * length.
 */
import { expect, test } from 'vitest'
import { addDays } from '../../../../renderer/shared/dates/day-text'
import { calendarDays } from '../weeks/calendar-days'
import { shopifyOrdersStoreBuckets } from './store-buckets'
import { shopifyOrdersStoreNotes } from './store-notes'
import { shopifyOrdersStoreSeries } from './store-series'

type Store = Readonly<Record<string, unknown>>
type Total = Readonly<Record<string, unknown>>

const START = '2026-03-01'
/**
 * Each order is worth 10, so the expected figures follow from the count: `sold(3)` has a revenue
 * of 30. With 0 orders there are no days, only totals of 0.
 */
const sold = (orders: number, currency: string | null = 'EUR') => ({
  currency,
  days: orders > 0 ? [{ date: START, revenue: orders * 10, orders }] : [],
  totals: { revenue: orders * 10, orders },
})
/**
 * `more` is spread last, so it can replace the single order that a store has by default.
 */
const store = (label: string, more: Store = {}): Store => ({ id: label, label, ...sold(1), ...more })
const visits = (sessions: number, bouncedSessions: number | null, completedCheckouts = 0) => [
  { date: START, sessions, bouncedSessions, completedCheckouts },
]

/**
 * The total is not worked out from the stores: it stays at 40 for 4 orders unless `total` replaces
 * it. Both ends of the window count, so 3 days end on 2026-03-03.
 */
function payload(stores: readonly Store[] | null, total: Total = {}, days = 3) {
  const window = { startDate: START, endDate: addDays(START, days - 1) }
  const sales = [{ date: START, revenue: 40, orders: 4 }]
  return { byStore: { window, stores, total: { currencies: ['EUR'], days: sales, ...total } } }
}
const read = (data: unknown, measure: string) => shopifyOrdersStoreSeries('shopify.orders', data, [measure], 'day')
const notes = (data: unknown, measure: string) => shopifyOrdersStoreNotes('shopify.orders', data, [measure])

test('a line for each store, with gaps only where there is no value', () => {
  const data = payload([store('Main', sold(3)), store('Outlet', sold(1))])
  expect(read(data, 'revenue')).toMatchObject({
    labels: [START, '2026-03-02', '2026-03-03'],
    series: [
      { measure: 'Main', currency: 'EUR', slices: [{ value: 30, orders: 3 }, { value: 0 }, { value: 0 }] },
      { measure: 'Outlet' },
      { measure: 'Total', role: 'total', slices: [{ value: 40 }, { value: 0 }, { value: 0 }] },
    ],
  })
  // A day without orders has a revenue of 0 but no average, as there is nothing to divide by.
  expect(read(data, 'average_order_value')).toMatchObject({
    series: [{ slices: [{ value: 10 }, { value: null }, {}] }, {}, {}],
  })
})

test('the stores with the most orders are drawn, in their own order', () => {
  // Orders run from 1 to 14, so Store 0 and Store 1 fall out. Twelve stores and the total make 13
  // lines. Store 2 comes first although it has the fewest orders of those left, which shows that
  // the order of the payload is kept.
  const stores = Array.from({ length: 14 }, (_, index) => store(`Store ${index}`, sold(index + 1)))
  const result = read(payload(stores), 'revenue')
  expect(result).toMatchObject({ series: { length: 13, 0: { measure: 'Store 2' }, 11: { measure: 'Store 13' } } })
  expect(notes(payload(stores), 'revenue')).toEqual([
    'Showing the 12 stores with the most orders of 14; the total line counts all of them.',
  ])
})

test('two currencies have a scale each, and never share one with a third line', () => {
  const abroad = { currencies: ['USD', 'EUR'] }
  const two = [store('Main'), store('Overseas', sold(2, 'USD'))]
  expect(read(payload(two, abroad), 'revenue')).toMatchObject({ series: [{ currency: 'EUR' }, { currency: 'USD' }] })
  expect(notes(payload(two, abroad), 'revenue')).toEqual([
    "The stores took payments in different currencies (USD, EUR), so there is no total line — amounts in different currencies can't be added together.",
  ])
  // Still two currencies, but three lines, and that is enough for a refusal.
  const three = payload([...two, store('Outlet')], abroad)
  expect(read(three, 'revenue')).toMatchObject({
    code: 'shared-axis',
    reason: expect.stringContaining('different currencies (EUR, USD), so their lines'),
  })
  // The refusal gives the reason itself, so no note may stand beside it.
  expect(notes(three, 'revenue')).toEqual([])
  // Orders have no currency, so the same payload gives three stores and a total.
  expect(read(three, 'orders')).toMatchObject({ series: { length: 4 } })
})

test('a store without a currency of its own is drawn only where its sales have one', () => {
  // Mixed has orders but no single currency, and New has neither. While the total knows one
  // currency, New is drawn in it and Mixed is left out.
  const stores = [store('Main'), store('Mixed', sold(2, null)), store('New', sold(0, null))]
  expect(read(payload(stores), 'revenue')).toMatchObject({
    series: [{ measure: 'Main' }, { measure: 'New', currency: 'EUR' }, { role: 'total' }],
  })
  // With two currencies in the total, New has none to take over and the total line goes too, so
  // Main is left alone.
  const inTwo = payload(stores, { currencies: ['EUR', 'USD'] })
  expect(read(inTwo, 'revenue')).toMatchObject({ series: [{ measure: 'Main' }] })
  expect(notes(inTwo, 'revenue')).toHaveLength(3)
  const alone = payload([store('Mixed', sold(2, null))], { currencies: ['EUR', 'USD'] })
  expect(read(alone, 'revenue')).toMatchObject({ reason: expect.stringContaining('Mixed took payments in more than') })
})

test('a shared view shows the total alone', () => {
  expect(read(payload(null), 'revenue')).toMatchObject({ series: [{ role: 'total' }] })
  expect(notes(payload(null), 'revenue')).toEqual([
    "Each store's own line isn't shown in a shared view — the dashed line is all of them together.",
  ])
  const abroad = payload(null, { currencies: ['EUR', 'USD'] })
  expect(read(abroad, 'revenue')).toMatchObject({ reason: expect.stringContaining("can't be shown in a shared view") })
})

test('a total of rates says which visits it misses', () => {
  // Main has a bounce figure, Silent has sessions without one, and Locked has no traffic. Only
  // Main's 5 of 10 can count, so its line and the partial total both read 50.
  const stores = [
    store('Main', { traffic: visits(10, 5, 3) }),
    store('Silent', { traffic: visits(10, null) }),
    store('Locked', { trafficState: 'reports_permission_needed' }),
  ]
  expect(read(payload(stores), 'bounce_rate')).toMatchObject({
    series: [
      { measure: 'Main', zeroIsReading: true, slices: [{ value: 50 }, { value: null }, { value: null }] },
      { measure: 'Total (partial)', slices: [{ value: 50 }, {}, {}] },
    ],
  })
  expect(notes(payload(stores), 'bounce_rate')).toEqual([
    "Silent: Shopify didn't send its bounce rate, so its line is left out.",
    'Locked: Reports permission needed. Reconnect the store and allow its reports to see its bounce rate.',
    'The total is partial: it counts only the stores whose sessions could be read.',
  ])
  // 3 checkouts of 7 sessions are 42.857142… percent, expected here with four decimals.
  expect(read(payload([store('Main', { traffic: visits(7, 0, 3) })]), 'conversion_rate')).toMatchObject({
    series: [{ slices: [{ value: 42.8571 }, {}, {}] }],
  })
})

// Each case holds a title, the stores and a piece of the expected reason.
test.each([
  ['no visits were read', [store('Main')], 'No session figures were read'],
  [
    'every store needs a permission',
    [store('Main', { trafficState: 'reports_permission_needed' })],
    'Reports permission',
  ],
  ['the visits could not be read', [store('Main', { trafficState: 'unavailable' })], "The stores' sessions couldn't"],
  ['no bounces were sent', [store('Main', { traffic: visits(4, null) })], "Shopify didn't send a bounce rate"],
])('a rate is refused when %s', (_, stores, reason) => {
  expect(read(payload(stores), 'bounce_rate')).toMatchObject({ reason: expect.stringContaining(reason) })
  expect(notes(payload(stores), 'bounce_rate')).toEqual([])
})

test('the buckets of any window hold each of its days once', () => {
  // 731 days from this start run into January 2026, past a leap day and two turns of the year.
  for (let length = 1; length <= 731; length++) {
    const days = calendarDays('2024-01-25', addDays('2024-01-25', length - 1)) ?? []
    const { buckets } = shopifyOrdersStoreBuckets(days)
    // Equal lists show that no day is lost, doubled or moved. The set below shows that no two
    // buckets share a label.
    expect(buckets.flatMap((bucket) => bucket.days)).toEqual(days)
    expect(new Set(buckets.map(({ label }) => label)).size).toBe(buckets.length)
  }
  const bucketsOf = (start: string, end: string) => shopifyOrdersStoreBuckets(calendarDays(start, end) ?? []).buckets
  // The window has 100 days, which is 14 weeks and 2 days. The expected 9 days are one week and
  // those 2.
  expect(bucketsOf('2026-01-01', '2026-04-10')[0]).toMatchObject({ label: '2026-01-01', days: { length: 9 } })
  // The last 7 days of January join the 29 of February, which makes 36 under February's label. The
  // 10 days of August at the end keep a bucket of their own.
  const months = bucketsOf('2024-01-25', '2024-08-10')
  expect(months[0]).toMatchObject({ label: '2024-02-01', days: { length: 36 } })
  expect(months.at(-1)).toMatchObject({ label: '2024-08-01', days: { length: 10 } })
})
