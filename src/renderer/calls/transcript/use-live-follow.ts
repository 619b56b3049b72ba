import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { scrollsByItself } from './use-transcript-scroll'

const AT_END_PX = 8

type Options = {
  /** True while the notetaker is still active. */
  readonly isActive: boolean
  readonly rowCount: number
  readonly highlight: object | null
  readonly scrollToEnd: () => void
}

/** Keeps the newest line in view while people still speak, for as long as the list sits at its end. */
export function useLiveFollow(
  region: RefObject<HTMLElement | null>,
  { isActive, rowCount, highlight, scrollToEnd }: Options,
) {
  const isAtEnd = useRef(true)

  function noteEnd() {
    const list = region.current
    if (list) isAtEnd.current = list.scrollHeight - list.clientHeight - list.scrollTop <= AT_END_PX
  }
  const keepEnd = useEffectEvent(() => {
    if (isActive && isAtEnd.current && scrollsByItself(region.current)) scrollToEnd()
  })
  const noteJump = useEffectEvent(noteEnd)

  useEffect(() => {
    if (highlight) noteJump()
  }, [highlight])
  // biome-ignore lint/correctness/useExhaustiveDependencies: new lines push the end away.
  useLayoutEffect(keepEnd, [rowCount])
  useEffect(() => {
    const area = region.current
    if (!isActive || !area) return
    isAtEnd.current = true
    const watcher = new ResizeObserver(keepEnd)
    for (const part of [area, ...area.children]) watcher.observe(part)
    return () => watcher.disconnect()
  }, [isActive, region])

  return { onScroll: noteEnd }
}
