import { useCallback, useEffect, useRef, useState } from 'react'

/** Scroll positions are fractional in a zoomed window. */
const TOLERANCE_PX = 1

/** A sideways scroller without a bar, which fades out where it goes on: set `data-scroll-fade-start` and `-end`. */
export const FADING_SCROLLER_CLASS =
  'min-w-0 scroll-px-10 overflow-x-auto [scrollbar-width:none]! data-scroll-fade-end:mask-r-from-[calc(100%-2.5rem)] data-scroll-fade-start:mask-l-from-[calc(100%-2.5rem)]'

/** Whether a sideways scroller can still scroll towards its start and its end. Give it `ref` and `onScroll`. */
export function useScrollEdges<Scroller extends HTMLElement>(enabled: boolean) {
  const ref = useRef<Scroller>(null)
  const [edges, setEdges] = useState({ start: false, end: false })

  const measure = useCallback(() => {
    if (!enabled || !ref.current) return
    const { scrollLeft, scrollWidth, clientWidth } = ref.current
    const start = scrollLeft > TOLERANCE_PX
    const end = scrollWidth - clientWidth - scrollLeft > TOLERANCE_PX
    setEdges((now) => (now.start === start && now.end === end ? now : { start, end }))
  }, [enabled])

  useEffect(() => {
    measure()
    if (!enabled || !ref.current || typeof ResizeObserver === 'undefined') return
    const observer = new ResizeObserver(measure)
    for (const element of [ref.current, ...ref.current.children]) observer.observe(element)
    return () => observer.disconnect()
  }, [enabled, measure])

  return { ref, edges, onScroll: measure }
}
