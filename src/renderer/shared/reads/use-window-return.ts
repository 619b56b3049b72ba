import { useEffect, useEffectEvent } from 'react'
import { subscribeWake } from './subscribe-wake'

/** On a return to the window, a list of the inbox page is read again once its last answer is this old. */
export const INBOX_STALE_AFTER_MS = 60_000

/** Calls back when the visible window gets the focus, when it becomes visible, and when the computer wakes. */
export function useWindowReturn(onReturn: () => void) {
  const notify = useEffectEvent(() => {
    if (document.visibilityState !== 'hidden') onReturn()
  })
  useEffect(() => {
    const stops = [subscribeWake(() => notify()), vemra.app.onWake(() => notify())]
    return () => {
      for (const stop of stops) stop()
    }
  }, [])
}
