import { DAY_MS } from '../../../../bridge/time/time-units'
import { addDays, formatYmd } from '../../../../renderer/shared/dates/day-text'
import { daySpanLabel, epochDay, isCalendarDate } from './calendar-days'

/**
 * Weeks of a board run from Monday to Sunday, are named by the day of their Monday, and are numbered by ISO 8601: a
 * week belongs to the year of its Thursday.
 */

/** `weekday` is 1 for Monday to 7 for Sunday. */
export type IsoWeek = { readonly isoYear: number; readonly week: number; readonly weekday: number }

export function isoWeekOf(day: string): IsoWeek | null {
  const dayNumber = epochDay(day)
  if (dayNumber === null) return null
  const weekday = mondayIndex(dayNumber) + 1
  const thursday = dayNumber - weekday + 4
  const isoYear = new Date(thursday * DAY_MS).getUTCFullYear()
  const newYear = new Date(0).setUTCFullYear(isoYear, 0, 1) / DAY_MS
  return { isoYear, week: Math.floor((thursday - newYear) / 7) + 1, weekday }
}

/** 0 for a text that is no day. */
export function isoWeekNumber(day: string): number {
  return isoWeekOf(day)?.week ?? 0
}

/** The Monday of a week by its number, or nothing where the year has no such week. */
export function isoWeekMonday(year: number, week: number): string | null {
  const monday = addDays(weekStartOf(formatYmd(year, 1, 4)), (week - 1) * 7)
  const found = isoWeekOf(monday)
  return found?.isoYear === year && found.week === week ? monday : null
}

export function weekStartOf(day: string): string {
  return addDays(day, -mondayIndex(epochDay(day) ?? 0))
}

export function weekEndOf(weekStart: string): string {
  return addDays(weekStart, 6)
}

export function isIsoMonday(text: string): boolean {
  return isCalendarDate(text) && weekStartOf(text) === text
}

/** "Mar 2–8", the days of the week that holds the day. */
export function weekSpanLabel(day: string): string {
  if (!isCalendarDate(day)) throw new RangeError(`weekSpanLabel: "${day}" is not a yyyy-mm-dd calendar day`)
  const start = weekStartOf(day)
  return daySpanLabel(start, weekEndOf(start))
}

/** The Mondays of the last `count` weeks that are over, oldest first. The week of `today` never counts. */
export function lastCompleteWeekStarts(today: string, count: number): string[] {
  if (!isCalendarDate(today)) {
    throw new RangeError(`lastCompleteWeekStarts: today "${today}" is not a yyyy-mm-dd calendar day`)
  }
  if (!Number.isInteger(count) || count < 1) {
    throw new RangeError(`lastCompleteWeekStarts: week count must be a positive whole number, got ${count}`)
  }
  const thisWeek = weekStartOf(today)
  return Array.from({ length: count }, (_, index) => addDays(thisWeek, (index - count) * 7))
}

/** From the first day of the last `count` weeks that are over to their last one. */
export function lastCompleteWeeksSpan(today: string, count: number): { readonly start: string; readonly end: string } {
  const [start = today] = lastCompleteWeekStarts(today, count)
  return { start, end: addDays(start, count * 7 - 1) }
}

/** "W10", "W11" … for an axis of successive weeks. Nothing for any other axis, which keeps its own labels. */
export function shortWeekLabels(labels: readonly string[]): string[] | null {
  const isRunOfWeeks = labels.every((label, index) => {
    const previous = labels[index - 1]
    return isIsoMonday(label) && (previous === undefined || label === addDays(previous, 7))
  })
  return isRunOfWeeks && labels.length > 1 ? labels.map((label) => `W${isoWeekNumber(label)}`) : null
}

/** 0 is Monday. Day 0, 1 January 1970, was a Thursday. */
function mondayIndex(dayNumber: number): number {
  return (((dayNumber + 3) % 7) + 7) % 7
}
