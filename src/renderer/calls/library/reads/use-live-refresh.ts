import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { startVisibleInterval } from '../../../shared/reads/start-visible-interval'

const CALLS_LIVE_REFRESH_INTERVAL_MS = 15_000
/** An hour of polling; after that the list refreshes only on the next visit. */
const CALLS_LIVE_REFRESH_CEILING = 240

type LiveRefresh = {
  readonly active: boolean
  readonly refresh: () => Promise<void>
  /** The list is hidden. */
  readonly paused?: boolean
}

/** Polls while the notetaker is active in a listed call. */
export function useLiveRefresh({ active, refresh, paused = false }: LiveRefresh) {
  const [capped, setCapped] = useState(false)
  const ticks = useRef(0)
  const busy = useRef(false)
  const missedTick = useRef(false)
  const live = active && !capped

  const tick = useEffectEvent(async () => {
    if (busy.current || ticks.current >= CALLS_LIVE_REFRESH_CEILING) return
    ticks.current += 1
    if (ticks.current === CALLS_LIVE_REFRESH_CEILING) setCapped(true)
    busy.current = true
    await refresh()
    busy.current = false
  })

  useEffect(() => {
    if (!live) return
    if (paused) {
      const timer = setTimeout(() => {
        missedTick.current = true
      }, CALLS_LIVE_REFRESH_INTERVAL_MS)
      return () => clearTimeout(timer)
    }
    if (missedTick.current && document.visibilityState !== 'hidden') void tick()
    missedTick.current = false
    return startVisibleInterval(() => void tick(), CALLS_LIVE_REFRESH_INTERVAL_MS)
  }, [live, paused])
}
