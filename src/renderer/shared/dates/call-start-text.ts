import { MONTH_ABBREVIATIONS, WEEKDAY_ABBREVIATIONS } from './day-text'
import { localDayKey } from './local-day'
import { clock24 } from './local-labels'

const START_COPY = { today: 'Today', noDate: 'No date' }

/** "Wed 5 Mar 2025, 09:07", and "Today" in place of today's weekday. */
export function callStartMockText(iso: string | null, today: Date): string {
  const start = new Date(iso ?? Number.NaN)
  if (Number.isNaN(start.getTime())) return START_COPY.noDate
  const day = localDayKey(start) === localDayKey(today) ? START_COPY.today : WEEKDAY_ABBREVIATIONS[start.getDay()]
  return `${day} ${start.getDate()} ${MONTH_ABBREVIATIONS[start.getMonth()]} ${start.getFullYear()}, ${clock24(start)}`
}

/** "Mar 5, 2025 · 3:07 PM EST". */
export function callStartText(iso: string | null, timeZone: string): string {
  return (iso && formatCallInstant(iso, timeZone)) || START_COPY.noDate
}

export function formatCallInstant(iso: string, timeZone: string): string | null {
  const start = new Date(iso)
  if (Number.isNaN(start.getTime())) return null
  const format = (parts: Intl.DateTimeFormatOptions) =>
    new Intl.DateTimeFormat('en-US', { ...parts, timeZone }).format(start)
  try {
    const day = format({ year: 'numeric', month: 'short', day: 'numeric' })
    return `${day} · ${format({ hour: 'numeric', minute: '2-digit', timeZoneName: 'short' })}`
  } catch (error) {
    console.warn('calls.time_zone_unknown', error)
    return null
  }
}
