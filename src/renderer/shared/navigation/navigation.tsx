import { createContext, type ReactNode, useContext, useEffectEvent, useLayoutEffect } from 'react'
import type { ChatThreadRow } from '../../../bridge/chat/chat-thread'
import type { AreaId } from './areas'

/** Something to open inside an area. Add a variant here, and handle it in the area's page with `useNavigationTarget`. */
export type NavigationTarget =
  | { readonly area: 'chat'; readonly kind: 'thread'; readonly thread: ChatThreadRow }
  | { readonly area: 'chat'; readonly kind: 'open-chat'; readonly key: string }
  | { readonly area: 'calls'; readonly kind: 'live-call' }
  | { readonly area: 'clips'; readonly kind: 'clip'; readonly clipId: string }

/** Shows an area as it is, or a target inside it. Unsaved work is saved first, and can refuse the move. */
export type Navigate = (destination: AreaId | NavigationTarget) => void

/** A target that waits for its area's page, whose code may still be loading. */
export type PendingTarget = { readonly target: NavigationTarget; readonly clear: () => void }

type TargetIn<Area extends AreaId> = Extract<NavigationTarget, { readonly area: Area }>

const NavigateContext = createContext<Navigate>(() => {})
const PendingTargetContext = createContext<PendingTarget | null>(null)

/** The same function on every render. It does nothing outside the main window. */
export const useNavigate = () => useContext(NavigateContext)

/** Calls `open` once for each navigation to a target in this area, before the page paints. One caller per area. */
export function useNavigationTarget<Area extends AreaId>(area: Area, open: (target: TargetIn<Area>) => void) {
  const pending = useContext(PendingTargetContext)
  const openTarget = useEffectEvent(open)
  useLayoutEffect(() => {
    if (!pending || !isTargetIn(area, pending.target)) return
    pending.clear()
    openTarget(pending.target)
  }, [area, pending])
}

type NavigationProviderProps = {
  readonly navigate: Navigate
  readonly pendingTarget: PendingTarget | null
  readonly children: ReactNode
}

export function NavigationProvider({ navigate, pendingTarget, children }: NavigationProviderProps) {
  return (
    <NavigateContext value={navigate}>
      <PendingTargetContext value={pendingTarget}>{children}</PendingTargetContext>
    </NavigateContext>
  )
}

function isTargetIn<Area extends AreaId>(area: Area, target: NavigationTarget): target is TargetIn<Area> {
  return target.area === area
}
