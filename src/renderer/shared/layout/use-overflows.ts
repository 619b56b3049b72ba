import { type RefObject, useLayoutEffect, useState } from 'react'

/** Whether a box has something to scroll. Assumes that it does, until it is measured. */
export function useOverflows(ref: RefObject<HTMLElement | null>, isWatched = true): boolean {
  const [overflows, setOverflows] = useState(true)
  useLayoutEffect(() => {
    const box = ref.current
    if (!isWatched || !box || !('ResizeObserver' in window)) return
    const measure = () => setOverflows(box.scrollHeight > box.clientHeight || box.scrollWidth > box.clientWidth)
    const sizes = new ResizeObserver(measure)
    sizes.observe(box)
    if (box.firstElementChild) sizes.observe(box.firstElementChild)
    return () => sizes.disconnect()
  }, [ref, isWatched])
  return isWatched && overflows
}
