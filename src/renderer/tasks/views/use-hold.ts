import { useEffectEvent, useLayoutEffect } from 'react'

/** Tells an owner for how long something of it is open, so that it stays rendered when it is scrolled out of sight. */
export function useHold(isHeld: boolean, onHold?: (isHeld: boolean) => void) {
  const report = useEffectEvent((now: boolean) => onHold?.(now))
  useLayoutEffect(() => {
    if (!isHeld) return
    report(true)
    return () => report(false)
  }, [isHeld])
}
