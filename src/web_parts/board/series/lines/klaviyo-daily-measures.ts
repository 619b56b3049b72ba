/** The figures that Klaviyo reports for each client and day. */
export const KLAVIYO_DAILY_MEASURES = ['campaign_revenue', 'flow_revenue', 'klaviyo_revenue', 'owned_pct'] as const
export type KlaviyoDailyMeasure = (typeof KLAVIYO_DAILY_MEASURES)[number]

/** What a chart of these names as its axis. */
export const KLAVIYO_DAILY_AXIS = 'day'
/** The digits after the point of a share. */
export const KLAVIYO_DAILY_PERCENT_DECIMALS = 1

export function isKlaviyoDailyMeasure(measure: string): measure is KlaviyoDailyMeasure {
  return KLAVIYO_DAILY_MEASURES.some((daily) => daily === measure)
}

export function klaviyoDailyMeasureIsPercent(measure: KlaviyoDailyMeasure): boolean {
  return measure === 'owned_pct'
}
