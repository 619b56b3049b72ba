import { type UIEvent, useEffect, useLayoutEffect, useRef, useState } from 'react'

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
  const sticks = useRef(true)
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
    if (asked !== null && asked !== last.asked) sticks.current = true
    if (!showing) {
      changedWhileHidden.current ||= hasChanged
      return
    }
    sticks.current ||= changedWhileHidden.current
    changedWhileHidden.current = false
    if (sticks.current && (hasChanged || !last.showing)) {
      setShowLatest(false)
      scrollToBottom(scrollerRef.current)
    }
  }, [revision, showing, asked])

  // A window that narrows, or a composer or a card that grows, must not push the newest entry out of view.
  useEffect(() => {
    const scroller = scrollerRef.current
    if (!scroller || !('ResizeObserver' in window)) return
    const observer = new ResizeObserver(() => sticks.current && scrollToBottom(scroller))
    for (const box of [scroller, ...scroller.children]) observer.observe(box)
    return () => observer.disconnect()
  }, [])

  return {
    scrollerRef,
    /** Whether to offer the jump to the newest entry. */
    showLatest,
    onScroll({ currentTarget: { scrollHeight, clientHeight, scrollTop } }: UIEvent) {
      sticks.current = scrollHeight - clientHeight - scrollTop <= AT_BOTTOM_PX
      setShowLatest(!sticks.current)
    },
    jumpToLatest() {
      sticks.current = true
      setShowLatest(false)
      scrollToBottom(scrollerRef.current)
    },
  }
}

function scrollToBottom(scroller: HTMLElement | null) {
  if (scroller) scroller.scrollTop = scroller.scrollHeight
}
