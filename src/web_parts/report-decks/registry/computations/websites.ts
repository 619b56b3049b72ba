/*
 * Computes website figures from Google Analytics, Search Console and Shopify's analytics. Most
 * functions pick one figure and give it a unit and a source; the rest divide two figures after
 * checking for missing values and zero. Google's readings go through fromReading, which also
 * handles markers that explain why there are no figures, while the Shopify ones are only checked
 * for being there.
 */
import { roundCents, roundRatio } from '../../../kit/rounding'
import {
  CONNECTOR_MISSING,
  computed,
  EMPTY_RESULT,
  type MetricProvenance,
  type MetricResult,
  ZERO_DENOMINATOR,
} from '../metric-result'
import type { Ga4Figures, OracleInputs, SearchFigures, ShopifyAnalyticsFigures, TrafficBucket } from '../oracle-inputs'
import { fromReading, GA4_SESSIONS } from './readings'

type Ga4 = OracleInputs['ga4']
type Search = OracleInputs['gsc']
type Count = number | null | undefined

const GA4_FUNNEL_QUERY = 'funnel'
const GSC_QUERY = 'search_analytics'
const SESSIONS_REPORT = 'sessions_report'
const SALES_REPORT = 'sales_report'

const GA4_FUNNEL: readonly MetricProvenance[] = [{ connector: 'ga4', query: GA4_FUNNEL_QUERY }]
const SEARCH: readonly MetricProvenance[] = [{ connector: 'gsc', query: GSC_QUERY }]
const SHOPIFY_SESSIONS: readonly MetricProvenance[] = [{ connector: 'shopify_analytics', query: SESSIONS_REPORT }]
const SHOPIFY_SALES: readonly MetricProvenance[] = [{ connector: 'shopify_analytics', query: SALES_REPORT }]

/** No session at all means that nothing was measured. */
export function computeSessions(ga4: Ga4): MetricResult {
  // The operator || turns 0 into null as well, which ?? would not do.
  return fromReading(ga4, ({ sessions }) => computed(sessions || null, 'count', GA4_SESSIONS))
}

export function computeTotalUsers(ga4: Ga4): MetricResult {
  // Unlike the sessions, a 0 is passed on here as it is.
  return fromReading(ga4, ({ totalUsers }) => computed(totalUsers, 'count', GA4_SESSIONS))
}

export function computeEngagedSessions(ga4: Ga4): MetricResult {
  return fromReading(ga4, ({ engagedSessions }) => computed(engagedSessions, 'count', GA4_FUNNEL))
}

export function computeAddToCarts(ga4: Ga4): MetricResult {
  return fromReading(ga4, ({ addToCarts }) => computed(addToCarts, 'count', GA4_FUNNEL))
}

export function computeReachedCheckouts(ga4: Ga4): MetricResult {
  return fromReading(ga4, ({ beginCheckouts }) => computed(beginCheckouts, 'count', GA4_FUNNEL))
}

/**
 * The callers choose both steps of the funnel, so one function serves each pair of them. With 30
 * carts in 120 sessions the rate is 0.25.
 */
export function computeGa4FunnelRate(
  ga4: Ga4,
  numeratorOf: (figures: Ga4Figures) => Count,
  denominatorOf: (figures: Ga4Figures) => Count,
): MetricResult {
  return fromReading(ga4, (figures) => {
    // Undefined is brought to null here, so that a step that wasn't reported is told from one that
    // counted 0. A numerator of 0 is a valid rate of 0.
    const numerator = numeratorOf(figures) ?? null
    const denominator = denominatorOf(figures) ?? null
    if (numerator === null || denominator === null) return EMPTY_RESULT
    if (denominator === 0) return ZERO_DENOMINATOR
    return computed(roundRatio(numerator / denominator), 'ratio', GA4_FUNNEL)
  })
}

export function computeGscCount(search: Search, countOf: (figures: SearchFigures) => number): MetricResult {
  return fromReading(search, (figures) => computed(countOf(figures), 'count', SEARCH))
}

export function computeGscCtr(search: Search): MetricResult {
  // The rate is taken as it was read, not divided again from clicks and impressions.
  return fromReading(search, ({ ctr }) => computed(ctr, 'ratio', SEARCH))
}

export function computeGscAvgPosition(search: Search): MetricResult {
  return fromReading(search, ({ avgPosition }) => computed(avgPosition, 'position', SEARCH))
}

export function computeShopifyFunnelRate(
  analytics: ShopifyAnalyticsFigures | undefined,
  rateOf: (figures: ShopifyAnalyticsFigures) => number | null,
): MetricResult {
  if (!analytics) return CONNECTOR_MISSING
  // The sessions aren't divided by here, as rateOf supplies a finished rate. They only decide
  // whether that rate means anything: null is an empty result, 0 a zero denominator.
  if (analytics.sessions === null) return EMPTY_RESULT
  if (analytics.sessions === 0) return ZERO_DENOMINATOR
  return computed(rateOf(analytics), 'ratio', SHOPIFY_SESSIONS)
}

export function computeShopifyTotalSales(analytics: ShopifyAnalyticsFigures | undefined): MetricResult {
  // The unit is the currency that came with the figures, so no conversion takes place.
  return analytics ? computed(analytics.totalSales, analytics.currency, SHOPIFY_SALES) : CONNECTOR_MISSING
}

export function computeShopifyAverageOrderValue(totalSales: MetricResult, orders: MetricResult): MetricResult {
  // A refusal of the sales is returned before one of the orders, so if both failed, the reason
  // given is that of the sales.
  if (totalSales.source === 'unavailable') return totalSales
  if (orders.source === 'unavailable') return orders
  if (orders.value === 0) return ZERO_DENOMINATOR
  // Sales of 900 from 12 orders give 75, in the currency of the sales. Only the sales report is
  // named as the source, whatever the orders came from.
  return computed(roundCents(totalSales.value / orders.value), totalSales.unit, SHOPIFY_SALES)
}

export function computeTrafficType(traffic: OracleInputs['shopifyTrafficTypes'], bucket: TrafficBucket): MetricResult {
  // The bucket is used as the key into the counts, so each kind of traffic is read from the same
  // reading.
  return traffic ? computed(traffic[bucket], 'count', SHOPIFY_SESSIONS) : CONNECTOR_MISSING
}
