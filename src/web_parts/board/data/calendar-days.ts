import { addDays } from '../../../renderer/shared/dates/day-text'
import { epochDay } from '../series/weeks/calendar-days'

/** Two years with a leap day: the longest time that is drawn day by day. */
export const SHOPIFY_ORDERS_MAX_DAYS = 731

/** Every day from one to another, both included. Nothing for a text that is no day, or for too long a time. */
export function calendarDays(start: string, end: string, maxDays = SHOPIFY_ORDERS_MAX_DAYS): string[] | null {
  const first = epochDay(start)
  const last = epochDay(end)
  if (first === null || last === null || last - first >= maxDays) return null
  return Array.from({ length: Math.max(0, last - first + 1) }, (_, index) => addDays(start, index))
}
