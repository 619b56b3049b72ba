// The night window lasts from 3:00 to 6:00 in New York, whatever the computer's own time zone.

import { HOUR_MS } from '../../bridge/time/time-units'
import { wallClockAt } from '../../bridge/time/wall-clock'

const NIGHT_ZONE = 'America/New_York'
const OPENS_AT_HOUR = 3
/** The clocks change at 2:00, so the window itself is always this long. */
const WINDOW_MS = 3 * HOUR_MS
/** Long enough for a bad release to be withdrawn. */
const READY_FOR_MS = HOUR_MS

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

const zonedParts = (moment: number) => wallClockAt(moment, NIGHT_ZONE)
