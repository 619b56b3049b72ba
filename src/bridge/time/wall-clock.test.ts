/*
 * Compares both directions of the wall clock conversion with known changes of the clocks. For each
 * change the test walks through the instants around it, works out the expected wall time from the
 * listed offsets with `wallOf`, and converts it back. Repeated and skipped times get expectations
 * of their own.
 */
import { expect, test } from 'vitest'
import { instantForWallClock, type WallClock, wallClockAt } from './wall-clock'

const MINUTE_MS = 60_000

/** From `zdump -v -c 2026,2027`: each change of the clocks, with the offsets in minutes before and after it. */
const CLOCK_CHANGES: readonly [zone: string, at: string, before: number, after: number][] = [
  ['America/New_York', '2026-03-08T07:00Z', -300, -240],
  ['America/New_York', '2026-11-01T06:00Z', -240, -300],
  ['Europe/Berlin', '2026-03-29T01:00Z', 60, 120],
  ['Europe/Berlin', '2026-10-25T01:00Z', 120, 60],
  ['Australia/Sydney', '2026-04-04T16:00Z', 660, 600],
  ['Australia/Sydney', '2026-10-03T16:00Z', 600, 660],
  ['Australia/Lord_Howe', '2026-04-04T15:00Z', 660, 630],
  ['Australia/Lord_Howe', '2026-10-03T15:30Z', 630, 660],
  // Its last change was in 1986.
  ['Asia/Kathmandu', '1985-12-31T18:30Z', 330, 345],
  ['Asia/Kathmandu', '2026-07-01T00:00Z', 345, 345],
]

/**
 * Shifts the instant by the offset and reads it with the UTC getters, so the time zone of the
 * computer that runs the test has no influence.
 */
function wallOf(instantMs: number, offsetMinutes: number): WallClock {
  const shifted = new Date(instantMs + offsetMinutes * MINUTE_MS)
  const [year, month, day] = [shifted.getUTCFullYear(), shifted.getUTCMonth() + 1, shifted.getUTCDate()]
  return { year, month, day, hour: shifted.getUTCHours(), minute: shifted.getUTCMinutes() }
}

test.each(CLOCK_CHANGES)('%s, the day before and after %s', (zone, at, before, after) => {
  const changeMs = Date.parse(at)
  // 25 hours to each side, a little more than the day that `instantForWallClock` looks back and
  // ahead. Steps of 15 minutes also land inside the half-hour changes of Lord Howe.
  for (let minutes = -1500; minutes <= 1500; minutes += 15) {
    const instantMs = changeMs + minutes * MINUTE_MS
    const wall = wallOf(instantMs, minutes < 0 ? before : after)
    expect(wallClockAt(instantMs, zone)).toEqual(wall)

    // When clocks go back from -240 to -300, the 60 minutes after the change show times already
    // seen. The first occurrence is expected, an hour before `instantMs`.
    const isRepeated = minutes >= 0 && minutes < before - after
    expect(instantForWallClock(wall, zone)).toBe(isRepeated ? instantMs - (before - after) * MINUTE_MS : instantMs)

    // When clocks go forward from -300 to -240, half an hour after the change the old offset would
    // show 02:30, which is skipped. It has to give the instant that shows 03:30.
    const isInGap = minutes >= 0 && minutes < after - before
    if (isInGap) expect(instantForWallClock(wallOf(instantMs, before), zone)).toBe(instantMs)
  }
})
