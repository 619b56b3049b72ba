import type { TrendSeries } from '../../series/trends/trend-series'

// Not built yet.
export function metaSpendByDaySeries(_data: unknown): TrendSeries | null {
  return null
}
