/*
 * Runs the readers of each source over a sound payload and then over every damaged variant that
 * the helper makes of it. A reader may answer a damaged payload with null or with less, but it
 * must not throw or let a broken value slip into a text. To cover another source, add an entry to
 * the table of cases; the single test at the end picks it up by its name.
 */
import { expect, test } from 'vitest'
import { damaged } from '../../../../tests/damaged'
import { boundTabularDataset } from './datasets/bound-tabular-dataset'
import { datasetTile } from './datasets/dataset-tile'
import { datasetDateWindowNote } from './datasets/dataset-window'
import { derivedHoverText, extractDerivedProvenance } from './derived/derived-payload'
import { OPERAND_READERS } from './derived/operand-readers'
import { extractGa4Report } from './ga4/ga4-report'
import { ga4TileHeadline } from './ga4/ga4-table'
import { extractKlaviyoPerformance } from './klaviyo/klaviyo-performance'
import {
  extractKlaviyoRevenueClients,
  klaviyoRevenueHeadline,
  klaviyoRevenueTableCell,
} from './klaviyo/klaviyo-revenue'
import { extractShopifyAnalytics } from './shopify/shopify-analytics'
import { shopifyAnalyticsLastYearLine, shopifyAnalyticsMetricReading } from './shopify/shopify-analytics-reading'
import { shopifyAnalyticsTableLayout } from './shopify/shopify-analytics-table'
import { extractShopifyOrders, shopifyOrdersHeadlineFigure } from './shopify/shopify-orders'
import { shopifyStoreCards } from './shopify/store-cards'
import { extractStripePayload } from './stripe/stripe-payload'
import { stripeHeadlineFigure } from './stripe/stripe-source'
import { findRows, pickColumns } from './tables/generic-rows'
import { payloadRowCount } from './tables/payload-row-count'

/**
 * The reader takes an unknown value, because the damaged variants no longer have the shape of the
 * sound payload.
 */
type Case = readonly [payload: unknown, read: (payload: unknown) => unknown]

/**
 * Serves as the window, as the days the file covers and as the previous period, since the case
 * needs sound dates and not different ones.
 */
const DAYS = { start: '2026-03-01', end: '2026-03-02' }
/**
 * Used for the totals and for the only day alike, so the two agree in the sound payload.
 */
const SUMS = { grossRevenue: 10, orderCount: 2 }

