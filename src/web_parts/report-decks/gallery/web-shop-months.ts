/*
 * Turns a few plain numbers for each month into the full reporting inputs that the metrics are
 * computed from. Each month is a ShopMonth, inputsOf spreads it over the slices of the different
 * sources, and klaviyoOf adds the email part if the month has one. What a month doesn't state is
 * derived from what it does, so that the sources agree with each other. SHOP_REPORTS pairs each
 * report's month with its earlier ones.
 */
import type { ReportingInputs } from '../registry/reporting-inputs'

// The web shop that the boards show, month by month.

interface ShopMonth {
  readonly start: string
  readonly end: string
  /**
   * One entry for each currency. More than one leaves the shop's total sales null.
   */
  readonly sales: readonly { readonly currency: string; readonly orders: number; readonly revenue: number }[]
  /**
   * Must not exceed the orders of all currencies together, since the returning customers are the
   * difference.
   */
  readonly firstOrders: number
  readonly firstOrdersRevenue: number
  readonly sessions: number
  readonly engagedSessions: number
  readonly carts: number
  readonly checkouts: number
  readonly visits: {
    readonly direct: number
    /**
     * Also serves as the clicks of the organic search slice.
     */
    readonly search: number
    readonly social: number
    readonly referral: number
  }
  /**
   * Without it, the klaviyo source is reported as missing and the inputs as partial.
   */
  readonly emails?: {
    readonly delivered: number
    readonly opened: number
    readonly clicked: number
    /**
     * Revenue, not a count, as is flows: both end up as conversion values.
     */
    readonly campaigns: number
    readonly flows: number
  }
  readonly books?: { readonly income: number; readonly netIncome: number }
}

/** A report's month, and the earlier ones by how many months they lie back. */
export interface ShopReport {
  readonly name: string
  readonly month: ReportingInputs
  /**
   * The keys in use are 1 for the month before and 12 for the same month a year ago. Empty if
   * there is nothing to compare with.
   */
  readonly earlier: ReadonlyMap<number, ReportingInputs>
}

// In dollars throughout, as Klaviyo's figures always are: shares need one currency.
const MARCH: ShopMonth = {
  start: '2026-03-01',
  end: '2026-03-31',
  sales: [{ currency: 'USD', orders: 507, revenue: 151_433.95 }],
  firstOrders: 305,
  firstOrdersRevenue: 92_934.5,
  sessions: 20_861,
  engagedSessions: 12_104,
  carts: 1588,
  checkouts: 867,
  visits: { direct: 4991, search: 7907, social: 3744, referral: 2420 },
  emails: { delivered: 31_406, opened: 13_090, clicked: 1500, campaigns: 24_591.8, flows: 26_414.7 },
  books: { income: 144_627.75, netIncome: 60_261.52 },
}
/**
 * Serves only as the month before, so its inputs carry no email figures from a year earlier.
 */
const FEBRUARY: ShopMonth = {
  start: '2026-02-01',
  end: '2026-02-28',
  sales: [{ currency: 'USD', orders: 520, revenue: 159_061.85 }],
  firstOrders: 314,
  firstOrdersRevenue: 91_437.6,
  sessions: 20_621,
  engagedSessions: 11_980,
  carts: 1612,
  checkouts: 884,
  visits: { direct: 5004, search: 7796, social: 3647, referral: 2359 },
  emails: { delivered: 32_746, opened: 13_821, clicked: 1516, campaigns: 23_192.75, flows: 25_693.9 },
  books: { income: 154_435.3, netIncome: 66_084.72 },
}
/**
 * Used twice: as the report's month 12 back, and as the prior email revenue within March's own
 * inputs.
 */
const LAST_MARCH: ShopMonth = {
  start: '2025-03-01',
  end: '2025-03-31',
  sales: [{ currency: 'USD', orders: 501, revenue: 155_559.5 }],
  firstOrders: 297,
  firstOrdersRevenue: 94_248.95,
  sessions: 19_809,
  engagedSessions: 11_496,
  carts: 1586,
  checkouts: 851,
  visits: { direct: 4890, search: 7344, social: 3474, referral: 2386 },
  emails: { delivered: 31_077, opened: 12_971, clicked: 1451, campaigns: 16_492.4, flows: 21_920.45 },
  books: { income: 151_561.15, netIncome: 65_275.77 },
}
/** The store that ships abroad sends no emails. */
const MARCH_ABROAD: ShopMonth = {
  start: '2026-03-01',
  end: '2026-03-31',
  sales: [
    { currency: 'EUR', orders: 60, revenue: 17_973.3 },
    { currency: 'GBP', orders: 54, revenue: 17_853.35 },
  ],
  firstOrders: 77,
  firstOrdersRevenue: 22_749.45,
  sessions: 4638,
  engagedSessions: 2731,
  carts: 359,
  checkouts: 194,
  visits: { direct: 1122, search: 1767, social: 780, referral: 568 },
}

/**
 * inputsOf may stand below because function declarations are hoisted, but the months are constants
 * and must stay above.
 */
