import { type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { keyboardStillIn } from '../../shared/focus/restore-focus'
import type { RecorderView } from '../../shared/reads/use-remote-state'

/** Whether the calls page shows the live area. It closes by itself when the recording ends. */
export function useLiveArea(recorder: RecorderView, heading: RefObject<HTMLElement | null>) {
  const [isWanted, setWanted] = useState(false)
  const live = recorder.status === 'recording' && recorder.live ? recorder : null
  // A request from another window can arrive before the recorder's state does.
  if (isWanted && !live && recorder.status !== 'loading') setWanted(false)
  const shown = isWanted ? live : null

  const isShown = shown !== null
  const wasShown = useRef(false)
  const openerRef = useRef<HTMLButtonElement>(null)
  useLayoutEffect(() => {
    const target = openerRef.current ?? heading.current
    if (wasShown.current && !isShown && keyboardStillIn()) target?.focus()
    wasShown.current = isShown
  }, [isShown, heading])

  return { shown, openerRef, open: () => setWanted(true), close: () => setWanted(false) }
}
