import { useEffect, useState } from 'react'
import { startVisibleInterval } from '../reads/start-visible-interval'

/** The time, for ages. It advances while the page is visible, by default once a minute. */
export function useNow(tickMs = 60_000): number {
  const [now, setNow] = useState(Date.now)
  useEffect(() => startVisibleInterval(() => setNow(Date.now()), tickMs), [tickMs])
  return now
}
