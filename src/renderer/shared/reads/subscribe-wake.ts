const listeners = new Set<() => void>()

/** Tells when the window may have come back: at every focus, and whenever it is hidden or shown. */
export function subscribeWake(listener: () => void): () => void {
  if (listeners.size === 0) {
    window.addEventListener('focus', tellAll)
    document.addEventListener('visibilitychange', tellAll)
  }
  listeners.add(listener)
  return () => {
    listeners.delete(listener)
    if (listeners.size > 0) return
    window.removeEventListener('focus', tellAll)
    document.removeEventListener('visibilitychange', tellAll)
  }
}

function tellAll() {
  for (const listener of listeners) listener()
}
