import { type KeyboardEvent, useEffect, useEffectEvent, useState } from 'react'
import type { CallShare } from './use-call-share'

export type ShareClosing = ReturnType<typeof useShareClosing>

/**
 * Closes the sharing panel, but not under a change that is being saved. Such a close waits, and is given up when the
 * change fails or the person goes on in the panel.
 */
export function useShareClosing({ busy, line, clearLines }: CallShare, onClose: () => void) {
  const [isPending, setIsPending] = useState(false)

  function close() {
    if (busy) return setIsPending(true)
    clearLines()
    onClose()
  }

  const finishPending = useEffectEvent(() => {
    setIsPending(false)
    if (line?.tone !== 'error') close()
  })
  useEffect(() => {
    if (isPending && !busy) finishPending()
  }, [isPending, busy])

  const goOn = () => setIsPending(false)
  function onKeyDown(event: KeyboardEvent) {
    if (event.key !== 'Escape' || event.nativeEvent.isComposing) return goOn()
    event.preventDefault()
    event.stopPropagation()
    close()
  }
  return { close, isPending, panelProps: { onKeyDown, onFocus: goOn, onMouseDown: goOn } }
}
