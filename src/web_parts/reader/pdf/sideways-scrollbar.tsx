import { type RefObject, useEffect, useRef, useState } from 'react'

/**
 * Scrolls a tall element sideways from the bottom of the window, while it overflows. The element's own scrollbar would
 * lie below its last page, out of a mouse's reach.
 */
export function SidewaysScrollbar({ scrollerRef }: { readonly scrollerRef: RefObject<HTMLElement | null> }) {
  const barRef = useRef<HTMLDivElement>(null)
  /** Where the scroller last put the bar. Sending that back would stop a smooth scroll. */
  const followedLeft = useRef<number | null>(null)
  const [contentWidth, setContentWidth] = useState<number | null>(null)

  useEffect(() => {
    const scroller = scrollerRef.current
    if (!scroller || typeof ResizeObserver === 'undefined') return
    const follow = () => {
      if (!barRef.current) return
      barRef.current.scrollLeft = scroller.scrollLeft
      followedLeft.current = barRef.current.scrollLeft
    }
    // A page that gets wider gets taller too, so the scroller's own size tells.
    const observer = new ResizeObserver(() => {
      setContentWidth(scroller.scrollWidth > scroller.clientWidth ? scroller.scrollWidth : null)
    })
    observer.observe(scroller)
    scroller.addEventListener('scroll', follow)
    return () => {
      observer.disconnect()
      scroller.removeEventListener('scroll', follow)
    }
  }, [scrollerRef])

  if (contentWidth === null) return null
  return (
    <div
      ref={barRef}
      aria-hidden
      tabIndex={-1}
      onScroll={({ currentTarget: { scrollLeft } }) => {
        if (scrollLeft !== followedLeft.current) scrollerRef.current?.scrollTo({ left: scrollLeft })
        followedLeft.current = null
      }}
      className="sticky bottom-0 h-4 overflow-x-auto overflow-y-hidden bg-subtle"
    >
      <div style={{ width: contentWidth }} className="h-px" />
    </div>
  )
}
