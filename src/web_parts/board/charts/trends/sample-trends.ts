/*
 * Makes trend series from plain numbers by formula, without randomness or the current date, so
 * that a test can compare results exactly. The values set the length, and labels are counted from
 * one fixed day. Priors, if given, become a comparison whose labels are the same days moved back.
 */
import { addDays } from '../../../../renderer/shared/dates/day-text'
import type { TrendComparisonMode, TrendSeries } from '../../series/trends/trend-series'

interface Sample {
  readonly values: readonly number[]
  /** Nothing for a gap. */
  readonly priors?: readonly (number | null)[]
  readonly mode?: TrendComparisonMode
  readonly grain?: 'day' | 'week'
  readonly inProgress?: boolean
}

const FIRST_DAY = '2026-03-02'

/** A trend for the gallery, tests and benchmarks. */
export function sampleTrend(
  { values, priors, mode = 'previous_period', grain = 'day', inProgress = false }: Sample,
  rest: Partial<TrendSeries> = {},
): TrendSeries {
  const step = grain === 'week' ? 7 : 1
  // For weeks, index 2 is 14 days after the first day, so 2026-03-16.
  const labelAt = (index: number, shift = 0) => addDays(FIRST_DAY, index * step - shift)
  // A year back is 364 days, 52 whole weeks, so weekdays line up: 2026-03-02 pairs with
  // 2025-03-03. Otherwise the shift is the full length: 60 daily values move back 60 days, and the
  // earlier window ends on the day before the first one.
  const shift = mode === 'prior_year' ? 364 : values.length * step
  const end = values.length - 1
  return {
    points: values.map((value, index) => ({
      label: labelAt(index),
      value,
      ...(inProgress && index === end && { inProgress }),
    })),
    isMoney: true,
    currency: 'EUR',
    unit: null,
    grain,
    ...(priors && {
      comparison: {
        mode,
        label: mode === 'prior_year' ? 'Last year' : 'Period before',
        window: { startDate: labelAt(0, shift), endDate: labelAt(end, shift) },
        points: priors.map((value, index) =>
          value === null ? { label: null, value } : { label: labelAt(index, shift), value },
        ),
      },
    }),
    ...rest,
  }
}

/** Looks like a month of a shop, and is always the same. */
export function sampleValues(count: number, around = 4000): readonly number[] {
  // The two waves add at most 0.55 either way, so 4000 stays between 1800 and 6200. Day 0 is
  // exactly `around`.
  return Array.from({ length: count }, (_, day) =>
    Math.round(around * (1 + 0.35 * Math.sin(day / 2.1) + 0.2 * Math.sin(day * 1.7))),
  )
}
