import { readTrendPriorPeriod } from './trend-prior-period'
import type { TrendComparisonMode, TrendSeriesOptions } from './trend-series'

/** The earlier period that a card asks for. `off` is the board's choice to compare with nothing. */
export type TrendCompareRequest = {
  readonly mode: TrendComparisonMode | null
  readonly off: boolean
  /** "lines" draws this year and last year as two lines. */
  readonly layout?: 'lines' | undefined
}

/** The payload says which period was read beside it: a board's benchmark can have changed the card's own. */
export function trendCompareRequestFor(
  data: unknown,
  compare: TrendCompareRequest | null | undefined,
): TrendCompareRequest | null {
  if (!compare?.mode || compare.off) return null
  const mode = readTrendPriorPeriod(data)?.mode ?? compare.mode
  return { ...compare, mode, layout: mode === 'prior_year' ? compare.layout : undefined }
}

export function trendSeriesOptions(request: TrendCompareRequest | null | undefined): TrendSeriesOptions {
  return request?.mode && !request.off ? { compare: request.mode } : {}
}
