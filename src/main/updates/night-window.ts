// The night window lasts from 3:00 to 6:00 in New York, whatever the computer's own time zone.
const NIGHT_ZONE = 'America/New_York'
const OPENS_AT_HOUR = 3
const HOUR_MS = 3_600_000
/** The clocks change at 2:00, so the window itself is always this long. */
const WINDOW_MS = 3 * HOUR_MS
/** Long enough for a bad release to be withdrawn. */
const READY_FOR_MS = HOUR_MS

const formatters = new Map<string, Intl.DateTimeFormat>()

/** The start of the window that `now` lies in, or null. */
export function nightWindowAt(now: number): number | null {
  const start = nightStart(now, 0)
  return now >= start && now < start + WINDOW_MS ? start : null
}

export function nextNightStart(now: number): number {
  const today = nightStart(now, 0)
  return today > now ? today : nightStart(now, 1)
}

export function nightRestartDue(readyAt: number, now: number): boolean {
  return now - readyAt >= READY_FOR_MS
}

function nightStart(now: number, daysAhead: number): number {
  const { year, month, day } = zonedParts(now)
  const wallClock = Date.UTC(year, month - 1, day + daysAhead, OPENS_AT_HOUR)
  // The offset at noon of that day: by then any change of the clocks has happened, as it has at 3:00.
  const noon = Date.UTC(year, month - 1, day + daysAhead, 12)
  return wallClock + (12 - zonedParts(noon).hour) * HOUR_MS
}

function zonedParts(moment: number, zone = NIGHT_ZONE) {
  const parts = formatterOf(zone).formatToParts(moment)
  const part = (type: string, absent: number) => Number(parts.find((found) => found.type === type)?.value ?? absent)
  return {
    year: part('year', 0),
    month: part('month', 1),
    day: part('day', 1),
    hour: part('hour', 0),
    minute: part('minute', 0),
  }
}

function formatterOf(timeZone: string): Intl.DateTimeFormat {
  const fields = { year: 'numeric', month: 'numeric', day: 'numeric', hour: 'numeric', minute: 'numeric' } as const
  const formatter =
    formatters.get(timeZone) ?? new Intl.DateTimeFormat('en-US', { timeZone, hourCycle: 'h23', ...fields })
  formatters.set(timeZone, formatter)
  return formatter
}
