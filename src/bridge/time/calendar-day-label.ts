import { inboxCalendarDay } from '../inbox/inbox-calendar-day'

/** "2026-03-07" as "March 7, 2026". Null for anything that isn't a real day. */
export function calendarDayLabel(value: string | null | undefined): string | null {
  const day = inboxCalendarDay(value ?? null)
  return day && new Date(day).toLocaleDateString('en-US', { dateStyle: 'long', timeZone: 'UTC' })
}
