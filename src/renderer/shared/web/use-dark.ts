import { useSyncExternalStore } from 'react'

/** Optional call: jsdom has no media queries, and tests render in the light theme. */
const darkScheme = () => window.matchMedia?.('(prefers-color-scheme: dark)')

/** Whether the dark theme shows. For what CSS can't reach, such as a frame or a canvas: the tokens follow by themselves. */
export function useDark(): boolean {
  return useSyncExternalStore(subscribe, () => darkScheme()?.matches ?? false)
}

function subscribe(listener: () => void): () => void {
  const scheme = darkScheme()
  scheme?.addEventListener('change', listener)
  return () => scheme?.removeEventListener('change', listener)
}
