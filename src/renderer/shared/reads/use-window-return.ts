import { useEffect, useEffectEvent, useRef } from 'react'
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

/**
 * Reads again once `answer` is a minute old: on a return to the window, and when the network is back, which may be after
 * the computer has woken. Nothing is read while there is no answer.
 */
export function useReadOnReturn(answer: unknown, readAgain: () => void) {
  const answeredAt = useRef(0)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each new answer is noted.
  useEffect(() => {
    answeredAt.current = Date.now()
  }, [answer])
  const readIfOld = () => {
    if (answer && Date.now() - answeredAt.current > INBOX_STALE_AFTER_MS) readAgain()
  }
  useWindowReturn(readIfOld)
  useReadWhenOnline(true, readIfOld)
}

/** Reads again when the network is back, while `wanted`: after a failed read, and not while the next one is out. */
export function useReadWhenOnline(wanted: boolean, readAgain: () => void) {
  const onOnline = useEffectEvent(readAgain)
  useEffect(() => {
    if (!wanted) return
    const listener = () => onOnline()
    window.addEventListener('online', listener)
    return () => window.removeEventListener('online', listener)
  }, [wanted])
}
