import { type ReactNode, useEffect, useState } from 'react'

const LATEST_MS = 1000

type WhenIdleProps = {
  /** Holds the place. */
  readonly fallback: ReactNode
  readonly children: ReactNode
}

/** For what lies out of sight on a long page: it is rendered once the page has nothing else to do. */
export function WhenIdle({ fallback, children }: WhenIdleProps) {
  const [isDue, setDue] = useState(false)
  useEffect(() => {
    const idle = requestIdleCallback(() => setDue(true), { timeout: LATEST_MS })
    return () => cancelIdleCallback(idle)
  }, [])
  return isDue ? children : fallback
}
