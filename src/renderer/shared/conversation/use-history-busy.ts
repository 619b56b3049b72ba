import { useEffect, useState } from 'react'

/** A screen reader looks a little after a change whether the log is busy. */
const SCREEN_READER_MS = 500

/**
 * Whether a log is busy, which keeps a screen reader from telling its history: while that loads, and for a moment once
 * it stands there. After a failed read there is no history, and the message is told.
 */
export function useHistoryBusy(isLoading: boolean, hasHistory: boolean): boolean {
  const [isOpening, setOpening] = useState(true)
  useEffect(() => {
    if (isLoading) return setOpening(true)
    const timer = setTimeout(() => setOpening(false), SCREEN_READER_MS)
    return () => clearTimeout(timer)
  }, [isLoading])
  return isLoading || (isOpening && hasHistory)
}
