import { useEffect, useState } from 'react'

/** State that goes back to null by itself. It holds an object, so that every new value restarts the timer. */
export function useTransientState<Value extends object>(durationMs: number) {
  const [value, setValue] = useState<Value | null>(null)
  useEffect(() => {
    if (!value) return
    const timer = setTimeout(() => setValue(null), durationMs)
    return () => clearTimeout(timer)
  }, [value, durationMs])
  return [value, setValue] as const
}
