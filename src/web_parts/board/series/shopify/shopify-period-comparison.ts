import type { MeasureAxisSeries, SeriesRefusal } from '../categories/category-series'
import type { ShopifyPeriodComparison, ShopifyPeriodOrder } from './shopify-periods'

export type ShopifyPeriodOptions = {
  /** The board compares with nothing. */
  readonly off?: boolean
  readonly order?: ShopifyPeriodOrder | undefined
}

/** The digits after the point of rates that stand side by side. */
export const SHOPIFY_PERIOD_RATE_DIGITS = 1
/** Stands for a bar whose period has no value. */
export const SHOPIFY_PERIOD_GAP = { mark: '—', note: 'no value' } as const

/** A group for each measure, with this period and an earlier one as its bars. */
// Not built yet.
export function shopifyAnalyticsPeriodComparison(
  _source: string,
  _data: unknown,
  _measures: readonly string[],
  _groupBy: string | undefined,
  _compare: ShopifyPeriodComparison,
  _options: ShopifyPeriodOptions,
): MeasureAxisSeries | SeriesRefusal | null {
  return null
}
