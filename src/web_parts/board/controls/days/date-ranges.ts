/*
 * Turns a named preset into a start and an end day, both included, and judges whether a pair of
 * given days may be used as a range. Days are zero-padded year-month-day text, so comparing them
 * as text puts them in calendar order. No clock is read here: callers pass `today`, and resolving,
 * naming and checking one range need the same `today` to agree. A refused pair yields either a
 * problem code, which a form turns into a sentence, or a ready message that names the control.
 */
import { addDays, formatYmd, shiftMonth } from '../../../../renderer/shared/dates/day-text'
import { mediumUtcDay } from '../../../../renderer/shared/dates/utc-day'
import { parseYmd } from '../../contract/board-days'
import { isRecord } from '../../contract/bound-answer'
import type { A2uiDateRangePreset } from '../../contract/control-values'

/** The days that a board's date range stands for, both included. */
export type BoardDays = { readonly start: string; readonly end: string }

/** The two days of a control's value. A benchmark can have days too, and is no range. */
export function daysIn(value: unknown): BoardDays | null {
  // A saved custom benchmark also carries `start` and `end`, so without this test it would pass
  // for a date range. The days themselves aren't parsed here.
  if (!isRecord(value) || 'benchmark' in value) return null
  const { start, end } = value
  return typeof start === 'string' && typeof end === 'string' ? { start, end } : null
}

export const A2UI_MIN_CONTROL_YEAR = 2000
const A2UI_MAX_CONTROL_YEAR = 2099
/** Two years with a leap day. */
const A2UI_MAX_DATE_RANGE_DAYS = 731
const A2UI_DEFAULT_DATE_RANGE_PRESET: A2uiDateRangePreset = 'last_28_days'
/** What a date range offers when its declaration lists nothing. */
export const A2UI_STANDARD_DATE_RANGE_PRESETS: readonly A2uiDateRangePreset[] = [
  'last_7_days',
  'last_28_days',
  'last_30_days',
  'last_90_days',
  'last_12_months',
  'month_to_date',
  'this_quarter',
  'last_month',
  'last_quarter',
]

type DaysFrom = (today: string) => BoardDays

/** All but the whole months and quarters end yesterday, since today isn't over. */
const PRESET_DAYS: Readonly<Record<A2uiDateRangePreset, DaysFrom>> = {
  last_7_days: trailing(7),
  last_28_days: trailing(28),
  last_30_days: trailing(30),
  last_90_days: trailing(90),
  last_12_months: trailing(365),
  month_to_date(today) {
    // Counting from yesterday keeps the start on or before the end: on 2026-03-01 this gives Feb 1
    // – Feb 28, where the month of `today` would start after it ends.
    const yesterday = addDays(today, -1)
    return { start: monthStart(yesterday), end: yesterday }
  },
  this_quarter(today) {
    const yesterday = addDays(today, -1)
    return { start: quarterStart(yesterday), end: yesterday }
  },
  last_month: (today) => ({ start: monthStart(today, -1), end: addDays(monthStart(today), -1) }),
  last_quarter(today) {
    // For 2026-05-10 `next` is Apr 1, so the range is Jan 1 – Mar 31. Stepping back a day from a
    // first needs no month lengths.
    const next = quarterStart(today)
    return { start: monthStart(next, -3), end: addDays(next, -1) }
  },
  sep_15_21: september(15, 21),
  sep_8_14: september(8, 14),
  sep_1_7: september(1, 7),
}

export function resolveA2uiDateRangePreset(preset: A2uiDateRangePreset, today: string): BoardDays {
  return PRESET_DAYS[preset](today)
}

/**
 * Whether some days lie in the month or quarter that a preset's name says. On its first day nothing of it is over, so
 * "This month" stands for the month before.
 */
export function liesInNamedPeriod(preset: A2uiDateRangePreset, { start }: BoardDays, today: string): boolean {
  // Only the start is compared. Days drawn for February as `last_month` lose the name in April,
  // when it means March; the rolling presets and the September weeks keep theirs.
  switch (preset) {
    case 'month_to_date':
      return start === monthStart(today)
    case 'last_month':
      return start === monthStart(today, -1)
    case 'this_quarter':
      return start === quarterStart(today)
    case 'last_quarter':
      return start === monthStart(quarterStart(today), -3)
    default:
      return true
  }
}

function trailing(count: number): DaysFrom {
  // Today is left out at both ends: 7 days on 2026-03-10 are Mar 3 – Mar 9.
  return (today) => ({ start: addDays(today, -count), end: addDays(today, -1) })
}

