import { DAY_MS, MINUTE_MS } from './time-units'

/** What a clock in some time zone shows. `month` is 1 to 12. */
export type WallClock = Readonly<Record<'year' | 'month' | 'day' | 'hour' | 'minute', number>>

/** Formatters are costly to make. */
const formatters = new Map<string, Intl.DateTimeFormat>()

export function wallClockAt(instantMs: number, timeZone: string): WallClock {
  const parts = formatterFor(timeZone).formatToParts(instantMs)
  const read = (name: keyof WallClock) => Number(parts.find(({ type }) => type === name)?.value)
  // Some engines write midnight as 24.
  return { year: read('year'), month: read('month'), day: read('day'), hour: read('hour') % 24, minute: read('minute') }
}

/** A time that the clocks repeat gives its first occurrence. One that they skip moves forward by the gap. */
export function instantForWallClock(wall: WallClock, timeZone: string): number {
  const target = wallAsUtcMs(wall)
  const byOffsetBefore = target - offsetMsAt(target - DAY_MS, timeZone)
  const byOffsetAfter = target - offsetMsAt(target + DAY_MS, timeZone)
  const exact = [byOffsetBefore, byOffsetAfter].filter((at) => wallAsUtcMs(wallClockAt(at, timeZone)) === target)
  return exact.length > 0 ? Math.min(...exact) : byOffsetBefore
}

/** East of UTC is positive. */
export function zoneOffsetMinutes(instantMs: number, timeZone: string): number {
  // A wall clock has no seconds.
  return wallAsUtcMs(wallClockAt(instantMs, timeZone)) / MINUTE_MS - Math.floor(instantMs / MINUTE_MS)
}

const offsetMsAt = (instantMs: number, timeZone: string) => zoneOffsetMinutes(instantMs, timeZone) * MINUTE_MS

const wallAsUtcMs = ({ year, month, day, hour, minute }: WallClock) => Date.UTC(year, month - 1, day, hour, minute)

function formatterFor(timeZone: string): Intl.DateTimeFormat {
  const formatter =
    formatters.get(timeZone) ??
    new Intl.DateTimeFormat('en-US', {
      timeZone,
      hourCycle: 'h23',
      year: 'numeric',
      month: 'numeric',
      day: 'numeric',
      hour: 'numeric',
      minute: 'numeric',
    })
  formatters.set(timeZone, formatter)
  return formatter
}
