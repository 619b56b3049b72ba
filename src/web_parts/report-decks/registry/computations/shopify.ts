/*
 * Computes the shop's figures from two sources: daily rows for sales, discounts and orders, and an
 * aggregate of orders for customers. Amounts may arrive as text or numbers, so they are parsed
 * before they are added. Sums of money are made only within one currency, which becomes the unit
 * of the result. Averages, shares and rates per session take finished results and hand on a
 * refusal unchanged, so the first reason stays visible.
 */
import { roundCents, roundRatio } from '../../../kit/rounding'
import {
  CONNECTOR_MISSING,
  computed,
  EMPTY_RESULT,
  type MetricProvenance,
  type MetricResult,
  mixedCurrency,
  ZERO_DENOMINATOR,
} from '../metric-result'
import type { Amount, DailyRevenueRow, OracleInputs, OrdersAggregate } from '../oracle-inputs'
import { fromReading, GA4_SESSIONS } from './readings'

type DailyRows = readonly DailyRevenueRow[] | undefined
type Ga4 = OracleInputs['ga4']

const DAILY_REVENUE: readonly MetricProvenance[] = [{ connector: 'shopify', query: 'daily_revenue' }]
const ORDERS: readonly MetricProvenance[] = [{ connector: 'shopify', query: 'orders' }]
/** Without a row there were no orders, which is no question of currency. */
const NO_ROWS_CURRENCY = 'USD'
/**
 * Takes '12', '12.', '.5' and '-3.50', but not '1e3' or '1,200'.
 */
const DECIMAL = /^[+-]?(?:\d+(?:\.\d*)?|\.\d+)$/

export function computeGrossSales(rows: DailyRows): MetricResult {
  // One unreadable amount refuses the whole figure, since a sum without that day would be too low.
  // An empty list passes this check and gives 0.
  if (!rows || rows.some(({ grossSales }) => amountOf(grossSales) === null)) return CONNECTOR_MISSING
  return inOneCurrency(rows, () => sumToCents(rows.map(({ grossSales }) => grossSales)))
}

export function computeGrossRevenue(rows: DailyRows): MetricResult {
  if (!rows) return CONNECTOR_MISSING
  return inOneCurrency(rows, () => sumToCents(rows.map(({ grossRevenue }) => grossRevenue)))
}

export function computeDiscounts(rows: DailyRows): MetricResult {
  if (!rows) return CONNECTOR_MISSING
  // No rows means no figure for discounts, unlike gross sales, which are 0 in that case.
  if (rows.length === 0) return EMPTY_RESULT
  if (rows.some(({ discounts }) => amountOf(discounts) === null)) return CONNECTOR_MISSING
  // The fallback to 0 only satisfies the types: rows without a readable amount were refused above.
  return inOneCurrency(rows, () => rows.reduce((total, { discounts }) => total + (amountOf(discounts) ?? 0), 0))
}

export function computeOrderCount(rows: DailyRows): MetricResult {
  // A day whose order count is null is unknown rather than 0, so it refuses the total.
  if (!rows || rows.some(({ orders }) => orders === null)) return CONNECTOR_MISSING
  return computed(
    rows.reduce((total, { orders }) => total + (orders ?? 0), 0),
    'count',
    DAILY_REVENUE,
  )
}

export function computeAov(grossRevenue: MetricResult, orderCount: MetricResult): MetricResult {
  if (grossRevenue.source === 'unavailable') return grossRevenue
  if (orderCount.source === 'unavailable') return orderCount
  if (orderCount.value === 0) return ZERO_DENOMINATOR
  // The average keeps the currency of the revenue: 250 from 4 orders is 62.5.
  return computed(roundCents(grossRevenue.value / orderCount.value), grossRevenue.unit, DAILY_REVENUE)
}

export function computeConversionRate(orderCount: MetricResult, ga4: Ga4): MetricResult {
  // With 30 orders in 1,200 sessions the rate is 0.025.
  return perSession(orderCount, ga4, (orders, sessions) => [roundRatio(orders / sessions), 'ratio'])
}

export function computeRevenuePerSession(grossRevenue: MetricResult, ga4: Ga4): MetricResult {
  // The unit passed to the callback is that of the revenue, so the result stays in the shop's
  // currency.
  return perSession(grossRevenue, ga4, (revenue, sessions, currency) => [roundCents(revenue / sessions), currency])
}

export function computeNewCustomersRevenue(orders: OrdersAggregate | undefined): MetricResult {
  return cohortRevenue(orders, ({ newCustomersRevenue }) => newCustomersRevenue)
}

