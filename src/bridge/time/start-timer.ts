export type StartTimer = (ms: number, onTimeout: () => void) => () => void

/** A one-shot timer, for code that takes its timers as an argument. Returns the function that stops it. */
export const startTimer: StartTimer = (ms, onTimeout) => {
  const timer = setTimeout(onTimeout, ms)
  return () => clearTimeout(timer)
}

/** The promise's value, or null when it takes longer than `ms`. */
export function within<Value>(promise: Promise<Value>, ms: number, timer = startTimer): Promise<Value | null> {
  return new Promise((resolve, reject) => {
    const cancel = timer(ms, () => resolve(null))
    promise.then(resolve, reject).finally(cancel)
  })
}
