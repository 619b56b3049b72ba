/*
 * Lets a fake clock run through whole nights and records the minute of each restart attempt.
 * `nightsFrom` connects the night restart to sources that a test can push into. The tests then
 * vary the computer's time zone, put something in the way, or move the clock without running
 * timers.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { fakeLog, fakeSource } from '../../../tests/fake-system'
import type { ClipRecorderState } from '../../bridge/clips/clip-recording'
import type { RecorderState } from '../../bridge/recorder/recorder-state'
import type { UpdateState } from '../../bridge/updates/update-state'
import { followNightRestart } from './follow-night-restart'

const CALL: RecorderState = { status: 'call-detected', meeting: { id: 'call', title: null, app: null }, noticedAt: '' }
const CLIP: ClipRecorderState = { status: 'paused', elapsedMs: 5_000 }

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

/** An update is ready at `start`. Each restart is refused, so that later nights can be seen too. Times are in UTC. */
function nightsFrom(start: string) {
  // Installed before the night restart is connected, so its first look and its timers use the fake
  // time.
  vi.useFakeTimers({ now: Date.parse(`${start}Z`) })
  const restarts: string[] = []
  const recorder = fakeSource<RecorderState>({ status: 'idle' })
  const clips = fakeSource<ClipRecorderState>({ status: 'idle' })
  const [enabled, unsaved, wake] = [fakeSource(true), fakeSource(false), fakeSource(null)]
  followNightRestart({
    updates: {
      ...fakeSource<UpdateState>({ status: 'ready', version: '2.0.0', dismissed: false, installFailed: false }),
      async restartUnattended() {
        // Cuts the time after the minutes, as in 2026-01-11T08:00, so seconds don't matter to the
        // comparison.
        restarts.push(new Date().toISOString().slice(0, 16))
        return { status: 'refused', reason: 'call' }
      },
    },
    recorder,
    clips,
    enabled: enabled.getState,
    onEnabledChanged: enabled.onStateChanged,
    unsavedWork: unsaved.getState,
    onUnsavedWorkChanged: unsaved.onStateChanged,
    onWake: wake.onStateChanged,
    beforeRestart() {
      throw new Error("A note that can't be written stops nothing")
    },
    log: fakeLog(),
  })
  const runUntil = (time: string) => void vi.advanceTimersByTime(Date.parse(`${time}Z`) - Date.now())
  return { restarts, recorder, clips, enabled, unsaved, wake, runUntil }
}

// The window opens at 03:00 in New York, whatever the computer's zone: 08:00 UTC in winter and
// 07:00 in summer. An update ready at 08:30 is tried an hour later, at 09:30. One ready at 10:01
// would be due at 11:01, after the window has closed, and so waits for the next night.
test.each([
  ['winter', 'America/New_York', '2026-01-10T12:00', '2026-01-12T12:00', ['2026-01-11T08:00', '2026-01-12T08:00']],
  ['summer', 'Asia/Tokyo', '2026-07-10T12:00', '2026-07-11T12:00', ['2026-07-11T07:00']],
  [
    'clocks go forward',
    'Europe/Berlin',
    '2026-03-07T00:00',
    '2026-03-08T12:00',
    ['2026-03-07T08:00', '2026-03-08T07:00'],
  ],
  [
    'clocks go back',
    'Pacific/Auckland',
    '2026-10-31T00:00',
    '2026-11-01T12:00',
    ['2026-10-31T07:00', '2026-11-01T08:00'],
  ],
  ['ready within the window', 'UTC', '2026-01-10T08:30', '2026-01-10T12:00', ['2026-01-10T09:30']],
  ['ready too late for tonight', 'UTC', '2026-12-31T10:01', '2027-01-01T12:00', ['2027-01-01T08:00']],
])('%s, on a computer in %s', (_name, zone, start, end, expected) => {
  vi.stubEnv('TZ', zone)
  const { restarts, runUntil } = nightsFrom(start)
  runUntil(end)
  expect(restarts).toEqual(expected)
})

test.each<[string, (night: ReturnType<typeof nightsFrom>, isInTheWay: boolean) => void]>([
  ['a call', ({ recorder }, isInTheWay) => recorder.push(isInTheWay ? CALL : { status: 'idle' })],
  ['a clip', ({ clips }, isInTheWay) => clips.push(isInTheWay ? CLIP : { status: 'idle' })],
  ['unsaved work', ({ unsaved }, isInTheWay) => unsaved.push(isInTheWay)],
  ['the setting', ({ enabled }, isInTheWay) => enabled.push(!isInTheWay)],
])('waits for %s', (_name, setObstacle) => {
  const night = nightsFrom('2026-01-10T00:00')
  setObstacle(night, true)
  // The window has been open for over an hour by now. The expected 09:15 shows that the restart
  // follows the removed obstacle at once instead of waiting for the next night.
  night.runUntil('2026-01-10T09:15:30')
  setObstacle(night, false)
  expect(night.restarts).toEqual(['2026-01-10T09:15'])
})

test.each([
  ['a wake inside the window', '2026-01-10T10:59', true, ['2026-01-10T10:59']],
  ['a wake after it', '2026-01-10T11:00', true, []],
  ['a changed clock, which nobody announces', '2026-01-10T09:00', false, ['2026-01-10T09:01']],
])('%s', (_name, time, isWake, expected) => {
  const { restarts, wake } = nightsFrom('2026-01-10T00:00')
  // Moves the clock only; a pending timer keeps the wait it had left. A wake is acted on right
  // away, while the unannounced change is noticed by the timer a minute later, at 09:01.
  vi.setSystemTime(`${time}Z`)
  if (isWake) wake.push(null)
  // A restart was already tried at 10:59 in the first case, so this extra minute must not add
  // another.
  vi.advanceTimersByTime(60_000)
  expect(restarts).toEqual(expected)
})
