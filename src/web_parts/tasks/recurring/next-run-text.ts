import { DAY_MS } from '../../../bridge/time/time-units'
import { toDateInputValue, todayYmd } from '../../../renderer/shared/dates/day-text'
import { daysBetween } from '../../../renderer/shared/tasks/days'

/** "Today at 09:00", "Wed at 09:00", "Mon, Mar 9 · 09:00", in the schedule's own time zone. */
export function formatNextRun(iso: string, timezone: string | undefined, now = new Date()): string {
  const at = new Date(iso)
  if (Number.isNaN(at.getTime())) return '-'
  const zone = knownZone(timezone)
  const time = timeLabel(at, zone)
  const days = civilDayNumber(at, zone) - civilDayNumber(now, zone)
  if (days <= 0) return `Today at ${time}`
  if (days === 1) return `Tomorrow at ${time}`
  if (days < 7) return `${weekdayLabel(at, zone)} at ${time}`
  return `${weekdayLabel(at, zone)}, ${monthDayLabel(at, zone)} · ${time}`
}

/** A due moment stands for its day in UTC. "Today" is the person's own day, as on the other task screens. */
export function formatDue(iso: string | null, now = new Date()): string {
  if (!iso) return 'Unscheduled'
  const at = new Date(iso)
  if (Number.isNaN(at.getTime())) return '—'
  const days = daysBetween(todayYmd(now), toDateInputValue(iso))
  if (days === 0) return 'Today'
  if (days === 1) return 'Tomorrow'
  const weekday = weekdayLabel(at, 'UTC')
  return days > 1 && days < 7 ? weekday : `${weekday}, ${monthDayLabel(at, 'UTC')}`
}

/** Counts the days of a calendar, so that the difference of two is one of days and not of 24 hours. */
function civilDayNumber(at: Date, timeZone: string | undefined): number {
  const day = new Intl.DateTimeFormat('en-CA', { timeZone, year: 'numeric', month: '2-digit', day: '2-digit' })
  return Math.floor(Date.parse(`${day.format(at)}T00:00:00Z`) / DAY_MS)
}

/** Undefined, which is the computer's own, for a zone that the computer doesn't know. */
function knownZone(timeZone: string | undefined): string | undefined {
  try {
    return new Intl.DateTimeFormat('en', { timeZone }).resolvedOptions().timeZone
  } catch {
    return undefined
  }
}

function timeLabel(at: Date, timeZone: string | undefined): string {
  return at.toLocaleTimeString('en-GB', { timeZone, hour: '2-digit', minute: '2-digit' })
}

function weekdayLabel(at: Date, timeZone: string | undefined): string {
  return at.toLocaleDateString('en-US', { timeZone, weekday: 'short' })
}

function monthDayLabel(at: Date, timeZone: string | undefined): string {
  return at.toLocaleDateString('en-US', { timeZone, month: 'short', day: 'numeric' })
}
