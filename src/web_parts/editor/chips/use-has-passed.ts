import { useCallback, useSyncExternalStore } from 'react'
import { subscribeWake } from '../../../renderer/shared/reads/subscribe-wake'

/** A timer with a longer delay fires at once. */
const MAX_TIMER_MS = 2 ** 31 - 1

/** Whether the moment has come. It changes by itself, with one timer and no polling. */
export function useHasPassed(dueMs: number): boolean {
  const subscribe = useCallback((listener: () => void) => followMoment(dueMs, listener), [dueMs])
  return useSyncExternalStore(subscribe, () => Date.now() >= dueMs)
}

function followMoment(dueMs: number, onPassed: () => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined

  // Timers can fire early, and stand still while the computer sleeps.
  function check() {
    clearTimeout(timer)
    const waitMs = dueMs - Date.now()
    if (waitMs <= 0) onPassed()
    else if (waitMs <= MAX_TIMER_MS) timer = setTimeout(check, waitMs)
  }

  check()
  const unsubscribe = subscribeWake(check)
  return () => {
    clearTimeout(timer)
    unsubscribe()
  }
}
