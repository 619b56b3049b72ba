export type StartTimer = typeof startTimer

/** A one-shot timer, for services that take their timers as an argument. Returns the function that stops it. */
export function startTimer(ms: number, onTimeout: () => void): () => void {
  const timer = setTimeout(onTimeout, ms)
  return () => clearTimeout(timer)
}
