import { useEffect, useRef, useState } from 'react'
import type { WidgetOutcome } from '../../editor/dialect/cortex-widgets'

/** A tab's attempt to make a widget. It is aborted when the tab goes, and stays pending after a success until then. */
export function useAttempt() {
  const [pending, setPending] = useState(false)
  const [error, setError] = useState<string | null>(null)
  const running = useRef<AbortController>(null)
  useEffect(() => () => running.current?.abort(), [])

  /** Gives whether it succeeded. */
  async function start(attempt: (signal: AbortSignal) => Promise<WidgetOutcome>): Promise<boolean> {
    running.current = new AbortController()
    setPending(true)
    setError(null)
    const outcome = await attempt(running.current.signal)
    if (outcome.ok) return true
    setPending(false)
    setError(outcome.message)
    return false
  }

  return { pending, error, setError, start }
}
