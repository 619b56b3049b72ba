// Days are "YYYY-MM-DD" and compare as texts. This adds what the task screens need to `shared/dates/day-text.ts`.

import { DAY_MS } from '../../../bridge/time/time-units'
import { addDays, daysInMonth, formatYmd, MONTH_ABBREVIATIONS, monthLabel, shiftMonth } from '../dates/day-text'
import { shortUtcDay } from '../dates/utc-day'

const LEADING_DAY = /^\d{4}-\d{2}-\d{2}/

/** "Mar 7". A text that doesn't begin with a day comes back as it is. */
export function shortDay(day: string): string {
  return shortUtcDay(day) ?? day
}

/** "9 Mar", for days of a calendar or a timeline. */
export function dayMonthLabel(day: string): string {
  return `${Number(day.slice(8, 10))} ${MONTH_ABBREVIATIONS[Number(day.slice(5, 7)) - 1] ?? ''}`
}

/** The day that a text, such as a time stamp, begins with. */
export function leadingDay(text: string): string | null {
  return LEADING_DAY.exec(text)?.[0] ?? null
}

export function isLate(dueDay: string | null, today: string, closed: boolean): boolean {
  return dueDay !== null && dueDay < today && !closed
}

/** Negative when `to` is the earlier day. */
export function daysBetween(from: string, to: string): number {
  return (Date.parse(to) - Date.parse(from)) / DAY_MS
}

export function daysSinceMonday(day: string): number {
  return (new Date(day).getUTCDay() + 6) % 7
}

/** The first day of the month that lies so many months from this day's. */
export function monthStart(day: string, monthsLater = 0): string {
  const { year, month } = shiftMonth(...yearAndMonth(day), monthsLater)
  return formatYmd(year, month, 1)
}

export function daysOfMonth(day: string): string[] {
  const first = monthStart(day)
  return Array.from({ length: daysInMonth(...yearAndMonth(day)) }, (_, index) => addDays(first, index))
}

/** "March 2026". */
export function monthTitle(day: string): string {
  return monthLabel(...yearAndMonth(day))
}

function yearAndMonth(day: string): [year: number, month: number] {
  return [Number(day.slice(0, 4)), Number(day.slice(5, 7))]
}
