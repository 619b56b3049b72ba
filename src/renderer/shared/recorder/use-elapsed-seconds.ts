import { useEffect, useState } from 'react'

/** Whole seconds since an ISO time, renewed every second. Pauses count too. */
export function useElapsedSeconds(startedAt: string): number {
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), 1_000)
    return () => clearInterval(timer)
  }, [])
  return Math.max(0, Math.floor((now - Date.parse(startedAt)) / 1_000))
}
