import { DAY_MS } from '../../../../bridge/time/time-units'
import { MONTH_ABBREVIATIONS } from '../../../../renderer/shared/dates/day-text'
import { shortUtcDay } from '../../../../renderer/shared/dates/utc-day'
import { parseYmd } from '../../contract/board-days'

/** Days of a board, "2026-03-02". They are counted on the UTC calendar, whatever the viewer's time zone. */

/** More days or weeks than any report has. A damaged one could be thousands of years from the others. */
export const MOST_PERIODS = 5000

/** "Jan" to "Dec". */
export const MONTH_SHORT: readonly string[] = MONTH_ABBREVIATIONS

/** Whether a text is a day that exists: 31 February is none. */
export function isCalendarDate(text: string): boolean {
  return parseYmd(text) !== null
}

/** Whole days since 1970-01-01, or nothing for a text that is no day. */
export function epochDay(text: string): number | null {
  return isCalendarDate(text) ? Date.parse(`${text}T00:00:00Z`) / DAY_MS : null
}

/** The day so many whole days after 1970-01-01. */
export function dayOfEpoch(dayNumber: number): string {
  return new Date(dayNumber * DAY_MS).toISOString().slice(0, 10)
}

/** Two years with a leap day: the longest time that is drawn day by day. */
const SHOPIFY_ORDERS_MAX_DAYS = 731

/** Every day from one to another, both included. Nothing for a text that is no day, or for too long a time. */
export function calendarDays(start: string, end: string, maxDays = SHOPIFY_ORDERS_MAX_DAYS): string[] | null {
  const first = epochDay(start)
  const last = epochDay(end)
  if (first === null || last === null || last - first >= maxDays) return null
  return Array.from({ length: Math.max(0, last - first + 1) }, (_, index) => dayOfEpoch(first + index))
}

/** "Mar 2". A text that is no day comes back as it is. */
export function shortUtcMonthDay(day: string): string {
  return (isCalendarDate(day) && shortUtcDay(day)) || day
}

/** "Mar 2–8", "Mar 30–Apr 5", or "Mar 2" for a single day. */
export function daySpanLabel(start: string, end: string): string {
  if (start === end) return shortUtcMonthDay(start)
  const isOneMonth = start.slice(0, 7) === end.slice(0, 7)
  return `${shortUtcMonthDay(start)}–${isOneMonth ? Number(end.slice(8)) : shortUtcMonthDay(end)}`
}

/** "Mar 2–8, 2026", or "Dec 29, 2025–Jan 4, 2026". */
export function datedSpanLabel(start: string, end: string): string {
  const [startYear, endYear] = [start.slice(0, 4), end.slice(0, 4)]
  if (startYear === endYear) return `${daySpanLabel(start, end)}, ${endYear}`
  return `${shortUtcMonthDay(start)}, ${startYear}–${shortUtcMonthDay(end)}, ${endYear}`
}
