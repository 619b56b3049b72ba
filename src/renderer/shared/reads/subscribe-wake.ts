const listeners = new Set<() => void>()

/** Calls the listener when the window may have woken: on focus, and on every visibility change. */
export function subscribeWake(listener: () => void): () => void {
  if (listeners.size === 0) {
    window.addEventListener('focus', notifyAll)
    document.addEventListener('visibilitychange', notifyAll)
  }
  listeners.add(listener)
  return () => {
    listeners.delete(listener)
    if (listeners.size > 0) return
    window.removeEventListener('focus', notifyAll)
    document.removeEventListener('visibilitychange', notifyAll)
  }
}

function notifyAll() {
  for (const listener of listeners) listener()
}
