import type { TrendSeries } from '../trends/trend-series'

// Not built yet.
export function fromQuickbooksProfitAndLoss(_data: unknown, _metric?: string | null): TrendSeries | null {
  return null
}
