import { useSyncExternalStore } from 'react'
import { startVisibleInterval } from '../../renderer/shared/reads/start-visible-interval'

const MINUTE_CLOCK_MS = 60_000

const listeners = new Set<() => void>()
let now: number | undefined
let stopInterval: (() => void) | undefined

/** The time in milliseconds, from one clock for the whole page, so that all its "5m ago" change together. */
export function useMinuteClock(): number {
  return useSyncExternalStore(subscribe, read)
}

function read(): number {
  now ??= Date.now()
  return now
}

function subscribe(listener: () => void): () => void {
  if (listeners.size === 0) {
    stopInterval = startVisibleInterval(tick, MINUTE_CLOCK_MS)
    document.addEventListener('visibilitychange', tick) // The interval rests while the page is hidden.
  }
  listeners.add(listener)
  return () => {
    listeners.delete(listener)
    if (listeners.size > 0) return
    stopInterval?.()
    document.removeEventListener('visibilitychange', tick)
    now = undefined
  }
}

function tick() {
  now = Date.now()
  for (const listener of listeners) listener()
}
