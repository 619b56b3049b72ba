/*
 * Runs records through the schema and on to the computed metrics, to show where missing and
 * malformed data end up. A reading that is absent and one that can't be read give different
 * reasons, while a record that breaks the schema is refused as a whole. The cases are variations
 * of RECORD, which has to stay valid itself, or the refusals would prove nothing.
 */
import { expect, test } from 'vitest'
import { BASE_METRIC_ENTRIES } from './base-metric-entries'
import { computeBaseMetrics } from './compute-metrics'
import { oracleInputsOf, reportingInputsSchema } from './reporting-inputs'

/**
 * The order counts, as the schema expects each source at its own place.
 */
const SOURCES = ['shopify', 'ga4', 'klaviyo', 'historical', 'strategist', 'gsc'].map((source) => ({
  source,
  status: 'ready',
}))
const RECORD = {
  reportType: 'retention',
  period: { start: '2026-03-01', end: '2026-03-31' },
  slices: { commerce: {}, acquisition: {}, messaging: {}, historical: {}, strategist: {}, organic: {} },
  sources: SOURCES,
  completeness: 'partial',
  missingFields: [],
}

test('a record without readings is accepted, and its metrics have no connector', () => {
  // The schema has no key cohortOrders, so it is dropped without an error.
  const results = computeBaseMetrics(oracleInputsOf(reportingInputsSchema.parse({ ...RECORD, cohortOrders: [{}] })))
  for (const { key } of BASE_METRIC_ENTRIES) expect(results.get(key)).toMatchObject({ reason: 'connector_missing' })
})

test('a reading of another form has no figures', () => {
  // Both readings pass the schema as unknown values; they fall back only when the inputs are
  // derived.
  const record = reportingInputsSchema.parse({ ...RECORD, klaviyoOracle: 'soon', quickbooksOracle: [1] })
  const results = computeBaseMetrics(oracleInputsOf(record))
  for (const key of ['klaviyo_email_revenue', 'klaviyo_open_rate', 'quickbooks_net_profit_margin']) {
    expect(results.get(key)).toMatchObject({ reason: 'empty_result' })
  }
})

test.each([
  ['five sources', { sources: SOURCES.slice(0, 5) }],
  ['a source at another place', { sources: [...SOURCES.slice(0, 3), ...SOURCES.slice(5), ...SOURCES.slice(3, 5)] }],
  ['an unknown completeness', { completeness: 'full' }],
  ['a day that no calendar has', { period: { start: '2026-02-30', end: '2026-03-31' } }],
])('a record with %s is refused', (_, change) => {
  expect(reportingInputsSchema.safeParse({ ...RECORD, ...change }).success).toBe(false)
})
