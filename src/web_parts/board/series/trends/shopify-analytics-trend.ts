import type { TrendSeries, TrendSeriesOptions } from './trend-series'

export function fromShopifyAnalytics(
  _data: unknown,
  _metric?: string | null,
  _options?: TrendSeriesOptions,
): TrendSeries | null {
  return null
}
