import type { TrendSeries, TrendSeriesOptions } from './trend-series'

// Not built yet.
export function fromShopifyAnalytics(
  _data: unknown,
  _metric?: string | null,
  _options?: TrendSeriesOptions,
): TrendSeries | null {
  return null
}
