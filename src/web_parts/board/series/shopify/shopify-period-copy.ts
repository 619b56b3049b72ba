/*
 * Words for the two-period comparison: series names, refusals, period phrases and the check of a
 * specification before any data is drawn. The chart and that check share the refusals, so a reader
 * gets the same reason from either.
 */
import { monthLabel } from '../../contract/board-days'
import type { ShopifyAnalyticsGrain } from '../../data/shopify/shopify-analytics'
import { SHOPIFY_ANALYTICS_NO_PERIODS } from '../../data/shopify/shopify-analytics-reading'
import type { SeriesRefusal } from '../categories/category-series'
import { isCalendarDate, shortUtcMonthDay } from '../weeks/calendar-days'
import { weekEndOf, weekSpanLabel, weekStartOf } from '../weeks/iso-weeks'
import type { ShopifyPeriodComparison } from './shopify-periods'

/** What a chart of two periods says, to its readers and to the author of its specification. */

type PeriodNames = { readonly current: string; readonly other: string }

/**
 * The current name also appears inside notes in lower case. The yearly one says "period" because
 * it covers days, weeks and months alike.
 */
export const SHOPIFY_PERIOD_COMPARISON_NAMES: Readonly<Record<ShopifyPeriodComparison, PeriodNames>> = {
  last_week: { current: 'This week', other: 'Last week' },
  last_year: { current: 'This period', other: 'Last year' },
}

/**
 * These call a function declared at the end, which works because function declarations are
 * hoisted.
 */
export const SHOPIFY_PERIOD_COMPARISON_REFUSAL = {
  source: refusal('Only Shopify’s own analytics can be drawn as two periods side by side.'),
  notWeekly: (grain: string) => refusal(`This chart compares two weeks, and its figures were read by ${grain}.`),
  noPeriods: refusal(SHOPIFY_ANALYTICS_NO_PERIODS),
  noFullWeek: refusal('No week of this date range is over yet, so there is none to compare.'),
}

/** "the week of Mar 2–8", "March 2026". The year is named where two years stand side by side. */
export function periodPhrase(grain: ShopifyAnalyticsGrain, period: string, namesYear: boolean): string {
  if (grain === 'month') return monthLabel(period)
  // Text that is no calendar date is printed as it came, without a year cut from it.
  const isDay = isCalendarDate(period)
  // A week takes the year of its last day: the one starting 2025-12-29 ends on 2026-01-04 and is
  // named with 2026.
  const lastDay = isDay && grain === 'week' ? weekEndOf(weekStartOf(period)) : period
  const year = isDay && namesYear ? `, ${lastDay.slice(0, 4)}` : ''
  if (grain === 'day') return `${shortUtcMonthDay(period)}${year}`
  return `the week of ${isDay ? weekSpanLabel(period) : period}${year}`
}

/** Why a specification can't ask for the comparison, for its author and for the reader. */
export function shopifyPeriodComparisonIssue(
  component: string,
  mode: ShopifyPeriodComparison,
  source: string,
  grain?: string,
): { readonly issue: string; readonly reason: string } | null {
  if (source !== 'shopify.analytics') {
    const issue = `${component} "compare": "${mode}" is drawn only over "shopify.analytics", got "${source}" — drop "compare", or point the card at a "shopify.analytics" entry`
    return { issue, reason: SHOPIFY_PERIOD_COMPARISON_REFUSAL.source.reason }
  }
  // A grain that is absent passes here, since it can't be judged yet. The chart checks again with
  // the grain of its payload.
  if (mode !== 'last_week' || (grain !== 'day' && grain !== 'month')) return null
  // The issue tells the author which setting to change; the reason is the plain sentence for the
  // reader.
  const issue = `${component} "compare": "last_week" needs its entry read by week — set the entry's params.grain to "week" (got "${grain}"), or use "last_year"`
  return { issue, reason: SHOPIFY_PERIOD_COMPARISON_REFUSAL.notWeekly(grain).reason }
}

function refusal(reason: string): SeriesRefusal {
  return { kind: 'refusal', code: 'no-comparison', reason }
}
