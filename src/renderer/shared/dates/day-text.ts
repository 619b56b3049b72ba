import { clamp } from '../../../bridge/clamp'
import { DAY_MS } from '../../../bridge/time/time-units'

/** Days as the platform writes them, "2026-03-07", and their arithmetic. It runs on UTC, where every day has 24 hours. */

export const MONTH_NAMES = [
  'January',
  'February',
  'March',
  'April',
  'May',
  'June',
  'July',
  'August',
  'September',
  'October',
  'November',
  'December',
]
export const MONTH_ABBREVIATIONS = MONTH_NAMES.map((name) => name.slice(0, 3))
/** Sunday first, as `Date` counts them. */
export const WEEKDAY_ABBREVIATIONS = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat']

const UTC_DAY_SHAPE = /^(\d{4})-(\d\d)-(\d\d)/

/** `month` counts from 1. */
export type Month = { readonly year: number; readonly month: number }
export type DayParts = Month & { readonly day: number }

/** Reads the day at the head of a text. It doesn't check that there is such a day. */
export function parseYmd(text: string): DayParts | null {
  const match = UTC_DAY_SHAPE.exec(text)
  return match && { year: Number(match[1]), month: Number(match[2]), day: Number(match[3]) }
}

export function formatYmd(year: number, month: number, day: number): string {
  const padded = (value: number, digits: number) => String(value).padStart(digits, '0')
  return `${padded(year, 4)}-${padded(month, 2)}-${padded(day, 2)}`
}

/** By the computer's clock. A component takes `useToday`, which changes at midnight. */
export function todayYmd(now = new Date()): string {
  return formatYmd(now.getFullYear(), now.getMonth() + 1, now.getDate())
}

export function cmpYmd(a: string, b: string): -1 | 0 | 1 {
  if (a === b) return 0
  return a < b ? -1 : 1
}

/** A text that is no day comes back as it is. */
export function addDays(ymd: string, delta: number): string {
  const parts = parseYmd(ymd)
  return parts ? utcYmd(utcDate(parts.year, parts.month, parts.day + delta)) : ymd
}

/** 0 is Sunday. */
export function weekdayOf(ymd: string): number | null {
  const parts = parseYmd(ymd)
  return parts && utcDate(parts.year, parts.month, parts.day).getUTCDay()
}

export function firstWeekday(year: number, month: number): number {
  return utcDate(year, month, 1).getUTCDay()
}

export function daysInMonth(year: number, month: number): number {
  return utcDate(year, month + 1, 0).getUTCDate()
}

export function shiftMonth(year: number, month: number, delta: number): Month {
  const date = utcDate(year, month + delta, 1)
  return { year: date.getUTCFullYear(), month: date.getUTCMonth() + 1 }
}

/** "March 2026". */
export function monthLabel(year: number, month: number): string {
  return `${MONTH_NAMES[month - 1]} ${year}`
}

/** The UTC day of an instant, for a date field. Empty without one. */
export function toDateInputValue(iso: string | null | undefined): string {
  const date = new Date(iso ?? Number.NaN)
  return Number.isNaN(date.getTime()) ? '' : utcYmd(date)
}

/**
 * The instant that stands for a picked day: local noon. Days are read back in UTC, so where that noon lies on another
 * UTC day (east of UTC+12), it is the nearest instant of the picked one.
 */
export function dateInputToIso(value: string): string | null {
  const noon = Date.parse(`${value}T12:00:00`)
  const dayStart = Date.parse(`${value}T00:00:00Z`)
  return Number.isNaN(noon) ? null : new Date(clamp(noon, dayStart, dayStart + DAY_MS - 1)).toJSON()
}

/** Carries a day or month that is out of range over. Unlike `Date.UTC`, it doesn't read the year 26 as 1926. */
function utcDate(year: number, month: number, day: number): Date {
  const date = new Date(0)
  date.setUTCFullYear(year, month - 1, day)
  return date
}

function utcYmd(date: Date): string {
  return formatYmd(date.getUTCFullYear(), date.getUTCMonth() + 1, date.getUTCDate())
}
