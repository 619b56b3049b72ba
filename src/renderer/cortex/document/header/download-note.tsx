import { useLayoutEffect, useRef, useState } from 'react'
import { Toast } from '../../../shared/overlays/toast'

/** Below this line the page isn't covered by its crumbs. */
const CRUMBS_HEIGHT_PX = 44

/** How a download is going. A long PDF's toolbar starts one far below the header, so then a toast says it too. */
export function DownloadNote({ text }: { text: string | null }) {
  const noteRef = useRef<HTMLParagraphElement>(null)
  const [toastText, setToastText] = useState<string | null>(null)
  useLayoutEffect(() => {
    const box = noteRef.current?.getBoundingClientRect()
    const isScrolledAway = box !== undefined && box.height > 0 && box.top < CRUMBS_HEIGHT_PX
    setToastText(isScrolledAway ? text : null)
  }, [text])

  return (
    <>
      <p ref={noteRef} role="status" aria-hidden={toastText !== null} className="text-secondary empty:sr-only">
        {text}
      </p>
      {toastText !== null && <Toast text={toastText} onClose={() => setToastText(null)} />}
    </>
  )
}
