/*
 * Runs the base metric computations on small hand-made inputs and compares each outcome with an
 * exact number or a refusal reason. The builders at the top fill in complete readings, so a case
 * spells out just the fields it turns on. Further tests cover the order of currencies and sources,
 * the merge of earlier windows, and random inputs that the same seed reproduces.
 */
import { expect, test } from 'vitest'
import { FIRST_SEED } from '../../../../tests/first-seed'
import { BASE_METRIC_ENTRIES } from './base-metric-entries'
import { computeBaseMetrics, mergePriorPeriodSiblings } from './compute-metrics'
import { EMPTY_RESULT, type MetricResult } from './metric-result'
import type { DailyRevenueRow, EngagementSlice, KlaviyoLeg, OracleInputs } from './oracle-inputs'

/**
 * The expected figures in the table follow from these amounts: 80 of revenue over 3 orders rounds
 * to 26.67, 2 orders over 200 sessions give 0.01, and 80 over 200 gives 0.4.
 */
const ROW: DailyRevenueRow = { grossSales: 100, grossRevenue: 80, discounts: 20, orders: 2, currency: 'USD' }
const GA4 = { sessions: 200, totalUsers: 150, engagedSessions: 90, addToCarts: 40, beginCheckouts: 10 }
const FAILED = { ok: false, error: 'rejected' } as const
/**
 * Over 1000 delivered, 5 unsubscribes give the rate 0.005 and a value of 250 gives 0.25 per
 * recipient.
 */
const SLICE = {
  ok: true,
  delivered: 1000,
  opensUnique: 300,
  clicksUnique: 45,
  unsubscribeUniques: 5,
  conversionValue: 250,
} as const

/**
 * The fixed sms row tells the two revenue metrics apart: legs of 10 and 5 give 15 for email, but
 * 10 + 7 + 5 + 7 = 29 for owned revenue. `value` is unknown so that text and infinity can be
 * passed, which the email figure counts as 0.
 */
const email = (value: unknown): KlaviyoLeg => ({
  ok: true,
  rows: [
    { send_channel: 'email', conversion_value: value },
    { send_channel: 'sms', conversion_value: 7 },
  ],
})
/**
 * There is no `prior` reading here, which is why the year-over-year case expects an empty result.
 */
const klaviyo = (campaignLeg: KlaviyoLeg, flowLeg: KlaviyoLeg): OracleInputs => ({
  klaviyo: { current: { campaignLeg, flowLeg }, engagement: SLICE },
})
/**
 * `days()` is a reading without rows, while `days({})` is one unchanged ROW. Gross sales of no
 * rows are 0, but discounts of no rows are an empty result.
 */
const days = (...rows: Partial<DailyRevenueRow>[]): OracleInputs => ({
  shopifyDailyRevenue: rows.map((row) => ({ ...ROW, ...row })),
})

// A number is an expected value, a string an expected reason. The comparison is exact: gross sales
// of 0.1 and '0.2' must be 0.3, whereas discounts keep the floating-point sum 0.30000000000000004.
// One null or empty amount refuses gross sales for the whole window.
test.each<[key: string, inputs: OracleInputs, result: number | string]>([
  ['gross_sales', days(), 0],
  ['gross_sales', days({ grossSales: 0.1 }, { grossSales: '0.2' }), 0.3],
  ['gross_sales', days({}, { grossSales: null }), 'connector_missing'],
  ['gross_sales', days({}, { grossSales: '' }), 'connector_missing'],
  ['discounts', days(), 'empty_result'],
  ['discounts', days({ discounts: 0.1 }, { discounts: 0.2 }), 0.1 + 0.2],
  ['gross_revenue', days({ currency: 'USD' }, { currency: 'EUR' }), 'mixed_currency'],
  ['average_order_value', days({ orders: 3 }), 26.67],
  ['average_order_value', days({ orders: 0 }), 'zero_denominator'],
  ['average_order_value', days({ currency: 'USD' }, { currency: 'EUR' }), 'mixed_currency'],
  ['sessions', { ga4: { ...GA4, sessions: 0 } }, 'empty_result'],
  ['sessions', { ga4: { reason: 'quota_exceeded' } }, 'quota_exceeded'],
  ['conversion_rate', { ...days({}), ga4: { ...GA4, sessions: 0 } }, 'zero_denominator'],
  ['conversion_rate', { ...days({}), ga4: GA4 }, 0.01],
  ['revenue_per_session', { ...days({}), ga4: GA4 }, 0.4],
  ['cart_to_checkout_rate', { ga4: GA4 }, 0.25],
  ['klaviyo_email_revenue', klaviyo(email(10), email(5)), 15],
  ['klaviyo_email_revenue', klaviyo(email('10'), email(Number.POSITIVE_INFINITY)), 0],
  ['klaviyo_owned_revenue', klaviyo(email(10), email(5)), 29],
  ['klaviyo_email_revenue', klaviyo(email(10), FAILED), 'query_rejected'],
  ['klaviyo_campaign_revenue', klaviyo(email(10), FAILED), 10],
  ['klaviyo_flow_revenue', klaviyo(FAILED, email(5)), 5],
  ['klaviyo_email_revenue_yoy', klaviyo(email(10), email(5)), 'empty_result'],
  ['klaviyo_unsubscribe_rate', klaviyo(email(10), email(5)), 0.005],
  ['klaviyo_revenue_per_recipient', klaviyo(email(10), email(5)), 0.25],
  ['klaviyo_revenue_per_recipient', klaviyo(FAILED, email(5)), 'query_rejected'],
  ['owned_revenue_share', { ...klaviyo(email(10), email(5)), ...days({ currency: 'EUR' }) }, 'mixed_currency'],
  ['owned_revenue_share', { ...klaviyo(email(10), email(5)), ...days({}) }, 0.3625],
  ['quickbooks_net_profit_margin', { quickbooks: { netIncome: 25, income: 200 } }, 12.5],
  ['quickbooks_net_profit_margin', { quickbooks: {} }, 'empty_result'],
])('%s, case %#', (key, inputs, expected) => {
  const result = computeBaseMetrics(inputs).get(key)
  // A key without any result gives undefined here, which equals no expected value, so a misspelt
  // key fails its case.
  expect(result?.source === 'computed' ? result.value : result?.reason).toBe(expected)
})

