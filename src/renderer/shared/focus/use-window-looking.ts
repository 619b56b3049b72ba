import { useSyncExternalStore } from 'react'

/** Whether somebody looks at the window: it is visible, and it or one of its frames has the focus. */
export function useWindowLooking(): boolean {
  return useSyncExternalStore(subscribeLooking, () => document.visibilityState === 'visible' && document.hasFocus())
}

function subscribeLooking(listener: () => void) {
  const listening = new AbortController()
  const { signal } = listening
  window.addEventListener('focus', listener, { signal })
  window.addEventListener('blur', listener, { signal })
  document.addEventListener('visibilitychange', listener, { signal })
  return () => listening.abort()
}
