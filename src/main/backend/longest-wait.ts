/** The longest timer for a time of day. Timers notice neither sleep nor a changed clock, so the clock is read again. */
export const LONGEST_WAIT_MS = 60_000
