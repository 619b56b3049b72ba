import { createContext, useContext, useEffect, useEffectEvent, useRef } from 'react'
import { INBOX_STALE_AFTER_MS, useWindowReturn } from '../shared/reads/use-window-return'

/** Rises whenever a page of the calls area changes a call. */
export const CallChanges = createContext(0)

/** Reads a list of the area again after a change on another page, and on a return to the window after a while. */
export function useRereadCalls(reload: () => void) {
  const changes = useContext(CallChanges)
  const last = useRef({ changes, readAt: Date.now() })
  const reread = useEffectEvent(() => {
    last.current = { changes, readAt: Date.now() }
    reload()
  })
  useEffect(() => {
    if (changes !== last.current.changes) reread()
  }, [changes])
  useWindowReturn(() => {
    if (Date.now() - last.current.readAt > INBOX_STALE_AFTER_MS) reread()
  })
}
