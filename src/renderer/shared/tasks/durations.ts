import { HOUR_MS, MINUTE_MS, SECOND_MS } from '../../../bridge/time/time-units'

const NUMBER = String.raw`(\d+(?:\.\d+)?|\.\d+)`
const CLOCK = /^(\d+):([0-5]\d)$/
const MINUTES_ALONE = new RegExp(`^${NUMBER}$`)
const part = (unit: string) => String.raw`(?:${NUMBER}\s*(?:${unit})\s*)?`
const PARTS = new RegExp(`^${part('h|hrs?|hours?')}${part('m|mins?|minutes?')}${part('s|secs?|seconds?')}$`)

/** "1h 30m". `parseDuration` reads it back to the millisecond, so seconds show when there are any. */
export function formatDuration(durationMs: number): string {
  const parts = [
    [Math.floor(durationMs / HOUR_MS), 'h'],
    [Math.floor((durationMs % HOUR_MS) / MINUTE_MS), 'm'],
    [(durationMs % MINUTE_MS) / SECOND_MS, 's'],
  ] as const
  return parts.flatMap(([count, unit]) => (count > 0 ? `${count}${unit}` : [])).join(' ') || '0m'
}

/** Reads "12h", "1h 30m", "1:30" and "90" (minutes) as milliseconds. Null for zero, and unless all of it is read. */
export function parseDuration(typed: string): number | null {
  const text = typed.trim().toLowerCase()
  const [, hours = 0, minutes = 0, seconds = 0] =
    CLOCK.exec(text) ?? PARTS.exec(MINUTES_ALONE.test(text) ? `${text}m` : text) ?? []
  const durationMs = Math.round(Number(hours) * HOUR_MS + Number(minutes) * MINUTE_MS + Number(seconds) * SECOND_MS)
  return Number.isSafeInteger(durationMs) && durationMs > 0 ? durationMs : null
}
