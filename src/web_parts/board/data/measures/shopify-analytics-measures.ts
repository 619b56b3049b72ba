/** The figures of "shopify.analytics". Each count stands before the rate that is worked out of it. */
export const SHOPIFY_ANALYTICS_MEASURES = [
  'sessions',
  'added_to_cart',
  'added_to_cart_rate',
  'reached_checkout',
  'reached_checkout_rate',
  'completed_checkout',
  'conversion_rate',
  'new_customers',
  'returning_customers',
] as const

export type ShopifyAnalyticsMeasure = (typeof SHOPIFY_ANALYTICS_MEASURES)[number]

export const SHOPIFY_ANALYTICS_DEFAULT_MEASURE: ShopifyAnalyticsMeasure = 'sessions'

export const SHOPIFY_ANALYTICS_MEASURE_LABELS: Readonly<Record<ShopifyAnalyticsMeasure, string>> = {
  sessions: 'Sessions',
  added_to_cart: 'Sessions with a cart',
  added_to_cart_rate: 'Added to cart rate',
  reached_checkout: 'Sessions that reached checkout',
  reached_checkout_rate: 'Reached checkout rate',
  completed_checkout: 'Sessions that completed checkout',
  conversion_rate: 'Conversion rate',
  new_customers: 'New customers',
  returning_customers: 'Returning customers',
}

type RateName = Extract<ShopifyAnalyticsMeasure, `${string}_rate`>

/** The rates, each with the count of sessions that it is worked out of. */
export const RATE_COUNT = {
  added_to_cart_rate: 'added_to_cart',
  reached_checkout_rate: 'reached_checkout',
  conversion_rate: 'completed_checkout',
} as const satisfies Readonly<Record<RateName, ShopifyAnalyticsMeasure>>

export type ShopifyAnalyticsRate = keyof typeof RATE_COUNT

export function isShopifyAnalyticsRate(measure: string): measure is ShopifyAnalyticsRate {
  return Object.hasOwn(RATE_COUNT, measure)
}

/** Takes a measure's id or its words: "conversion_rate" and "Conversion rate" are the same. */
export function resolveShopifyAnalyticsMeasure(name: string): ShopifyAnalyticsMeasure | null {
  const id = name
    .trim()
    .toLowerCase()
    .replace(/[\s-]+/g, '_')
  return (
    SHOPIFY_ANALYTICS_MEASURES.find(
      (measure) =>
        measure === id || SHOPIFY_ANALYTICS_MEASURE_LABELS[measure].toLowerCase() === name.trim().toLowerCase(),
    ) ?? null
  )
}
