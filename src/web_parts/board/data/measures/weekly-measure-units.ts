export type WeeklyMeasureUnit = 'count' | 'money' | 'rate' | 'ratio'

/** What the weekly figures of Triple Whale and Klaviyo are. Trends and weekly grids offer exactly these. */

export const TRIPLE_WHALE_SUMMARY_METRIC_UNITS = {
  total_sales: 'money',
  ad_spend: 'money',
  blended_roas: 'ratio',
  new_customer_roas: 'ratio',
  mer: 'ratio',
} as const satisfies Readonly<Record<string, WeeklyMeasureUnit>>

/** The rates are quotients of the week's sums. */
export const KLAVIYO_WEEKLY_MEASURE_UNITS = {
  email_revenue: 'money',
  open_rate: 'rate',
  click_rate: 'rate',
  placed_order_rate: 'rate',
} as const satisfies Readonly<Record<string, WeeklyMeasureUnit>>
