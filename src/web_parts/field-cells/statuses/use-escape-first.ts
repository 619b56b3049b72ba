import { useEffect } from 'react'
import { useLatest } from '../../../renderer/shared/use-latest'

/** Escape belongs to the caller alone as long as it is mounted. Overlays, which listen on the document, don't see it. */
export function useEscapeFirst(onEscape: () => void) {
  const latest = useLatest(onEscape)
  useEffect(() => {
    const listening = new AbortController()
    function take(event: KeyboardEvent) {
      if (event.key !== 'Escape' || event.isComposing) return
      event.preventDefault()
      event.stopImmediatePropagation()
      latest.current()
    }
    window.addEventListener('keydown', take, { capture: true, signal: listening.signal })
    return () => listening.abort()
  }, [latest])
}
