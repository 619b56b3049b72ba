import { useCallback, useEffect, useRef } from 'react'

/**
 * Gives a function to call when a press becomes a drag: the click that ends the drag then reaches nobody, wherever it
 * falls. That outlasts the drag, because after Escape the button is still down. A click by keyboard has no `detail`,
 * and passes.
 */
export function useHoldOffDragClick() {
  const hold = useRef<AbortController | null>(null)
  useEffect(() => () => hold.current?.abort(), [])

  return useCallback(() => {
    hold.current?.abort()
    hold.current = holdOffNextClick()
  }, [])
}

function holdOffNextClick(): AbortController {
  const hold = new AbortController()
  const options = { capture: true, signal: hold.signal }
  let isReleased = false
  function swallow(event: MouseEvent) {
    if (event.detail === 0) return
    event.preventDefault()
    event.stopPropagation()
    hold.abort()
  }
  function release() {
    isReleased = true
  }
  window.addEventListener('click', swallow, options)
  window.addEventListener('pointerup', release, options)
  window.addEventListener('pointercancel', release, options)
  // A new press, or a key after the release, means that the click isn't coming.
  window.addEventListener('pointerdown', () => hold.abort(), options)
  window.addEventListener('keydown', () => isReleased && hold.abort(), options)
  return hold
}
