import { useCallback, useSyncExternalStore } from 'react'

/** Whether the query holds, followed as it changes. For what CSS can't reach. */
export function useMediaQuery(query: string): boolean {
  const subscribe = useCallback(
    (listener: () => void) => {
      const media = mediaOf(query)
      media?.addEventListener('change', listener)
      return () => media?.removeEventListener('change', listener)
    },
    [query],
  )
  return useSyncExternalStore(subscribe, () => mediaOf(query)?.matches ?? false)
}

/** Optional call: jsdom has no media queries, and tests render as if none held. */
const mediaOf = (query: string) => window.matchMedia?.(query)
