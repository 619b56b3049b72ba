// What was collected for one reporting window, as the computations read it. Every reading may be absent.

/** Stands in place of a reading whose connector had no figures to give. */
export interface UnavailableMarker {
  readonly reason: string
}

/** A number, or a decimal number as text. */
export type Amount = number | string | null

export interface DailyRevenueRow {
  readonly grossSales: Amount
  readonly grossRevenue: Amount
  readonly discounts: Amount
  readonly orders: number | null
  readonly currency: string
}

/** Totals over the customers who ordered in the window. */
export interface OrdersAggregate {
  readonly newCustomersRevenue: number
  readonly returningCustomersRevenue: number
  readonly currencies: readonly string[]
  readonly uniqueCustomers: number
  readonly returningCustomers?: number
}

export interface Ga4Figures {
  readonly sessions: number
  readonly totalUsers: number
  readonly engagedSessions?: number | null
  readonly addToCarts?: number | null
  readonly beginCheckouts?: number | null
}

export interface FailedRead {
  readonly ok: false
  readonly error: string
}

export interface KlaviyoRevenueRow {
  readonly send_channel: string
  readonly conversion_value: unknown
}

export type KlaviyoLeg = { readonly ok: true; readonly rows: readonly KlaviyoRevenueRow[] } | FailedRead

export interface KlaviyoLegs {
  readonly campaignLeg: KlaviyoLeg
  readonly flowLeg: KlaviyoLeg
}

export type EngagementSlice =
  | {
      readonly ok: true
      readonly delivered: number | null
      readonly opensUnique: number | null
      readonly clicksUnique: number | null
      readonly unsubscribeUniques: number | null
      readonly conversionValue: number | null
    }
  | FailedRead

export interface KlaviyoReading {
  readonly current: KlaviyoLegs
  /** The same window a year earlier. */
  readonly prior?: KlaviyoLegs
  /** Campaigns and flows together. */
  readonly engagement?: EngagementSlice
  readonly campaignEngagement?: EngagementSlice
  readonly flowEngagement?: EngagementSlice
  readonly campaignsSent?: { readonly ok: true; readonly count: number } | FailedRead
}

export interface SearchFigures {
  readonly clicks: number
  readonly impressions: number
  readonly ctr: number | null
  readonly avgPosition: number | null
}

/** Without both fields, the statement couldn't be resolved for the window. */
export interface ProfitAndLoss {
  readonly netIncome?: number | null
  readonly income?: number | null
}

export interface ShopifyAnalyticsFigures {
  readonly sessions: number | null
  readonly totalSales: number | null
  readonly currency: string
  readonly addToCartRate: number | null
  readonly reachedCheckoutRate: number | null
  readonly conversionRate: number | null
}

export type TrafficBucket = 'direct' | 'search' | 'social' | 'referral'

export interface OracleInputs {
  readonly shopifyDailyRevenue?: readonly DailyRevenueRow[]
  readonly shopifyOrders?: OrdersAggregate
  readonly ga4?: Ga4Figures | UnavailableMarker
  readonly klaviyo?: KlaviyoReading
  readonly gsc?: SearchFigures | UnavailableMarker
  readonly quickbooks?: ProfitAndLoss | UnavailableMarker
  readonly shopifyAnalytics?: ShopifyAnalyticsFigures
  readonly shopifyTrafficTypes?: Readonly<Partial<Record<TrafficBucket, number | null>>>
}

export function isUnavailableMarker(reading: object): reading is UnavailableMarker {
  return 'reason' in reading
}
