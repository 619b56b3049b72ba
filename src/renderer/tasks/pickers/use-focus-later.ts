import { type RefObject, useLayoutEffect, useRef } from 'react'

/** For a change that removes the focused element: after the next render, the box's first match takes the focus. */
export function useFocusLater<Box extends HTMLElement = HTMLDivElement>(boxRef?: RefObject<Box | null>) {
  const ownRef = useRef<Box>(null)
  const ref = boxRef ?? ownRef
  const wanted = useRef<string | null>(null)
  useLayoutEffect(() => {
    if (wanted.current) ref.current?.querySelector<HTMLElement>(wanted.current)?.focus({ preventScroll: true })
    wanted.current = null
  })
  function focusLater(selector: string) {
    wanted.current = selector
  }
  return { ref, focusLater }
}
