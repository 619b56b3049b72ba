/** Runs something after a delay, and returns the function that cancels it. Tests pass a fake. */
export type Schedule = (ms: number, run: () => void) => () => void

export const scheduleTimer: Schedule = (ms, run) => {
  const timer = setTimeout(run, ms)
  return () => clearTimeout(timer)
}

/** The longest timer for a time of day. Timers notice neither sleep nor a changed clock, so the clock is read again. */
export const LONGEST_WAIT_MS = 60_000