/** The latest such week that is over. */
function september(first: number, last: number): DaysFrom {
  return (today) => {
    const thisYear = Number(today.slice(0, 4))
    // The last day has to be before today: for Sep 15–21, 2026-09-21 still gives the week of 2025,
    // and 2026-09-22 that of 2026.
    const year = formatYmd(thisYear, 9, last) < today ? thisYear : thisYear - 1
    return { start: formatYmd(year, 9, first), end: formatYmd(year, 9, last) }
  }
}

function monthStart(day: string, delta = 0): string {
  const { year, month } = shiftMonth(Number(day.slice(0, 4)), Number(day.slice(5, 7)), delta)
  return formatYmd(year, month, 1)
}

function quarterStart(day: string): string {
  // Steps back 0, 1 or 2 months to January, April, July or October: for May, (5 - 1) % 3 is 1, so
  // April.
  return monthStart(day, -((Number(day.slice(5, 7)) - 1) % 3))
}

export type OfferedPresets = {
  readonly presets?: readonly A2uiDateRangePreset[] | undefined
  readonly defaultPreset?: A2uiDateRangePreset | undefined
}

/** The preset itself when the control offers it, else the control's default. */
export function a2uiOfferedDateRangePreset(
  preset: A2uiDateRangePreset | undefined,
  { presets = A2UI_STANDARD_DATE_RANGE_PRESETS, defaultPreset }: OfferedPresets,
): A2uiDateRangePreset {
  if (preset && presets.includes(preset)) return preset
  if (defaultPreset) return defaultPreset
  // Without a declared default the last 28 days win if they are listed, else the first entry. An
  // empty list still yields the last 28 days.
  const [first = A2UI_DEFAULT_DATE_RANGE_PRESET] = presets
  return presets.includes(A2UI_DEFAULT_DATE_RANGE_PRESET) ? A2UI_DEFAULT_DATE_RANGE_PRESET : first
}

export type CustomDateRangeProblem = 'out_of_range' | 'order' | 'too_long' | 'not_over'

export function customDateRangeProblem(start: string, end: string, today: string): CustomDateRangeProblem | null {
  if (!isYearAllowed(start) || !isYearAllowed(end)) return 'out_of_range'
  if (start > end) return 'order'
  // The start is day 1, so day 731 comes 730 days later: 2024-01-01 to 2025-12-31 just fits, and
  // an end of 2026-01-01 is too long.
  if (addDays(start, A2UI_MAX_DATE_RANGE_DAYS - 1) < end) return 'too_long'
  return end >= today ? 'not_over' : null
}

function isYearAllowed(day: string): boolean {
  // Reads the first four characters and nothing more. Text that gives no number fails both
  // comparisons and is refused.
  const year = Number(day.slice(0, 4))
  return year >= A2UI_MIN_CONTROL_YEAR && year <= A2UI_MAX_CONTROL_YEAR
}

/** What a form says. */
export function customDateRangeProblemSentence(
  problem: CustomDateRangeProblem | 'incomplete',
  latestDay: string,
): string {
  switch (problem) {
    case 'incomplete':
      return 'Pick both a start and an end date.'
    case 'out_of_range':
      return `Pick dates between ${A2UI_MIN_CONTROL_YEAR} and ${A2UI_MAX_CONTROL_YEAR}.`
    case 'order':
      return 'The start date has to be on or before the end date.'
    case 'too_long':
      return `Pick at most ${A2UI_MAX_DATE_RANGE_DAYS} days.`
    case 'not_over':
      return `Pick an end date on or before ${mediumUtcDay(latestDay) ?? latestDay} — today isn't over yet.`
  }
}

/** What a refused control value says. */
export function dayPairIssue(key: string, start: string, end: string): string | null {
  for (const day of [start, end]) {
    // Comes before the year test, which by itself would let a day such as 2026-02-30 pass.
    if (!parseYmd(day)) return `control "${key}" names "${day}", which is not a real calendar day`
    if (!isYearAllowed(day)) {
      return `control "${key}" names "${day}", whose year must be between ${A2UI_MIN_CONTROL_YEAR} and ${A2UI_MAX_CONTROL_YEAR}`
    }
  }
  return start > end ? `control "${key}" starts after it ends` : null
}

export function customRangeIssue(key: string, start: string, end: string, today: string): string | null {
  const issue = dayPairIssue(key, start, end)
  if (issue) return issue
  // `dayPairIssue` has already ruled out bad years and a wrong order, so only the length and the
  // end remain to be reported.
  const problem = customDateRangeProblem(start, end, today)
  if (problem === 'too_long') return `control "${key}" spans more than ${A2UI_MAX_DATE_RANGE_DAYS} days`
  if (problem !== 'not_over') return null
  const yesterday = addDays(today, -1)
  return `control "${key}" ends on ${end} — a range ends on a day that is over, so ${yesterday} at the latest`
}