export function computeReturningCustomersRevenue(orders: OrdersAggregate | undefined): MetricResult {
  return cohortRevenue(orders, ({ returningCustomersRevenue }) => returningCustomersRevenue)
}

export function computeRevenueShare(
  newCustomers: MetricResult,
  returningCustomers: MetricResult,
  numerator: 'new' | 'returning',
): MetricResult {
  if (newCustomers.source === 'unavailable') return newCustomers
  if (returningCustomers.source === 'unavailable') return returningCustomers
  // The divisor is the sum of the two groups and not the gross revenue, so both shares have the
  // same base: 300 new and 100 returning give 0.75 and 0.25. The check on the sum also covers
  // amounts that cancel out, such as 50 and -50.
  const total = newCustomers.value + returningCustomers.value
  if (total === 0) return ZERO_DENOMINATOR
  const part = numerator === 'new' ? newCustomers : returningCustomers
  return computed(roundRatio(part.value / total), 'ratio', ORDERS)
}

export function computeUniqueCustomers(orders: OrdersAggregate | undefined): MetricResult {
  return orders ? computed(orders.uniqueCustomers, 'count', ORDERS) : CONNECTOR_MISSING
}

export function computeReturningCustomers(orders: OrdersAggregate | undefined): MetricResult {
  return orders ? computed(orders.returningCustomers, 'count', ORDERS) : CONNECTOR_MISSING
}

export function computeReturningCustomerRate(orders: OrdersAggregate | undefined): MetricResult {
  if (!orders) return CONNECTOR_MISSING
  // An undefined count of returning customers means that it isn't known, and this comes before the
  // zero check, so it wins even when there were no customers.
  if (orders.returningCustomers === undefined) return EMPTY_RESULT
  if (orders.uniqueCustomers === 0) return ZERO_DENOMINATOR
  return computed(roundRatio(orders.returningCustomers / orders.uniqueCustomers), 'ratio', ORDERS)
}

/** Text that is no decimal number is a missing amount: `Number('')` would be 0. */
function amountOf(amount: Amount | undefined): number | null {
  // The pattern is tested on trimmed text, and Number ignores the same outer spaces, so ' 12.50 '
  // becomes 12.5. Text that fails the pattern stays text and falls to null in the next line.
  const value = typeof amount === 'string' && DECIMAL.test(amount.trim()) ? Number(amount) : amount
  return typeof value === 'number' && Number.isFinite(value) ? value : null
}

function sumToCents(amounts: readonly Amount[]): number {
  // Rounding after each addition keeps binary fractions from piling up over many days: 0.1 + 0.2
  // is 0.30000000000000004 before it is rounded.
  return amounts.reduce<number>((total, amount) => roundCents(total + (amountOf(amount) ?? 0)), 0)
}

/**
 * The total comes as a function so that nothing is added up across currencies.
 */
function inOneCurrency(rows: readonly DailyRevenueRow[], total: () => number): MetricResult {
  // The set leaves each currency once. Anything after the first means a mix, and the default
  // applies only when there are no rows.
  const [currency = NO_ROWS_CURRENCY, ...others] = new Set(rows.map((row) => row.currency))
  return others.length > 0 ? mixedCurrency([currency, ...others]) : computed(total(), currency, DAILY_REVENUE)
}

function cohortRevenue(
  orders: OrdersAggregate | undefined,
  revenueOf: (orders: OrdersAggregate) => number,
): MetricResult {
  if (!orders) return CONNECTOR_MISSING
  const [currency = NO_ROWS_CURRENCY, ...others] = new Set(orders.currencies)
  // The aggregate holds one amount for all its currencies, so with more than one it can't be given
  // a unit.
  if (others.length > 0) return mixedCurrency([currency, ...others])
  return computed(roundCents(revenueOf(orders)), currency, ORDERS)
}

/** The sessions are looked at first: without them, it doesn't matter what the shop sold. */
function perSession(
  result: MetricResult,
  ga4: Ga4,
  divide: (value: number, sessions: number, unit: string) => [value: number, unit: string],
): MetricResult {
  return fromReading(ga4, ({ sessions }) => {
    if (sessions === 0) return ZERO_DENOMINATOR
    if (result.source === 'unavailable') return result
    // The figure rests on both queries, so both are named as its sources.
    return computed(...divide(result.value, sessions, result.unit), [...DAILY_REVENUE, ...GA4_SESSIONS])
  })
}
