import { z } from 'zod'
import { DAY_MS } from '../../../bridge/time/time-units'

const daySchema = z.iso.date()
const momentSchema = z.iso.datetime({ offset: true })

/**
 * The day of a date that the server sent. It stores a day as that day's midnight in UTC, so the computer's time zone
 * must play no part.
 */
export function calendarDay(sent: unknown): string | null | 'unreadable' {
  if (sent === null || sent === undefined) return null
  const moment = momentSchema.safeParse(sent).data
  if (moment) return new Date(moment).toISOString().slice(0, 10)
  return daySchema.safeParse(sent).data ?? 'unreadable'
}

/** How a day is sent in a write. Null clears the date. */
export function midnightUtc(day: string | null): string | null {
  return day === null ? null : `${day}T00:00:00.000Z`
}

/** A window of days, both ends included. */
export function taskDaysSchema(maxDays: number) {
  return z.strictObject({ from: daySchema, to: daySchema }).refine(({ from, to }) => {
    const days = (Date.parse(to) - Date.parse(from)) / DAY_MS + 1
    return days >= 1 && days <= maxDays
  }, 'Days out of order or too many')
}
