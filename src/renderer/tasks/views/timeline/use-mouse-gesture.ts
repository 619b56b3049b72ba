import { type MouseEvent as ReactMouseEvent, useCallback, useEffect, useRef } from 'react'
import { useHoldOffDragClick } from '../../../shared/drag/use-hold-off-drag-click'

/** A press while the mouse is coming to rest moves by 6 or 7 px, and is no drag. */
export const DRAG_SLOP_PX = 8

type Gesture = {
  /** Answers whether the press has become a drag. */
  readonly onMove: (event: MouseEvent) => boolean
  /** The gesture is over: by a release, or with null by Escape or the window losing the focus. */
  readonly onEnd: (release: MouseEvent | null) => void
}

/** Follows a mouse press to its end. The click that ends a drag is swallowed, wherever it falls. */
export function useMouseGesture() {
  const current = useRef<AbortController | null>(null)
  const holdOffDragClick = useHoldOffDragClick()
  useEffect(() => () => current.current?.abort(), [])

  return useCallback(
    (press: ReactMouseEvent, { onMove, onEnd }: Gesture) => {
      press.preventDefault()
      current.current?.abort()
      const untilEnd = new AbortController()
      current.current = untilEnd
      let hasDragged = false

      function move(event: MouseEvent) {
        if (!onMove(event) || hasDragged) return
        hasDragged = true
        holdOffDragClick()
      }
      function end(release: MouseEvent | null) {
        untilEnd.abort()
        onEnd(release)
      }
      function onRelease(event: MouseEvent) {
        if (event.button !== 0) return
        move(event)
        end(event)
      }
      function onKeyDown(event: KeyboardEvent) {
        if (event.key !== 'Escape') return
        event.preventDefault()
        event.stopImmediatePropagation()
        end(null)
      }

      const { signal } = untilEnd
      window.addEventListener('mousemove', move, { signal, capture: true })
      window.addEventListener('mouseup', onRelease, { signal, capture: true })
      window.addEventListener('keydown', onKeyDown, { signal, capture: true })
      window.addEventListener('blur', () => end(null), { signal })
    },
    [holdOffDragClick],
  )
}
