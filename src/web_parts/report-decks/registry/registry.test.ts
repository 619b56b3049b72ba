/*
 * Checks the metric registry as a whole: that keys, names and dependencies fit together, that
 * tokens turn into readable names, and that pickers and consumers get metrics in a fixed order.
 * The later tests derive siblings for earlier periods, from one base entry or from the real
 * registry, and check what they inherit and what they refuse. Since the real entries are read, a
 * new metric can make these tests fail.
 */
import { expect, test } from 'vitest'
import { BASE_METRIC_ENTRIES } from './base-metric-entries'
import type { MetricEntry } from './metric-entry'
import { humanizeToken, METRIC_REGISTRY, metricIdentity, metricOptionsFor, projectConsumer } from './metric-registry'
import {
  isPriorMonthSiblingKey,
  isPriorPeriodEligibleBase,
  metricPriorPeriodOf,
  PRIOR_PERIOD_SIBLINGS,
  priorPeriodSibling,
  SIBLINGS_BY_BASE_KEY,
} from './prior-period-siblings'

const [BASE] = BASE_METRIC_ENTRIES as [MetricEntry] // It is never empty.

test('keys and names are unique, and deps name metrics', () => {
  const keys = METRIC_REGISTRY.map(({ key }) => key)
  expect(new Set(keys).size).toBe(keys.length)
  // Labels are counted against the keys, so two metrics that share a label make the set one too
  // small.
  expect(new Set(METRIC_REGISTRY.map(({ label }) => label)).size).toBe(keys.length)
  // What remains are the deps that name no key, so a failure prints them.
  expect(METRIC_REGISTRY.flatMap(({ deps }) => deps).filter((dep) => !keys.includes(dep))).toEqual([])
})

test.each([
  ['active_subscribers', 'Active Subscribers'],
  ['report_period', 'Report period'],
  ['net-new.subs', 'Net new subs'],
  ['our_ROAS', 'Our ROAS'],
  ['constructor', 'Constructor'],
  ['___', '___'],
  ['', ''],
])('the token "%s" is called "%s"', (token, label) => {
  expect(humanizeToken(token)).toBe(label)
})

test('a picker lists each metric before its earlier periods, and nothing that only agents use', () => {
  const keys = metricOptionsFor().map(({ metricKey }) => metricKey)
  const sessions = keys.indexOf('sessions')
  // The slice starts wherever sessions stands. If the key were missing, -1 would give a slice of
  // at most one item, which can't match.
  expect(keys.slice(sessions, sessions + 5)).toEqual([
    'sessions',
    'sessions_prior_period',
    'sessions_prior_year',
    'sessions_2_months_back',
    'sessions_3_months_back',
  ])
  expect(keys).not.toContain('shopify_direct_visits')
  expect(keys).toContain('active_subscribers')
})

test('a consumer’s rows keep the registry’s order where theirs is equal', () => {
  // Two of the rows get order 1, and only the registry's order puts gross_sales before orders: the
  // list in the callback names them the other way round.
  const rows = projectConsumer(({ key }) =>
    ['orders', 'gross_sales', 'sessions'].includes(key)
      ? { order: key === 'sessions' ? 0 : 1, heading: key }
      : undefined,
  )
  expect(rows.map(({ metricKey }) => metricKey)).toEqual(['sessions', 'gross_sales', 'orders'])
})

test('a sibling inherits what belongs to the quantity', () => {
  const sibling = priorPeriodSibling({ ...BASE, neverNegative: false }, 'prior_year')
  expect(sibling).toMatchObject({ unit: BASE.unit, neverNegative: false, deps: [BASE.key], source: BASE.source })
  // The property itself has to be absent; one that is present but undefined would fail, too.
  expect(priorPeriodSibling(BASE, 'prior_year')).not.toHaveProperty('neverNegative')
  expect(metricIdentity('sessions_3_months_back')).toMatchObject({ label: 'Sessions — 3 months back' })
})

test('siblings have siblings neither of their own nor under other names', () => {
  expect(PRIOR_PERIOD_SIBLINGS.filter(isPriorPeriodEligibleBase)).toEqual([])
  // Even with the flag set to true, this key is turned down.
  expect(isPriorPeriodEligibleBase({ ...BASE, key: 'klaviyo_email_revenue_yoy', priorPeriodSiblings: true })).toBe(
    false,
  )
  const siblings = SIBLINGS_BY_BASE_KEY.get('sessions')?.map(({ metricKey }) => metricKey)
  // The siblings two and three months back are missing here, although the picker lists them.
  expect(siblings).toEqual(['sessions_prior_period', 'sessions_prior_year'])
  const months = METRIC_REGISTRY.filter(({ key }) => isPriorMonthSiblingKey(key))
  expect(months.every(({ key }) => metricPriorPeriodOf(key)?.variant === 'prior_period')).toBe(true)
})

test('no sibling answers for the current window', () => {
  for (const { key, compute } of PRIOR_PERIOD_SIBLINGS) {
    // Computing throws rather than returning a result with a reason.
    expect(() => compute({ inputs: {}, results: new Map() })).toThrow(`"${key}" has no single-window value`)
  }
})
