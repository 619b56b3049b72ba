import { useEffect, useEffectEvent } from 'react'

/** Escape anywhere in a small window, wherever its focus is. */
export function useEscape(isActive: boolean, onEscape: () => void) {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (!isActive || event.key !== 'Escape') return
    event.preventDefault()
    onEscape()
  })
  useEffect(() => {
    window.addEventListener('keydown', onKeyDown)
    return () => window.removeEventListener('keydown', onKeyDown)
  }, [])
}
