import { columnAdds } from '../../data/measures/column-facts'

/** What one Google Analytics measure can be split by, and which measures can be split at all. */

export const SPLIT_SERIES_DIMENSIONS = [
  'sessionDefaultChannelGroup',
  'firstUserDefaultChannelGroup',
  'sessionSource',
  'sessionMedium',
  'sessionSourceMedium',
  'sessionCampaignName',
  'deviceCategory',
  'operatingSystem',
  'browser',
  'country',
] as const
export type SplitSeriesDimension = (typeof SPLIT_SERIES_DIMENSIONS)[number]

/** Those that a refusal offers instead. */
const SPLIT_ADDITIVE_METRICS = [
  'sessions',
  'engagedSessions',
  'screenPageViews',
  'eventCount',
  'keyEvents',
  'conversions',
  'transactions',
  'ecommercePurchases',
  'addToCarts',
  'checkouts',
  'purchaseRevenue',
  'totalRevenue',
] as const

/** Never people, rates or averages: their parts don't add up. */
export function splitMetricAdds(metric: string): boolean {
  return columnAdds('ga4.report', metric) === 'yes'
}

export function splitNotAdditiveReason(metric: string): string {
  const cause =
    'a rate, an average, a ratio or a count of people (one person can arrive by several channels in a day) is not the sum of its parts'
  return `"${metric}" does not add up across the parts of a split — ${cause}. Split one of ${SPLIT_ADDITIVE_METRICS.join(', ')} instead, or chart "${metric}" on its own over time.`
}
