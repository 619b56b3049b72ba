import { type RefObject, type UIEvent, useEffect, useLayoutEffect, useRef, useState } from 'react'

/** This close to the bottom still counts as at the bottom. */
const AT_BOTTOM_PX = 80

/**
 * Keeps a conversation at its newest entry until the person scrolls away.
 *
 * @param revision Any text that changes whenever the content does.
 * @param showing False while the conversation is mounted but hidden.
 * @param asked The id of the newest question. A new one always brings the view back down.
 */
export function useFollowNewest(revision: string, showing: boolean, asked: string | null) {
  const scrollerRef = useRef<HTMLDivElement>(null)
  const [showLatest, setShowLatest] = useState(false)
  /** How far the person has scrolled up, in all: new text may pull the view back between two small steps. */
  const scrolledUpPx = useRef(0)
  const lastTop = useRef(0)
  const changedWhileHidden = useRef(false)
  const lastSeen = useRef<{ revision: string | null; showing: boolean; asked: string | null }>({
    revision: null,
    showing: false,
    asked: null,
  })

  useLayoutEffect(() => {
    const last = lastSeen.current
    lastSeen.current = { revision, showing, asked: asked ?? last.asked }
    const hasChanged = revision !== last.revision
    if (asked !== null && asked !== last.asked) scrolledUpPx.current = 0
    if (!showing) {
      changedWhileHidden.current ||= hasChanged
      return
    }
    if (changedWhileHidden.current) scrolledUpPx.current = 0
    changedWhileHidden.current = false
    if (scrolledUpPx.current <= AT_BOTTOM_PX && (hasChanged || !last.showing)) {
      setShowLatest(false)
      scrollToBottom(scrollerRef.current, lastTop)
    }
  }, [revision, showing, asked])

  // A window that narrows, or a composer or a card that grows, must not push the newest entry out of view.
  useEffect(() => {
    const scroller = scrollerRef.current
    if (!scroller || !('ResizeObserver' in window)) return
    const observer = new ResizeObserver(() => {
      if (scrolledUpPx.current <= AT_BOTTOM_PX) scrollToBottom(scroller, lastTop)
    })
    for (const box of [scroller, ...scroller.children]) observer.observe(box)
    return () => observer.disconnect()
  }, [])

  return {
    scrollerRef,
    /** Whether to offer the jump to the newest entry. */
    showLatest,
    onScroll({ currentTarget: { scrollHeight, clientHeight, scrollTop } }: UIEvent) {
      const belowPx = scrollHeight - clientHeight - scrollTop
      const stepUpPx = lastTop.current - scrollTop
      lastTop.current = scrollTop
      if (stepUpPx === 0) return // The view was scrolled by `scrollToBottom`.
      if (stepUpPx > 0 && belowPx > 1) scrolledUpPx.current += stepUpPx
      else scrolledUpPx.current = belowPx > AT_BOTTOM_PX ? belowPx : 0
      setShowLatest(scrolledUpPx.current > AT_BOTTOM_PX)
    },
    jumpToLatest() {
      scrolledUpPx.current = 0
      setShowLatest(false)
      scrollToBottom(scrollerRef.current, lastTop)
    },
  }
}

function scrollToBottom(scroller: HTMLElement | null, lastTop: RefObject<number>) {
  if (!scroller) return
  scroller.scrollTop = scroller.scrollHeight
  lastTop.current = scroller.scrollTop
}