test('currencies are listed in order, and a share names both of its sources', () => {
  const mixed = computeBaseMetrics(days({ currency: 'USD' }, { currency: 'EUR' }))
  expect(mixed.get('average_order_value')).toMatchObject({ currencies: ['EUR', 'USD'] })
  // The array must match in length and order too, so a third source or a swapped pair would fail.
  const share = computeBaseMetrics({ ...klaviyo(email(10), email(5)), ...days({}) }).get('owned_revenue_share')
  expect(share).toMatchObject({ sources: [{ connector: 'klaviyo' }, { connector: 'shopify' }] })
})

test('earlier periods take their bases’ figures from their own window', () => {
  // No window lies 12 months back in this map, so last year's sibling falls back to the shared
  // EMPTY_RESULT object, which `toBe` checks by identity.
  const merged = mergePriorPeriodSiblings(
    computeBaseMetrics(days({ orders: 5 })),
    new Map([
      [1, computeBaseMetrics(days({ orders: 4 }))],
      [3, computeBaseMetrics(days({ orders: 3 }))],
    ]),
  )
  const orders = ['orders', 'orders_prior_period', 'orders_3_months_back'].map((key) => merged.get(key)?.value)
  expect(orders).toEqual([5, 4, 3])
  expect(merged.get('orders_prior_year')).toBe(EMPTY_RESULT)
})

test('random inputs give a finite figure or a reason, and a refusal reaches all that is built on it', () => {
  const seed = FIRST_SEED
  const random = randomFrom(seed)
  // All arguments are evaluated before one is chosen, so the draws inside unchosen ones are spent
  // as well. Adding or moving a draw therefore changes the later inputs of the same seed.
  const pick = <Value>(...values: readonly Value[]) => values[Math.floor(random() * values.length)] as Value // Never empty.
  // The extremes provoke overflow: 1e308 added to itself, or divided by 1e-300, is too large for a
  // number.
  const number = () => pick(0, 1, 250.55, -3, 1e-300, 1e308, Number.NaN, Number.POSITIVE_INFINITY)
  const figure = () => pick<number | null>(null, number(), number())
  // Covers text that isn't a number, including the name of a property that plain objects inherit,
  // and 400 digits, which convert to infinity.
  const amount = () => pick<DailyRevenueRow['discounts']>(figure(), '12.5', '', 'constructor', '9'.repeat(400))
  // With USD listed twice, two rows agree on a currency in 5 of 9 cases on average, so both
  // outcomes come up.
  const currency = () => pick('USD', 'USD', 'EUR')
  const leg = () => pick(FAILED, email(number()), email(amount()))
  const slice = () =>
    pick<EngagementSlice | undefined>(undefined, FAILED, {
      ...SLICE,
      delivered: figure(),
      opensUnique: figure(),
      conversionValue: figure(),
    })
  for (let round = 0; round < 100; round += 1) {
    const row = () => ({
      grossSales: amount(),
      grossRevenue: amount(),
      discounts: amount(),
      orders: figure(),
      currency: currency(),
    })
    const results = computeBaseMetrics({
      shopifyDailyRevenue: pick(undefined, [], [row()], [row(), row()]),
      shopifyOrders: pick(undefined, {
        newCustomersRevenue: number(),
        returningCustomersRevenue: number(),
        currencies: pick([], [currency()], [currency(), currency()]),
        uniqueCustomers: number(),
        returningCustomers: pick(undefined, number()),
      }),
      ga4: pick<OracleInputs['ga4']>(
        undefined,
        { reason: 'quota' },
        { sessions: number(), totalUsers: number(), addToCarts: figure() },
      ),
      klaviyo: pick(undefined, {
        current: { campaignLeg: leg(), flowLeg: leg() },
        prior: { campaignLeg: leg(), flowLeg: leg() },
        engagement: slice(),
        flowEngagement: slice(),
      }),
      quickbooks: pick<OracleInputs['quickbooks']>(undefined, { netIncome: figure(), income: figure() }),
    })
    for (const { key, deps } of BASE_METRIC_ENTRIES) {
      const result = results.get(key) as MetricResult // Every base metric has one.
      if (result.source === 'unavailable') expect(result.reason, `seed ${seed}`).toBeTruthy()
      else expect(Number.isFinite(result.value), `${key}, seed ${seed}`).toBe(true)
      // Holds in one direction only: a metric may also be refused while its deps have figures, as
      // with a zero denominator.
      if (deps.some((dep) => results.get(dep)?.source === 'unavailable')) expect(result.source).toBe('unavailable')
    }
  }
})

/**
 * A linear congruential generator: each call advances the state held in the closure, so equal
 * seeds give equal sequences. Results run from 0 up to but excluding 1, which keeps the index in
 * `pick` within its array.
 */
function randomFrom(seed: number): () => number {
  let state = seed
  return () => {
    // Stays exact for whole seeds from 0 to below 2 ** 32, since the product is then under 2 **
    // 53. A much larger multiplier would lose low digits.
    state = (state * 1_664_525 + 1_013_904_223) % 2 ** 32
    return state / 2 ** 32
  }
}
