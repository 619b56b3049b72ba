/*
 * Writes a span of "YYYY-MM-DD" days as text, cutting day, month and year out by position.
 */
import { MONTH_ABBREVIATIONS } from '../dates/day-text'
import { dayMonthLabel } from './days'

export const dayOfMonth = (day: string) => String(Number(day.slice(8)))
export const monthName = (day: string) => MONTH_ABBREVIATIONS[Number(day.slice(5, 7)) - 1] ?? ''
export const yearOf = (day: string) => day.slice(0, 4)

/** "3 to 5 Mar 2026": what both days share is written once. */
export function dateRange(from: string, to: string): string {
  const whole = (day: string) => `${dayMonthLabel(day)} ${yearOf(day)}`
  if (from === to) return whole(to)
  if (yearOf(from) !== yearOf(to)) return `${whole(from)} to ${whole(to)}`
  // Comparing month names is enough only because the years are equal here: 2026-02-27 and
  // 2026-03-05 give "27 Feb to 5 Mar 2026".
  return `${monthName(from) === monthName(to) ? dayOfMonth(from) : dayMonthLabel(from)} to ${whole(to)}`
}
