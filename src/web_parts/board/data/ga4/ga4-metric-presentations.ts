/**
 * Gives Google Analytics metrics, looked up by their API names, a label for people and the kind of
 * value they hold. The labels are written in one table for each kind, which are flattened into a
 * single map when the module loads: `bounceRate` becomes the label "Bounce rate" with the kind
 * "percent". A per-event name such as "keyEvents:purchase" has to be cut to its base before the
 * lookup. A metric that isn't listed gives undefined, so callers need a fallback.
 */
const GA4_METRIC_KINDS = ['count', 'percent', 'ratio', 'duration', 'currency'] as const
/**
 * Taken from the array, so a kind added there won't compile until `LABELS` has a table for it.
 */
export type Ga4MetricKind = (typeof GA4_METRIC_KINDS)[number]

/** "percent" arrives as a fraction of one, and "duration" in seconds. */
export type Ga4MetricPresentation = { readonly label: string; readonly kind: Ga4MetricKind }

/**
 * List a metric under one kind only: of two entries, the map would keep the one whose kind comes
 * later in `GA4_METRIC_KINDS`. The kind has effects elsewhere. `ga4MetricValueFormat` reads a
 * TYPE_FLOAT metric as a percent when it stands under `percent`, which `dauPerMau` depends on
 * because its name doesn't end in "Rate". Labels start with a capital, and `ga4MetricUnit` lowers
 * it inside a sentence.
 */
const LABELS: Readonly<Record<Ga4MetricKind, Readonly<Record<string, string>>>> = {
  count: {
    activeUsers: 'Active users',
    active1DayUsers: '1-day active users',
    active7DayUsers: '7-day active users',
    active28DayUsers: '28-day active users',
    totalUsers: 'Users',
    newUsers: 'New users',
    returningUsers: 'Returning users',
    sessions: 'Sessions',
    engagedSessions: 'Engaged sessions',
    screenPageViews: 'Views',
    eventCount: 'Events',
    keyEvents: 'Key events',
    conversions: 'Conversions',
    scrolledUsers: 'Scrolled users',
    transactions: 'Transactions',
    ecommercePurchases: 'Purchases',
    addToCarts: 'Add to carts',
    checkouts: 'Checkouts',
    itemsViewed: 'Items viewed',
    itemsPurchased: 'Items purchased',
    itemsAddedToCart: 'Items added to cart',
    itemsCheckedOut: 'Items checked out',
    totalPurchasers: 'Purchasers',
    firstTimePurchasers: 'First-time purchasers',
    advertiserAdClicks: 'Ad clicks',
    advertiserAdImpressions: 'Ad impressions',
    publisherAdClicks: 'Publisher ad clicks',
    publisherAdImpressions: 'Publisher ad impressions',
  },
  percent: {
    engagementRate: 'Engagement rate',
    bounceRate: 'Bounce rate',
    sessionKeyEventRate: 'Key event rate',
    userKeyEventRate: 'User key event rate',
    sessionConversionRate: 'Conversion rate',
    userConversionRate: 'User conversion rate',
    cartToViewRate: 'Cart-to-view rate',
    purchaseToViewRate: 'Purchase-to-view rate',
    purchaserRate: 'Purchaser rate',
    firstTimePurchaserRate: 'First-time purchaser rate',
    crashFreeUsersRate: 'Crash-free users',
    dauPerMau: 'Daily / monthly active users',
    dauPerWau: 'Daily / weekly active users',
    wauPerMau: 'Weekly / monthly active users',
  },
  ratio: {
    screenPageViewsPerSession: 'Views per session',
    screenPageViewsPerUser: 'Views per user',
    sessionsPerUser: 'Sessions per user',
    eventCountPerUser: 'Events per user',
    eventsPerSession: 'Events per session',
    returnOnAdSpend: 'Return on ad spend',
  },
  duration: {
    averageSessionDuration: 'Avg. session duration',
    userEngagementDuration: 'Engagement time',
  },
  currency: {
    totalRevenue: 'Revenue',
    purchaseRevenue: 'Purchase revenue',
    grossPurchaseRevenue: 'Gross purchase revenue',
    itemRevenue: 'Item revenue',
    grossItemRevenue: 'Gross item revenue',
    averagePurchaseRevenue: 'Average order value',
    averagePurchaseRevenuePerPayingUser: 'Revenue per paying user',
    averagePurchaseRevenuePerUser: 'Purchase revenue per user',
    averageRevenuePerUser: 'Revenue per user',
    totalAdRevenue: 'Ad revenue',
    advertiserAdCost: 'Ad cost',
    advertiserAdCostPerClick: 'Cost per click',
    advertiserAdCostPerKeyEvent: 'Cost per key event',
    refundAmount: 'Refunds',
    itemRefundAmount: 'Item refunds',
    shippingAmount: 'Shipping',
    taxAmount: 'Tax',
  },
}

/** The metrics that boards know by name, without the event of a per-event metric. */
export const GA4_METRIC_PRESENTATIONS: ReadonlyMap<string, Ga4MetricPresentation> = new Map(
  GA4_METRIC_KINDS.flatMap((kind) =>
    Object.entries(LABELS[kind]).map(([metric, label]) => [metric, { label, kind }] as const),
  ),
)
