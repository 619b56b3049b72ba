import { addDays, cmpYmd, firstWeekday, formatYmd, parseYmd, todayYmd, weekdayOf } from './day-text'

const MONDAY = 1
const FRIDAY = 5
const WEEKS_IN_GRID = 6

export const QUICK_DATE_OPTIONS = [
  { kind: 'today', label: 'Today' },
  { kind: 'tomorrow', label: 'Tomorrow' },
  { kind: 'this-friday', label: 'This Friday' },
  { kind: 'next-monday', label: 'Next Monday' },
  { kind: 'in-one-week', label: 'In one week' },
  { kind: 'clear', label: 'Clear' },
] as const
export type QuickDateKind = (typeof QUICK_DATE_OPTIONS)[number]['kind']

export type MonthCell = { readonly ymd: string; readonly day: number; readonly inMonth: boolean }

type RangePick = {
  readonly field: 'start' | 'due'
  readonly ymd: string
  readonly startYmd: string | null
  readonly dueYmd: string | null
}
export type RangePickOutcome =
  | { readonly kind: 'write'; readonly start: string }
  | { readonly kind: 'write'; readonly due: string }
  | { readonly kind: 'refuse'; readonly reason: 'start-after-due'; readonly dueYmd: string }
  | { readonly kind: 'refuse'; readonly reason: 'due-before-start'; readonly startYmd: string }

/** Weeks from Sunday. Always six, so that a calendar keeps its height from month to month. */
export function buildMonthMatrix(year: number, month: number): MonthCell[][] {
  const firstSunday = addDays(formatYmd(year, month, 1), -firstWeekday(year, month))
  return Array.from({ length: WEEKS_IN_GRID }, (_, week) =>
    Array.from({ length: 7 }, (_, weekday) => {
      const ymd = addDays(firstSunday, week * 7 + weekday)
      return { ymd, day: Number(ymd.slice(-2)), inMonth: parseYmd(ymd)?.month === month }
    }),
  )
}

/** A named weekday is never the anchor itself: on a Friday, "this-friday" is a week later. */
export function resolveQuickDate(kind: QuickDateKind, anchorYmd = todayYmd()): string | null {
  const weekday = weekdayOf(anchorYmd)
  if (kind === 'clear' || weekday === null) return null
  const daysUntil = (target: number) => ((target - weekday + 6) % 7) + 1
  const days = {
    today: 0,
    tomorrow: 1,
    'this-friday': daysUntil(FRIDAY),
    'next-monday': daysUntil(MONDAY),
    'in-one-week': 7,
  }
  return addDays(anchorYmd, days[kind])
}

/** A range may begin and end on the same day, but not end before it begins. */
export function resolveRangePick({ field, ymd, startYmd, dueYmd }: RangePick): RangePickOutcome {
  if (field === 'start') {
    if (dueYmd && cmpYmd(ymd, dueYmd) > 0) return { kind: 'refuse', reason: 'start-after-due', dueYmd }
    return { kind: 'write', start: ymd }
  }
  if (startYmd && cmpYmd(ymd, startYmd) < 0) return { kind: 'refuse', reason: 'due-before-start', startYmd }
  return { kind: 'write', due: ymd }
}
