import { useRef, useState } from 'react'

/** A button's async action. One run at a time: a second press is dropped, even before the next render. */
export function useAction<Args extends unknown[]>(
  action: (...args: Args) => Promise<unknown>,
  { failed, logName }: { failed: string; logName: string },
) {
  const running = useRef(false)
  const [busy, setBusy] = useState(false)
  const [error, setError] = useState<string | null>(null)

  async function start(args: Args) {
    if (running.current) return
    running.current = true
    setError(null)
    setBusy(true)
    try {
      await action(...args)
    } catch (reason) {
      console.error(logName, reason)
      setError(failed)
    } finally {
      running.current = false
      setBusy(false)
    }
  }
  return { busy, error, run: (...args: Args) => void start(args) }
}
