import { useEffectEvent, useLayoutEffect, useState } from 'react'
import { useLatest } from '../../shared/use-latest'

/**
 * Tells an owner for how long something of it is open, so that it stays rendered when it is scrolled out of sight. When a
 * press elsewhere closes it, that lasts until the click, or the rows could move away under the press.
 */
export function useHold(isOpen: boolean, onHold?: (isHeld: boolean) => void) {
  const [wasOpen, setWasOpen] = useState(false)
  const latestOpen = useLatest(isOpen)
  useLayoutEffect(() => {
    if (isOpen === wasOpen) return // Rows are also mounted while the scroll bar is dragged.
    function settle() {
      const isPressed = document.documentElement.matches(':active') // Until a tap's click has ended, too.
      if (isPressed && !latestOpen.current) requestAnimationFrame(settle)
      else setWasOpen(latestOpen.current)
    }
    settle()
  }, [isOpen, wasOpen, latestOpen])

  const isHeld = isOpen || wasOpen
  const report = useEffectEvent((now: boolean) => onHold?.(now))
  useLayoutEffect(() => {
    if (!isHeld) return
    report(true)
    return () => report(false)
  }, [isHeld])
}
