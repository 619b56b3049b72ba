import { useEffect, useEffectEvent } from 'react'

/** Focuses a part of a popover once it has opened. Call it in the popover's content. */
export function useFocusOnOpen(find: () => HTMLElement | null | undefined) {
  const focus = useEffectEvent(() => find()?.focus())
  useEffect(() => {
    const timer = setTimeout(() => focus(), 0)
    return () => clearTimeout(timer)
  }, [])
}
