import { useEffect, useEffectEvent } from 'react'

/** Hears a key wherever the focus is, after the focused control and the open overlays have had it. */
export function useWindowKeyDown(onKeyDown: (event: KeyboardEvent) => void) {
  const listener = useEffectEvent(onKeyDown)
  useEffect(() => {
    const listen = (event: KeyboardEvent) => listener(event)
    window.addEventListener('keydown', listen)
    return () => window.removeEventListener('keydown', listen)
  }, [])
}
