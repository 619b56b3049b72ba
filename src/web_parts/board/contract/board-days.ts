import {
  addDays,
  type DayParts,
  daysInMonth,
  MONTH_ABBREVIATIONS,
  MONTH_NAMES,
  parseYmd as parseDayText,
  weekdayOf,
} from '../../../renderer/shared/dates/day-text'

/** A board's days are "2026-03-07" and its months "2026-03", both in UTC. */

/** Answers `null` for a day that doesn't exist, as 31 February. */
export function parseYmd(text: string): DayParts | null {
  const parts = text.length === 10 ? parseDayText(text) : null
  if (!parts || parts.month < 1 || parts.month > 12) return null
  return parts.day >= 1 && parts.day <= daysInMonth(parts.year, parts.month) ? parts : null
}

/** "March 2026". Another text comes back as it is. */
export function monthLabel(month: string): string {
  return labelOf(month, MONTH_NAMES)
}

/** "Mar 2026". */
export function monthShortLabel(month: string): string {
  return labelOf(month, MONTH_ABBREVIATIONS)
}

/** "Mar". */
export function monthShortName(month: string): string {
  return nameOf(month, MONTH_ABBREVIATIONS) ?? month
}

function labelOf(month: string, names: readonly string[]): string {
  const name = nameOf(month, names)
  return name ? `${name} ${month.slice(0, 4)}` : month
}

function nameOf(month: string, names: readonly string[]): string | undefined {
  return /^\d{4}-\d\d$/.test(month) ? names[Number(month.slice(5)) - 1] : undefined
}

/** The Monday of the week that is running. */
export function currentA2uiWeekStart(now = new Date()): string {
  const today = now.toISOString().slice(0, 10)
  return addDays(today, -(((weekdayOf(today) ?? 1) + 6) % 7))
}
