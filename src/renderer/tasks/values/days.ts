// Days are "YYYY-MM-DD" and compare as texts. They are counted in UTC, so that no time zone can shift one.
import { shortUtcDay } from '../../shared/dates/utc-day'

const DAY_MS = 86_400_000
const LEADING_DAY = /^\d{4}-\d{2}-\d{2}/
const MONTH_TITLE = new Intl.DateTimeFormat('en-US', { month: 'long', year: 'numeric', timeZone: 'UTC' })

/** "Mar 7". A text that doesn't begin with a day comes back as it is. */
export function shortDay(day: string): string {
  return shortUtcDay(day) ?? day
}

/** The day that a text, such as a time stamp, begins with. */
export function leadingDay(text: string): string | null {
  return LEADING_DAY.exec(text)?.[0] ?? null
}

export function isLate(dueDay: string | null, today: string, closed: boolean): boolean {
  return dueDay !== null && dueDay < today && !closed
}

export function addDays(day: string, count: number): string {
  return dayAt(Date.parse(day) + count * DAY_MS)
}

/** Negative when `to` is the earlier day. */
export function daysBetween(from: string, to: string): number {
  return (Date.parse(to) - Date.parse(from)) / DAY_MS
}

/** From 0 for Monday. */
export function weekdayOf(day: string): number {
  return (new Date(day).getUTCDay() + 6) % 7
}

/** The first day of the month that lies so many months from this day's. */
export function monthStart(day: string, monthsLater = 0): string {
  const start = new Date(`${day.slice(0, 7)}-01`)
  return dayAt(start.setUTCMonth(start.getUTCMonth() + monthsLater))
}

export function daysOfMonth(day: string): string[] {
  const first = monthStart(day)
  const length = (Date.parse(monthStart(day, 1)) - Date.parse(first)) / DAY_MS
  return Array.from({ length }, (_, index) => addDays(first, index))
}

/** "March 2026". */
export function monthTitle(day: string): string {
  return MONTH_TITLE.format(Date.parse(day))
}

function dayAt(utcMs: number): string {
  return new Date(utcMs).toISOString().slice(0, 10)
}
