/*
 * Feeds small hand-made payloads to the readers of several sources and checks the text, label or
 * rows that come out. Payloads go in as plain objects, so each test covers both the extraction and
 * the step that turns the result into a figure, a cell or a series. Many cases pin down when a
 * reader gives nothing: a gap, a cut read or an unreadable amount must not turn into a number. The
 * tests share no changing state and can run in any order.
 */
import { expect, test } from 'vitest'
import { formatFigure } from '../contract/figure-format'
import {
  extractKlaviyoRevenueClients,
  klaviyoRevenueHeadline,
  klaviyoRevenueTableCell,
} from './klaviyo/klaviyo-revenue'
import { metaSpendByDaySeries } from './meta/meta-spend-by-day'
import { extractStripePayload } from './stripe/stripe-payload'
import { stripeHeadlineFigure } from './stripe/stripe-source'
import { badgeTone } from './tables/badge-tone'
import { findRows, payloadRows, pickColumns } from './tables/generic-rows'
import { extractSheetsTable, numericColumns } from './tables/sheets-table'
import { extractTikTokAdsGmvMaxBoardPayload } from './tiktok/tiktok-ads-gmv-max'
import {
  extractTikTokShopPerformanceBoardPayload,
  tiktokShopPerformanceStateText,
} from './tiktok/tiktok-shop-performance'

/**
 * Spread into every Stripe case, which then adds its own source and the fields that matter to it.
 */
const STRIPE = { currency: 'USD', count: 12 }

// Each case holds the payload, the chosen measure, the formatted figure and its label. An unknown
// measure such as "nothing" falls back to the collected sum, while a known one without a value
// shows a dash instead of 0.
test.each([
  [{ ...STRIPE, source: 'stripe.charges', collected: 90.5 }, 'nothing', '$90.50', 'Collected (net of refunds)'],
  [{ ...STRIPE, source: 'stripe.charges' }, 'count', '12', 'Payments'],
  [{ ...STRIPE, source: 'stripe.charges' }, 'refunded', '—', 'Refunded'],
  [
    { ...STRIPE, source: 'stripe.pacing', ahead_of_pace: -1250 },
    'ahead_of_pace',
    '-$1,250.00',
    'Ahead of pace · behind by $1,250.00',
  ],
  [{ ...STRIPE, source: 'stripe.pacing', variance_pct: null }, 'variance_pct', '—', 'of forecast'],
  [
    {
      ...STRIPE,
      source: 'stripe.payouts',
      next_payout: null,
      next: { arrival_date: '2026-03-04' },
      next_payouts: [1, 2],
    },
    null,
    '—',
    'Next payout · 2 accounts in more than one currency, not added up — the first arrives 2026-03-04',
  ],
])('reads a Stripe figure: %j %s', (data, measure, text, label) => {
  // A refused payload stays null through both lines, so the comparison below fails with a readable
  // difference instead of a thrown error.
  const payload = extractStripePayload(data)
  const headline = payload && stripeHeadlineFigure(payload, measure)
  expect([headline && formatFigure(headline.figure), headline?.label]).toEqual([text, label])
})

test('shows Klaviyo figures, or why there are none', () => {
  // The share is null and comes with a note, which has to take the place of the usual line under
  // the figure.
  const totals = { campaignRevenue: 1200, campaignPct: 40, ownedPct: null, ownedPctNote: 'No store.' }
  const read = (measure: string) => {
    const { figure, subLabel } = klaviyoRevenueHeadline({ totals, currency: 'EUR' }, measure)
    return [formatFigure(figure), subLabel]
  }
  expect(read('campaign_revenue')).toEqual(['€1,200.00', '40.0% of Klaviyo revenue'])
  expect(read('owned_pct')).toEqual(['—', 'No store.'])
  expect(klaviyoRevenueHeadline({ status: 'no_access', excludedClients: 3 }).access?.line).toContain('3 clients')
  const client = { clientId: 'c', name: 'Hall', status: 'ok', ownedPct: 37.26 }
  // Of the three entries only the first may survive: the paused client and the bare number 4 are
  // both dropped, which leaves the rest empty.
  const [row, ...others] = extractKlaviyoRevenueClients({ clients: [client, { ...client, status: 'paused' }, 4] }) ?? []
  expect(others).toEqual([])
  expect(row && klaviyoRevenueTableCell(row, 'ownedPct').text).toBe('37.3%')
  // This client has no revenue of its own in the payload, so the cell has to explain itself in a
  // tooltip.
  expect(row && klaviyoRevenueTableCell(row, 'klaviyoRevenue').tooltip).toBeTruthy()
})

