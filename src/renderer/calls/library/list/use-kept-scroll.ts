import { useLayoutEffect, useRef, useState } from 'react'

/** Restores the scroll position that an element loses while it is hidden. */
export function useKeptScroll(hidden: boolean) {
  const [box, setBox] = useState<HTMLElement | null>(null)
  const place = useRef(0)
  useLayoutEffect(() => {
    if (!box || hidden) return
    if (box.scrollTop !== place.current) box.scrollTop = place.current
    // The browser may have restored it by itself, and the list's library may have read zero while the box was hidden.
    queueMicrotask(() => box.dispatchEvent(new Event('scroll')))
    const note = () => {
      place.current = box.scrollTop
    }
    box.addEventListener('scroll', note, { passive: true })
    return () => box.removeEventListener('scroll', note)
  }, [box, hidden])
  return setBox
}
