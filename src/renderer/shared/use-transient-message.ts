import { useEffect, useState } from 'react'

/** Long enough to read a short message beside a control. */
const MESSAGE_MS = 8000

/** A message that clears itself. A new one restarts the timer. */
export function useTransientMessage() {
  const [shown, setShown] = useState<{ readonly text: string } | null>(null)
  useEffect(() => {
    if (!shown) return
    const timer = setTimeout(() => setShown(null), MESSAGE_MS)
    return () => clearTimeout(timer)
  }, [shown])
  return { message: shown?.text ?? null, say: (text: string | null) => setShown(text === null ? null : { text }) }
}
