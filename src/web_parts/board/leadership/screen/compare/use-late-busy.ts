import { useEffect, useState } from 'react'

/** A read that is over sooner shows no sign at all. */
const LEADERSHIP_BOARD_LOADING_SIGN_DELAY_MS = 400

/** Whether to show that something takes long. A new `key` starts the wait again, unless the sign already shows. */
export function useLateBusy(busy: boolean, key: string, delayMs = LEADERSHIP_BOARD_LOADING_SIGN_DELAY_MS): boolean {
  const [isLate, setLate] = useState(false)
  if (!busy && isLate) setLate(false)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key restarts the wait.
  useEffect(() => {
    if (!busy || isLate) return
    const timer = setTimeout(() => setLate(true), delayMs)
    return () => clearTimeout(timer)
  }, [busy, isLate, key, delayMs])
  return busy && isLate
}
