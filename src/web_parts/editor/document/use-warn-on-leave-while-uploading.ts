/*
 * Keeps the number of running picture uploads and acts on it when the person leaves: closing the
 * window is held back, while an unmounted editor can only say that the picture was lost. The count
 * is also passed on to `setPendingPictures`.
 */
import { useCallback, useEffect, useEffectEvent, useRef } from 'react'
import { setPendingPictures } from '../../../renderer/shared/cortex/pending-pictures'

const PICTURE_LEFT_WHILE_UPLOADING_MESSAGE =
  "Your picture wasn't added because you left the document before it finished uploading."
const PICTURE_HOLDS_WINDOW_MESSAGE = 'A picture is still uploading. Try again once it has been added.'

/** Gives the uploader's `onPendingChange`. Running uploads hold the page, and are reported if the editor goes. */
export function useWarnOnLeaveWhileUploading(notify: (message: string) => void): (count: number) => void {
  // A ref, so that the listener, added once, reads the latest count and a change renders nothing.
  const pending = useRef(0)
  const warn = useEffectEvent(notify)

  useEffect(() => {
    function holdPage(event: Event) {
      if (pending.current === 0) return
      event.preventDefault()
      warn(PICTURE_HOLDS_WINDOW_MESSAGE) // Electron shows no warning of its own.
    }
    window.addEventListener('beforeunload', holdPage)
    return () => {
      window.removeEventListener('beforeunload', holdPage)
      // Has to run before the count is cleared below.
      if (pending.current > 0) warn(PICTURE_LEFT_WHILE_UPLOADING_MESSAGE)
      pending.current = 0
      setPendingPictures(0)
    }
  }, [])

  return useCallback((count) => {
    pending.current = count
    setPendingPictures(count)
  }, [])
}
