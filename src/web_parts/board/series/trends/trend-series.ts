import type { Params, TotalFacts } from '../series-total'

/** One measure over time, and the earlier period that can be drawn beside it. */

export const TREND_COMPARISON_MODES = ['previous_period', 'prior_year'] as const
export type TrendComparisonMode = (typeof TREND_COMPARISON_MODES)[number]

export type TrendGrain = 'day' | 'week' | 'month'

export type TrendPoint = {
  /** The period as its source names it: a day, the Monday of a week, "2026-03", "2026 wk 9". */
  readonly label: string
  readonly value: number
  /** The week isn't over yet. */
  readonly inProgress?: true
}

/** Nothing where a period has no counterpart. */
export type TrendComparisonPoint =
  { readonly label: string | null; readonly value: number } | { readonly label: null; readonly value: null }

export type TrendWindow = { readonly startDate: string; readonly endDate: string }

export type TrendComparison = {
  readonly mode: TrendComparisonMode
  readonly label: string
  readonly window: TrendWindow
  readonly currentWindow?: TrendWindow
  /** One for each point of the series, in its order. */
  readonly points: readonly TrendComparisonPoint[]
}

export type TrendSeries = TotalFacts & {
  /** Never empty, in the order in which they are drawn. */
  readonly points: readonly TrendPoint[]
  readonly isMoney: boolean
  /** Nothing for other values, and for money whose payload names no currency. */
  readonly currency: string | null
  /** What is measured, "orders". */
  readonly unit: string | null
  /** The values are percentages: 12.5 means 12.5%. */
  readonly isPercent?: true
  /** The values are in seconds. */
  readonly isDuration?: true
  /** Pins the digits after the point of values that aren't money. */
  readonly decimals?: number | undefined
  readonly grain?: TrendGrain
  readonly comparison?: TrendComparison
  /** Stands in place of a comparison that was asked for. */
  readonly comparisonUnavailable?: string
  readonly notes?: readonly string[]
}

export type TrendSeriesOptions = {
  readonly compare?: TrendComparisonMode | undefined
  /** What the payload was read with. */
  readonly params?: Params | undefined
}
