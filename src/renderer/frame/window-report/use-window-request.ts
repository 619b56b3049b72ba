import { useEffect, useEffectEvent } from 'react'
import type { DesktopApi } from '../../../bridge/contract'

type WindowRequest = {
  readonly take: () => Promise<boolean>
  readonly onAsked: (listener: () => void) => () => void
  /** The event under which a failed take is logged. */
  readonly failed: string
}

/** Shows what main asks the window to show: what waited when the window opened, and what comes later. */
export function useWindowRequest(select: (bridge: DesktopApi) => WindowRequest, show: () => void) {
  const showNewest = useEffectEvent(show)
  useEffect(() => {
    const { take, onAsked, failed } = select(vemra)
    const carryOut = () =>
      void take().then(
        (waited) => waited && showNewest(),
        (error) => console.error(failed, error),
      )
    carryOut()
    return onAsked(carryOut)
  }, [select])
}