test('draws the spend of every day, and none where one cannot be read', () => {
  // Two rows share 2 January and are added up, 10.50 + 4 = 14.5, while 1 January has no row and
  // reads 0. The row from 2025 lies outside the window, so its empty spend does no harm.
  const read = (until: string, spend: unknown) =>
    metaSpendByDaySeries({
      ...{ source: 'meta.ads_insights', since: '2026-01-01', until },
      data: [
        { date_start: '2026-01-02', spend: '10.50' },
        { date_start: '2026-01-02', spend },
        { date_start: '2025-01-01', spend: '' },
      ],
    })
  expect(
    read('2026-01-31', 4)
      ?.points.slice(0, 2)
      .map((point) => point.value),
  ).toEqual([0, 14.5])
  // The same rows give nothing for a window of 32 days, though 31 days worked above. One
  // unreadable spend, be it empty or "1e3", drops the whole series and not just its day.
  expect([read('2026-02-01', 4), read('2026-01-31', ''), read('2026-01-31', '1e3')]).toEqual([null, null, null])
})

test('the spend of two days isn’t drawn on the first', () => {
  // A row whose stop day is later than its start day holds a sum over both, which can't be split,
  // so the series is refused.
  const read = (date_stop: string) => {
    const payload = { source: 'meta.ads_insights', since: '2026-01-01', until: '2026-01-02' }
    return metaSpendByDaySeries({ ...payload, data: [{ date_start: '2026-01-01', date_stop, spend: '5' }] })
  }
  expect([read('2026-01-01')?.points.length, read('2026-01-02')]).toEqual([2, null])
})

test('a day of spend that the read didn’t reach is no 0', () => {
  const read = (until: string) => {
    const data = ['2026-01-01', '2026-01-02'].map((day) => ({ date_start: day, spend: '5' }))
    const payload = { source: 'meta.ads_insights', since: '2026-01-01', until, data }
    // The limit of 2 equals the number of rows, so the read may have been cut. Up to 2 January
    // every day has its row and the series stands; with 3 January included, the missing day could
    // be unread spend and must not be drawn as 0.
    return metaSpendByDaySeries(payload, null, { params: { limit: 2 } })
  }
  expect(read('2026-01-02')?.points).toHaveLength(2)
  expect(read('2026-01-03')).toBeNull()
})

test('knows the failures of TikTok, and nothing that is cut', () => {
  expect(extractTikTokAdsGmvMaxBoardPayload({ source: 'tiktok_ads.gmv_max', state: 'ok' })).toBeNull()
  expect(extractTikTokAdsGmvMaxBoardPayload({ source: 'tiktok_ads.gmv_max', state: 'not_linked' })).toBeTruthy()
  const shop = {
    source: 'tiktok_shop.performance',
    state: 'unknown_shop',
    shopChoice: { scope: 'client', availableShopNames: [] },
  }
  const failure = extractTikTokShopPerformanceBoardPayload(shop)
  // The throw also narrows the type to a failure, which the text function below takes.
  if (failure?.state === 'ok' || !failure) throw new Error('no failure')
  expect(tiktokShopPerformanceStateText(failure)).toBe(
    'TikTok Shop: the chosen shop is not a shop this block can show. Available here: none.',
  )
  expect(extractTikTokShopPerformanceBoardPayload({ ...shop, sample: 'yes' })).toBeNull()
})

test('reads rows and grids without knowing their source', () => {
  // The number 4 is skipped and the nested fields are lifted into the row, where the row's own id
  // 7 wins over the nested 8.
  const rows = findRows({ data: { results: [4, { id: 7, fields: { title: 'Roof', id: 8 }, note: null }] } }) ?? []
  expect([rows, pickColumns(rows, ['note'])]).toEqual([[{ id: 7, note: null, title: 'Roof' }], ['title', 'id']])
  const deals = findRows({
    results: [{ id: 7, properties: { amount: '900', dealname: 'Roof' }, metrics: { calls: 2 } }],
  })
  expect(pickColumns(deals ?? [])).toEqual(['dealname', 'amount', 'id', 'calls'])
  const next_payouts = [{ amount: 120 }]
  expect(payloadRows({ next_payouts })).toEqual(next_payouts)
  // An empty "rows" list is not made up for by the payouts beside it.
  expect(payloadRows({ rows: [], next_payouts })).toBeNull()
  expect(payloadRows({ data: { issues: { nodes: [] } }, errors: [{ message: 'Slow' }] })).toBeNull()
  // The first row becomes the headers, cells become text with null as an empty one, and the 5 that
  // is no row is left out.
  const sheet = extractSheetsTable({
    data: { valueRanges: [{ values: [['Name', 'Size'], ['Roof', 3], [null, ''], 5] }] },
  })
  expect(sheet).toEqual({
    headers: ['Name', 'Size'],
    rows: [
      ['Roof', '3'],
      ['', ''],
    ],
  })
  // "Size" holds "3" and an empty cell and still counts as numeric, so blanks don't spoil a
  // column.
  expect(numericColumns(sheet?.rows ?? [], 2)).toEqual([false, true])
})

// Blanks around a value and its case don't matter, but the value has to match as a whole: "Paid"
// is green, while "Not paid" and "unpaid" get no tone.
test.each([
  [' Red ', 'red'],
  ['Not paid', null],
  ['unpaid', null],
  ['Paid', 'green'],
  ['High', 'red'],
  ['In progress', 'amber'],
  ['Archived', 'zinc'],
  ['Harbour Hall', null],
  ['', null],
])('the badge "%s" is %s', (value, tone) => {
  expect(badgeTone(value)).toBe(tone)
})
