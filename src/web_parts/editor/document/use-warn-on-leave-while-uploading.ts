import { useCallback, useEffect, useEffectEvent, useRef } from 'react'

const PICTURE_LEFT_WHILE_UPLOADING_MESSAGE =
  "Your picture wasn't added because you left the document before it finished uploading."

/** Gives the uploader's `onPendingChange`. Running uploads hold the page, and are reported if the editor goes. */
export function useWarnOnLeaveWhileUploading(notify: (message: string) => void): (count: number) => void {
  const pending = useRef(0)
  const warn = useEffectEvent(() => notify(PICTURE_LEFT_WHILE_UPLOADING_MESSAGE))

  useEffect(() => {
    function holdPage(event: Event) {
      if (pending.current > 0) event.preventDefault()
    }
    window.addEventListener('beforeunload', holdPage)
    return () => {
      window.removeEventListener('beforeunload', holdPage)
      if (pending.current > 0) warn()
      pending.current = 0
    }
  }, [])

  return useCallback((count) => {
    pending.current = count
  }, [])
}
