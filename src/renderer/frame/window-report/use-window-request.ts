import { useEffect, useEffectEvent } from 'react'
import type { DesktopApi } from '../../../bridge/contract'

type WindowRequest = {
  readonly take: () => Promise<boolean>
  readonly onAsked: (listener: () => void) => () => void
  /** The event under which a failed take is logged. */
  readonly failed: string
}

/** Handles a request from main to show something: one that was waiting when the window opened, and each later one. */
export function useWindowRequest(select: (bridge: DesktopApi) => WindowRequest, show: () => void) {
  const showNewest = useEffectEvent(show)
  useEffect(() => {
    const { take, onAsked, failed } = select(vemra)
    const takeRequest = () =>
      void take().then(
        (waited) => waited && showNewest(),
        (error) => console.error(failed, error),
      )
    takeRequest()
    return onAsked(takeRequest)
  }, [select])
}
