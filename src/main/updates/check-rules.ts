/*
 * Decides when a check for updates may start, sorts error messages into kinds of failure, and
 * keeps the checks recurring.
 */
import { type StartTimer, startTimer } from '../../bridge/time/start-timer'

export const CHECK_STALLS_MS = 60_000
const CHECK_EVERY_MS = 4 * 3_600_000
const TOO_SOON_MS = { asked: 10_000, unasked: 15 * 60_000 }

export type CheckReason = 'menu' | 'tray' | 'settings' | 'start' | 'schedule' | 'wake'
export type CheckFailure = 'no-answer' | 'offline' | 'server' | 'other'

export function shouldLook(reason: CheckReason, now: number, lastStartedAt: number | null): boolean {
  if (lastStartedAt === null || now < lastStartedAt) return true // Or a clock that was set back would stop all checks.
  const isAsked = reason === 'menu' || reason === 'tray' || reason === 'settings'
  // A menu check 12 seconds after the last start passes, while one on wake has to wait for the
  // full 15 minutes.
  return now - lastStartedAt >= TOO_SOON_MS[isAsked ? 'asked' : 'unasked']
}

export function checkFailureOf(message: string): CheckFailure {
  // Tested before the server pattern, so a message that matches both counts as offline.
  if (/net::ERR_|ENOTFOUND|ECONN|ETIMEDOUT|EAI_AGAIN/.test(message)) return 'offline'
  return /HttpError|\b[45]\d\d\b/.test(message) ? 'server' : 'other'
}

/** Checks for the whole run: first after `firstMs`, then every few hours. */
export function lookOnSchedule(
  check: (reason: CheckReason) => void,
  firstMs: number,
  schedule: StartTimer = startTimer,
) {
  function look(reason: CheckReason) {
    // The next look is set up before this check runs, so a check that throws can't end the
    // schedule.
    schedule(CHECK_EVERY_MS, () => look('schedule'))
    check(reason)
  }
  schedule(firstMs, () => look('start'))
}
