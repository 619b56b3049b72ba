import { useEffect, useEffectEvent } from 'react'

/** Passes a family's `on…NeedsNewer` signal to the host's newest callback, with one subscription. */
export function useNeedsNewer(subscribe: (listener: () => void) => () => void, onNeedsNewer: () => void): void {
  const onSignal = useEffectEvent(onNeedsNewer)
  useEffect(() => subscribe(() => onSignal()), [subscribe])
}
