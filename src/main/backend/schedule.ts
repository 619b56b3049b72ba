/** Runs something after a delay, and returns the function that cancels it. Tests pass a fake. */
export type Schedule = (ms: number, run: () => void) => () => void

export const scheduleTimer: Schedule = (ms, run) => {
  const timer = setTimeout(run, ms)
  return () => clearTimeout(timer)
}
