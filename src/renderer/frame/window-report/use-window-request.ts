import { useEffect, useEffectEvent } from 'react'
import type { DesktopApi } from '../../../bridge/contract'

type WindowRequest<What> = {
  /** False or null when nothing waits. */
  readonly take: () => Promise<What | false | null>
  readonly onAsked: (listener: () => void) => () => void
  /** The event under which a failed take is logged. */
  readonly failed: string
}

/** Handles a request from main to show something: one that was waiting when the window opened, and each later one. */
export function useWindowRequest<What>(
  select: (bridge: DesktopApi) => WindowRequest<What>,
  show: (what: What) => void,
) {
  const showNewest = useEffectEvent(show)
  useEffect(() => {
    const { take, onAsked, failed } = select(vemra)
    const takeRequest = () =>
      void take().then(
        (waited) => waited && showNewest(waited),
        (error) => console.error(failed, error),
      )
    takeRequest()
    return onAsked(takeRequest)
  }, [select])
}
