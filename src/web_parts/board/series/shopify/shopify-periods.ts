/** What the newest period of Shopify's analytics can be drawn beside. */
export const SHOPIFY_PERIOD_COMPARISONS = ['last_week', 'last_year'] as const
export type ShopifyPeriodComparison = (typeof SHOPIFY_PERIOD_COMPARISONS)[number]

/** Without one, this period's bar comes first. */
export const SHOPIFY_PERIOD_ORDERS = ['earlier_first'] as const
export type ShopifyPeriodOrder = (typeof SHOPIFY_PERIOD_ORDERS)[number]
