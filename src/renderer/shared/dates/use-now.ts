import { useEffect, useState } from 'react'
import { startVisibleInterval } from '../reads/start-visible-interval'
import { subscribeWake } from '../reads/subscribe-wake'

const TICK_MS = 30_000

/** The time, for ages and countdowns in minutes. */
export function useNow(tickMs = TICK_MS): number {
  const [now, setNow] = useState(Date.now)
  useEffect(() => subscribeClock(() => setNow(Date.now()), tickMs), [tickMs])
  return now
}

/** Ticks while the page is visible, and at once when the window wakes. Returns a stop function. */
export function subscribeClock(onTick: () => void, tickMs = TICK_MS): () => void {
  const stops = [startVisibleInterval(onTick, tickMs), subscribeWake(onTick)]
  return () => {
    for (const stop of stops) stop()
  }
}
