import { useEffect, useRef, useState } from 'react'

const HOVER_GRACE_MS = 600

/**
 * Whether the pointer is over the pill. A drag region swallows pointer events, so to the page the pointer seems to leave
 * when it reaches the handle. After a grace period main is therefore asked where it really is.
 */
export function useHoverGrace() {
  const [hovered, setHovered] = useState(false)
  const cancel = useRef(() => {})
  useEffect(() => () => cancel.current(), [])

  function arm() {
    cancel.current()
    let isLatest = true
    const timer = setTimeout(async () => {
      const isOver = await vemra.floating.isPointerOverPill().catch((error) => {
        console.error('floating.pointer_check_failed', error)
        return false
      })
      if (!isLatest) return
      if (isOver) arm()
      else setHovered(false)
    }, HOVER_GRACE_MS)
    cancel.current = () => {
      isLatest = false
      clearTimeout(timer)
    }
  }

  return {
    hovered,
    onMouseEnter() {
      cancel.current()
      setHovered(true)
    },
    onMouseLeave: arm,
  }
}
