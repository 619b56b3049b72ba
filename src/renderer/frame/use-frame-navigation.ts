import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { leaveField } from '../shared/focus/leave-field'
import { keyboardStillIn } from '../shared/focus/restore-focus'
import { type AreaId, areaOf, FIRST_AREA, isAreaId } from '../shared/navigation/areas'
import type { LeaveGuard } from '../shared/navigation/create-leave-guard'
import type { Navigate, PendingTarget } from '../shared/navigation/navigation'

/** The current area, and the one function that changes it. Every move passes the leave guard. */
export function useFrameNavigation(guard: LeaveGuard) {
  const [area, setArea] = useState<AreaId>(FIRST_AREA)
  const [cameFrom, setCameFrom] = useState<AreaId>(FIRST_AREA)
  const [pendingTarget, setPendingTarget] = useState<PendingTarget | null>(null)
  const shownArea = useRef(area)
  const moved = useRef(false)

  // After a restart the window reopens the area it showed, unless the person has already navigated.
  useEffect(() => {
    vemra.app.takeReopenArea().then(
      (reopen) => isAreaId(reopen) && !moved.current && setArea(reopen),
      (error) => console.error('app.take_reopen_area_failed', error),
    )
  }, [])

  // Leaving the settings unmounts the focused control, so the focus continues from the section strip.
  useLayoutEffect(() => {
    if (areaOf(shownArea.current).ownPage && keyboardStillIn()) stripEntryOf(area)?.focus()
    shownArea.current = area
  }, [area])

  const navigate = useCallback<Navigate>(
    (destination) => {
      if (destination === shownArea.current) return guard.stay()
      moved.current = true
      const next = typeof destination === 'string' ? destination : destination.area
      const target = typeof destination === 'string' ? null : destination
      const go = () => {
        // A field saves a half-typed name when it loses the focus. One that is removed hears of no blur.
        const focused = document.activeElement
        const isTyping = focused instanceof HTMLInputElement && focused.closest('main, aside, [data-task-panel]')
        if (isTyping && next !== shownArea.current) leaveField(focused)
        if (areaOf(next).ownPage && next !== shownArea.current) setCameFrom(shownArea.current)
        setArea(next)
        setPendingTarget(target && { target, clear: () => setPendingTarget(null) })
      }
      void guard.attempt(go, () => stripEntryOf(next))
    },
    [guard],
  )
  return { area, cameFrom, navigate, pendingTarget }
}

const stripEntryOf = (area: AreaId) => document.querySelector<HTMLElement>(`[data-area="${area}"]`)