export const SHOP_REPORTS: readonly ShopReport[] = [
  {
    name: 'All stores',
    month: inputsOf(MARCH, LAST_MARCH),
    earlier: new Map([
      [1, inputsOf(FEBRUARY)],
      [12, inputsOf(LAST_MARCH)],
    ]),
  },
  { name: 'Abroad, without Klaviyo', month: inputsOf(MARCH_ABROAD), earlier: new Map() },
]

/**
 * The year before contributes its email revenue only; nothing else is read from it.
 */
function inputsOf(month: ShopMonth, yearBefore?: ShopMonth): ReportingInputs {
  const { sales, visits, emails } = month
  const orders = sum(sales.map((sale) => sale.orders))
  // Adds the amounts as they are, without converting currencies. It is passed on as total sales
  // only if there is a single entry.
  const revenue = sum(sales.map((sale) => sale.revenue))
  // Impressions are set to 24 times the clicks, so the click-through rate is 1/24, about 4.2%, in
  // each month. March has 7,907 clicks and 189,768 impressions.
  const impressions = visits.search * 24
  // Rates are fractions, not percentages: 507 orders in 20,861 sessions give about 0.024. Each
  // order counts as a different customer, so March has 507 customers, of whom 507 − 305 = 202 are
  // returning. The email and bookkeeping parts are left out entirely, rather than set to
  // undefined, if the month has none.
  return {
    reportType: 'performance',
    period: { start: month.start, end: month.end },
    slices: {
      commerce: {
        dailyRevenue: sales.map((sale) => ({
          grossSales: sale.revenue,
          grossRevenue: sale.revenue,
          discounts: 0,
          orders: sale.orders,
          currency: sale.currency,
        })),
        shopifyAnalytics: {
          sessions: month.sessions,
          totalSales: sales.length === 1 ? revenue : null,
          currency: sales[0]?.currency ?? 'USD',
          addToCartRate: month.carts / month.sessions,
          reachedCheckoutRate: month.checkouts / month.sessions,
          conversionRate: orders / month.sessions,
        },
        trafficTypes: visits,
      },
      acquisition: {
        ga4: {
          sessions: month.sessions,
          totalUsers: Math.round(month.sessions * 0.8),
          engagedSessions: month.engagedSessions,
          addToCarts: month.carts,
          beginCheckouts: month.checkouts,
        },
      },
      messaging: {},
      historical: {},
      strategist: {},
      organic: { gsc: { clicks: visits.search, impressions, ctr: visits.search / impressions, avgPosition: 11.4 } },
    },
    sources: [
      { source: 'shopify', status: 'ready' },
      { source: 'ga4', status: 'ready' },
      { source: 'klaviyo', status: emails ? 'ready' : 'missing' },
      { source: 'historical', status: 'ready' },
      { source: 'strategist', status: 'ready' },
      { source: 'gsc', status: 'ready' },
    ],
    completeness: emails ? 'complete' : 'partial',
    missingFields: emails ? [] : ['klaviyo'],
    cohortAggregate: {
      newCustomersRevenue: month.firstOrdersRevenue,
      returningCustomersRevenue: revenue - month.firstOrdersRevenue,
      currencies: sales.map((sale) => sale.currency),
      uniqueCustomers: orders,
      returningCustomers: orders - month.firstOrders,
    },
    ...(emails && { klaviyoOracle: klaviyoOf(emails, yearBefore?.emails) }),
    ...(month.books && { quickbooksOracle: month.books }),
  }
}

type Emails = NonNullable<ShopMonth['emails']>

/**
 * Campaigns get 70% of the email counts and flows 30%, while their revenue is taken from the month
 * as stated.
 */
function klaviyoOf(emails: Emails, yearBefore: Emails | undefined) {
  // Each count is rounded by itself. Of March's 31,406 delivered emails, campaigns get 21,984 and
  // flows 9,422, which add up again, but other numbers may be off by one.
  const slice = (share: number, conversionValue: number) => ({
    ok: true,
    delivered: Math.round(emails.delivered * share),
    opensUnique: Math.round(emails.opened * share),
    clicksUnique: Math.round(emails.clicked * share),
    unsubscribeUniques: Math.round(emails.delivered * share * 0.002),
    conversionValue,
  })
  // The overall engagement has the revenue of both, 51,006.5 for March. The prior key is absent
  // without a year before.
  return {
    current: legsOf(emails),
    ...(yearBefore && { prior: legsOf(yearBefore) }),
    engagement: slice(1, emails.campaigns + emails.flows),
    campaignEngagement: slice(0.7, emails.campaigns),
    flowEngagement: slice(0.3, emails.flows),
    campaignsSent: { ok: true, count: 6 },
  }
}

function legsOf({ campaigns, flows }: Emails) {
  // One row on the email channel holds the whole amount.
  const leg = (value: number) => ({ ok: true, rows: [{ send_channel: 'email', conversion_value: value }] })
  return { campaignLeg: leg(campaigns), flowLeg: leg(flows) }
}

function sum(values: readonly number[]): number {
  // An empty list gives 0.
  return values.reduce((total, value) => total + value, 0)
}
