import { useRef, useState } from 'react'
import { useSayAfterLeaving, withSubject } from '../navigation/late-notes'
import { useKeptPages } from './kept-pages'

/** The message to show and the event to log when the action throws. */
type Failure = {
  readonly failed: string
  readonly logName: string
  /** Names the thing in a note, for a message that doesn't. */
  readonly subject?: string
}

/**
 * A button's async action. One run at a time: a second press is dropped, even before the next render. A failure that
 * comes once the button has gone is a note in the frame.
 */
export function useAction<Args extends unknown[]>(
  action: (...args: Args) => Promise<unknown>,
  failure: Failure | ((...args: Args) => Failure),
) {
  const running = useRef(false)
  const [busy, setBusy] = useState(false)
  const [error, setError] = useState<string | null>(null)
  const sayAfterLeaving = useSayAfterLeaving()
  const isInFrame = useKeptPages() !== null // The small windows have no place for notes.

  async function start(args: Args) {
    if (running.current) return
    running.current = true
    setError(null)
    setBusy(true)
    try {
      await action(...args)
    } catch (reason) {
      const { failed, logName, subject } = typeof failure === 'function' ? failure(...args) : failure
      console.error(logName, reason)
      setError(failed)
      if (isInFrame) sayAfterLeaving(withSubject(failed, subject))
    } finally {
      running.current = false
      setBusy(false)
    }
  }
  return { busy, error, run: (...args: Args) => void start(args) }
}
