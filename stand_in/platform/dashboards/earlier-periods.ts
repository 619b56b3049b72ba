/*
 * Works out which earlier days belong to a read and builds the extra records that payloads carry
 * about them. The functions for comparisons take a callback that makes the report for given days,
 * so the earlier figures come from the same code as the current ones. They return nothing to add
 * when no comparison is wanted. The other two exported helpers settle the days before a report is
 * made and return the notes that explain any difference from what was chosen. Days are ISO strings
 * throughout, so comparing them as text also compares them in time.
 */
import { addDays, formatYmd, parseYmd } from '../../../src/renderer/shared/dates/day-text'
import { isRecord } from '../../../src/web_parts/board/contract/bound-answer'
import { a2uiBenchmarkWindow } from '../../../src/web_parts/board/controls/days/benchmarks'
import { CATEGORY_PRIOR_PERIOD_KEY } from '../../../src/web_parts/board/series/categories/category-changes'
import { PERIOD_NOTICE_KEY, type PeriodNotice } from '../../../src/web_parts/board/series/comparison/period-pair'
import { TREND_PRIOR_PERIOD_KEY } from '../../../src/web_parts/board/series/trends/trend-prior-period'
import type { TrendComparisonMode } from '../../../src/web_parts/board/series/trends/trend-series'
import { daySpanLabel, epochDay, isCalendarDate } from '../../../src/web_parts/board/series/weeks/calendar-days'
import { isoWeekMonday, isoWeekOf, weekEndOf, weekStartOf } from '../../../src/web_parts/board/series/weeks/iso-weeks'
import {
  FIXED_WEEKS_NOTE,
  WHOLE_WEEKS_KEY,
  weekInProgressOpening,
} from '../../../src/web_parts/board/series/weeks/whole-weeks'
import { type BoardRead, controlOf } from './board-source'
import type { Grain } from './shop/shop-figures'
import { type Days, shopLedger } from './shop/shop-ledger'

/** What payloads say of earlier periods, of their weeks, and of days that were read in place of others. */

/** Whether a chart of the entry is drawn beside this earlier period. */
function isDrawnBeside({ nodes, params, controls }: BoardRead, mode: TrendComparisonMode): boolean {
  // The entry's own parameters or any chart that uses it can ask for the comparison.
  const isAsked = params.compare === mode || nodes.some((node) => 'compare' in node && node.compare === mode)
  // Only a control that is switched off hides it; a board without such a control has `undefined`
  // here and keeps the comparison.
  return isAsked && controlOf(controls, 'compare')?.on !== false
}

/** The second read of a daily report, over the days just before. */
export function trendPriorPeriodOf(read: BoardRead, reportFor: (days: Days) => unknown) {
  // An empty object lets the caller spread the result into its payload without a check.
  if (!isDrawnBeside(read, 'previous_period')) return {}
  const prior = a2uiBenchmarkWindow(read.days, { kind: 'previous_period' })
  // Both windows travel with the report, so a reader can line up the two sets of days. The limit
  // equals the days of the current window: 56 for eight weeks.
  const record = {
    mode: 'previous_period',
    currentWindow: windowOf(read.days),
    priorWindow: windowOf(prior),
    rowLimit: dayCount(read.days),
    report: reportFor(prior),
  }
  return { [TREND_PRIOR_PERIOD_KEY]: record }
}

/** The same report for the board's benchmark, from which each category's change is worked out. */
export function categoryPriorPeriodOf({ benchmark }: BoardRead, reportFor: (days: Days) => unknown) {
  if (!benchmark) return {}
  return { [CATEGORY_PRIOR_PERIOD_KEY]: { report: reportFor(benchmark), benchmark: benchmark.kind } }
}

/**
 * A null `prior_period` marks the second form, which has a reason instead of days, so check it
 * before reading `days`.
 */
export type Counterpart =
  | { readonly prior_period: string; readonly days: Days }
  | { readonly prior_period: null; readonly missing: 'no_such_week' | 'not_returned' | 'outside_range' }

/** Each period's counterpart a year earlier. A leap day has none, and neither has a week 53. */
export function lastYearOf<Values>(
  read: BoardRead,
  grain: Grain,
  periods: readonly string[],
  valuesFor: (days: Days) => Values,
) {
  if (!isDrawnBeside(read, 'prior_year')) return null
  const { firstDay } = shopLedger(read.state)
  // One row for each period, in the order given. A period without a counterpart keeps its row,
  // with the reason and null values, so rows still line up with the chart.
  const rows = periods.map((period) => {
    const counterpart = counterpartOf(period, grain, firstDay)
    if (counterpart.prior_period === null) return { period, ...counterpart, values: null }
    return { period, prior_period: counterpart.prior_period, values: valuesFor(counterpart.days) }
  })
  const found = rows.flatMap(({ prior_period }) => prior_period ?? [])
  // Takes the outermost counterparts by position, so `periods` must run from old to new. Those
  // that are null are left out first and can't become an edge.
  const [first, last] = [found[0], found.at(-1)]
  return {
    since: first ? periodDays(first, grain).start : null,
    until: last ? periodDays(last, grain).end : null,
    rows,
  }
}