/** A sound payload of each source, and everything that a card makes of it. */
const CASES: Readonly<Record<string, Case>> = {
  dataset: [
    {
      dataset: { columns: [{ key: 'a', label: 'A', type: 'number', format: 'currency' }], rows: [{ a: 1 }] },
      window: {
        kind: 'applied',
        ...DAYS,
        covers: DAYS,
        previous: { ...DAYS, rows: [{ a: 2 }], benchmark: 'last_year' },
      },
    },
    (data) => {
      // Null is a fine answer for a damaged payload; the sound one must get past this line for the
      // test to pass.
      const bound = boundTabularDataset(data)
      if (!bound) return null
      // The column is named by its header "A", while the rows hold it under the key "a".
      const request = {
        source: 'dataset.user',
        data,
        dataset: bound.dataset,
        column: 'A',
        aggregation: 'total',
      } as const
      return [datasetTile({ request }), datasetDateWindowNote(bound)]
    },
  ],
  orders: [
    {
      ...{ totals: SUMS, currency: 'EUR', days: [{ date: '2026-03-01', ...SUMS }] },
      byStore: {
        window: { startDate: '2026-03-01', endDate: '2026-03-02' },
        total: { currencies: ['EUR'], days: [{ date: '2026-03-01', revenue: 1, orders: 1 }] },
        stores: [
          { id: 's', label: 'Shop', days: [], totals: { revenue: 1, orders: 1 }, currency: 'EUR', traffic: [{}] },
        ],
      },
    },
    (data) => {
      // The two readers work apart: the store cards read the raw payload, so they are still tried
      // when the orders themselves are refused.
      const orders = extractShopifyOrders(data)
      return [orders && shopifyOrdersHeadlineFigure(orders), shopifyStoreCards('shopify.orders', data)]
    },
  ],
  analytics: [
    {
      ...{
        source: 'shopify.analytics',
        grain: 'week',
        measures: ['sessions', 'conversion_rate'],
        rate_unit: 'fraction',
      },
      rows: [{ period: '2026-03-02', sessions: 5, conversion_rate: 0.1 }],
      compare: {
        ok: true,
        rate_unit: 'percent',
        rows: [{ period: '2026-03-02', prior_period: '2025-03-03', values: {} }],
      },
    },
    (data) => {
      const analytics = extractShopifyAnalytics(data)
      if (!analytics) return null
      // Both readers take the same analytics and measure. The payload gives its own rates as
      // fractions and those of the comparison as percent, so both units occur in one case.
      const read = [shopifyAnalyticsMetricReading, shopifyAnalyticsLastYearLine].map((of) => of(analytics, 'sessions'))
      return [read, shopifyAnalyticsTableLayout(analytics)]
    },
  ],
  klaviyo: [
    {
      ...{ totals: { klaviyoRevenue: 5, ownedPct: 3 }, currency: 'EUR', status: 'ok', excludedClients: 1 },
      clients: [{ clientId: 'c', name: 'Hall', status: 'ok', klaviyoRevenue: 5, changes: { klaviyoRevenue: 'up' } }],
    },
    (data) => [
      klaviyoRevenueHeadline(data, 'owned_pct'),
      extractKlaviyoRevenueClients(data)?.map((client) => klaviyoRevenueTableCell(client, 'klaviyoRevenue')),
      extractKlaviyoPerformance(data),
    ],
  ],
  report: [
    {
      dimensionHeaders: [{ name: 'country' }],
      metricHeaders: [{ name: 'sessions', type: 'TYPE_INTEGER' }],
      rows: [{ dimensionValues: [{ value: 'Norway' }], metricValues: [{ value: '3' }] }],
      metadata: { currencyCode: 'EUR' },
    },
    (data) => {
      // Only the headline depends on the extracted report. The operand reader and the row count
      // get the raw payload and so have to cope with damage on their own.
      const report = extractGa4Report(data)
      return [
        report && ga4TileHeadline('Visits', report, data),
        OPERAND_READERS['ga4.report']?.(data),
        payloadRowCount(data),
      ]
    },
  ],
  payouts: [
    {
      source: 'stripe.payouts',
      currency: 'EUR',
      next_payout: 5,
      next: { arrival_date: '2026-03-02' },
      next_payouts: [{}, {}],
    },
    (data) => {
      // No measure is passed, so the headline is the one the source shows by default.
      const payload = extractStripePayload(data)
      return payload && stripeHeadlineFigure(payload)
    },
  ],
  derived: [
    {
      value: 1,
      derived: { op: 'add', terms: [{ source: 'ga4.report', value: 1, unit: 'count' }] },
      basis: ['shopify'],
    },
    (data) => {
      // The text is only built from a provenance that was accepted; a refused one ends as null.
      const provenance = extractDerivedProvenance(data)
      return provenance && derivedHoverText(provenance)
    },
  ],
  rows: [
    { data: { results: [{ id: 1, fields: { name: 'Roof' } }] } },
    (data) => pickColumns(findRows(data) ?? [], ['id']),
  ],
}

// The sound payload goes first and must give something, otherwise a case whose reader refuses
// everything would pass unnoticed. Each variant is then read in turn, and an error thrown by a
// reader fails the test just as a bad text does.
test.each(Object.entries(CASES))('no damaged payload breaks a card: %s', (_name, [payload, read]) => {
  expect(read(payload)).toBeTruthy()
  for (const other of damaged(payload)) {
    // JSON.stringify gives undefined for undefined, hence the empty text. It also writes a bare
    // NaN as null and leaves undefined properties out, so the pattern below finds those words only
    // where they were put into a string.
    const text = JSON.stringify(read(other)) ?? ''
    // The damaged payload is passed as the message, so a failure shows which variant caused it.
    expect(text, JSON.stringify(other)).not.toMatch(/NaN|undefined|\[object/)
  }
})
