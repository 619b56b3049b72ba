import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import type { LeaveGuard } from '../shared/navigation/create-leave-guard'
import { keyboardStillIn } from '../shared/overlays/restore-focus'
import { type AreaId, areaOf, isAreaId } from './areas'

/** The area on screen, and the one way to another: past the leave guard. */
export function useCurrentArea(guard: LeaveGuard) {
  const [area, setArea] = useState<AreaId>('calls')
  const [cameFrom, setCameFrom] = useState<AreaId>('calls')
  const moved = useRef(false)

  // After a restart the window opens where it was, unless the person is already on their way.
  useEffect(() => {
    vemra.app.takeReopenArea().then(
      (reopen) => isAreaId(reopen) && !moved.current && setArea(reopen),
      (error) => console.error('app.take_reopen_area_failed', error),
    )
  }, [])

  // An own page takes the keyboard's place away with it. It goes on from the strip.
  const shownBefore = useRef(area)
  useLayoutEffect(() => {
    if (areaOf(shownBefore.current).ownPage && keyboardStillIn()) entryOf(area)?.focus()
    shownBefore.current = area
  }, [area])

  function navigate(next: AreaId) {
    if (next === area) return
    moved.current = true
    const go = () => {
      if (areaOf(next).ownPage) setCameFrom(area)
      setArea(next)
    }
    void guard.attempt(go, () => entryOf(next))
  }
  return { area, cameFrom, navigate }
}

const entryOf = (area: AreaId) => document.querySelector<HTMLElement>(`[data-area="${area}"]`)