export function counterpartOf(period: string, grain: Grain, firstDay: string): Counterpart {
  const prior = yearBefore(period, grain)
  // A month always has a counterpart, so `not_returned` is left for a leap day.
  if (!prior) return { prior_period: null, missing: grain === 'week' ? 'no_such_week' : 'not_returned' }
  const days = periodDays(prior, grain)
  // The whole period must lie within the ledger: one that starts before `firstDay` is refused even
  // if it ends after it, as its total would be partial.
  return days.start < firstDay ? { prior_period: null, missing: 'outside_range' } : { prior_period: prior, days }
}

function yearBefore(period: string, grain: Grain): string | null {
  if (grain === 'week') {
    const week = isoWeekOf(period)
    // Goes by week number instead of date, so both periods start on a Monday. Subtracting a year
    // from the date would land on another weekday.
    return week && isoWeekMonday(week.isoYear - 1, week.week)
  }
  // Only the year is replaced: `2026-03` becomes `2025-03`. A day has to be checked afterwards,
  // since `2028-02-29` becomes a date that doesn't exist.
  const earlier = `${String(Number(period.slice(0, 4)) - 1).padStart(4, '0')}${period.slice(4)}`
  return grain === 'month' || isCalendarDate(earlier) ? earlier : null
}

function periodDays(period: string, grain: Grain): Days {
  if (grain === 'day') return { start: period, end: period }
  if (grain === 'week') return { start: period, end: weekEndOf(period) }
  const { year = 0, month = 1 } = parseYmd(`${period}-01`) ?? {}
  // The end is the day before the next month's first. For `2025-12` the division adds a year and
  // the remainder gives month 1, so 2026-01-01 less one day is 2025-12-31; for `2026-03` it is
  // 2026-04-01 less one day.
  return { start: `${period}-01`, end: addDays(formatYmd(year + Math.floor(month / 12), (month % 12) + 1, 1), -1) }
}

/** A weekly source reads whole weeks, up to the last day that is over. */
export function wholeWeeksOf({ start, end }: Days, today: string) {
  // Both ends move outwards: 2026-03-04 to 2026-03-10 becomes 2026-03-02 to 2026-03-15.
  const days = { start: weekStartOf(start), end: weekEndOf(weekStartOf(end)) }
  // Today itself isn't over, so a week that ends today still counts as unfinished.
  const isUnfinished = days.end >= today
  const monday = weekStartOf(days.end)
  // Days added at the end of an unfinished week don't count here, because the second note already
  // speaks of that week. Both notes appear when the start moved as well.
  const reachesPast = days.start < start || (days.end > end && !isUnfinished)
  const notes = [
    ...(reachesPast ? [FIXED_WEEKS_NOTE] : []),
    ...(isUnfinished ? [`${weekInProgressOpening(monday)}, so its figures are not complete yet.`] : []),
  ]
  return { days, record: { [WHOLE_WEEKS_KEY]: { notes, inProgressWeek: isUnfinished ? monday : null } } }
}

/** The days that can be read. Google's reports begin with the shop, and end today. */
export function readableDays({ state, days, params }: BoardRead): {
  readonly days: Days
  readonly notice: Readonly<Record<string, PeriodNotice>>
} {
  const { firstDay, today } = shopLedger(state)
  const withNotice = (of: Days, kind: PeriodNotice['kind'], text: string) => {
    return { days: of, notice: { [PERIOD_NOTICE_KEY]: { kind, text } } }
  }
  // Comes before the range check, whose two comparisons assume that the start isn't after the end.
  if (days.start > days.end) {
    const text = 'The chosen dates were in the wrong order, so they were swapped.'
    return withNotice({ start: days.end, end: days.start }, 'reversed', text)
  }
  // Applies only to an explicit `date_range` that misses the ledger altogether. A range that
  // overlaps it by a single day is kept as chosen.
  if (isRecord(params.date_range) && (days.start > today() || days.end < firstDay)) {
    // The 28 days up to yesterday: with today at 2026-03-11 they run from 2026-02-11 to
    // 2026-03-10.
    const read = { start: addDays(today(), -28), end: addDays(today(), -1) }
    const label = daySpanLabel(read.start, read.end)
    return withNotice(read, 'substituted', `There is no data for the chosen dates, so this covers ${label}.`)
  }
  return { days, notice: {} }
}

function windowOf({ start, end }: Days) {
  return { startDate: start, endDate: end }
}

function dayCount({ start, end }: Days): number {
  // Both ends count, hence the added one: 2026-03-02 to 2026-03-08 is seven days.
  return (epochDay(end) ?? 0) - (epochDay(start) ?? 0) + 1
}
