import { useDndContext } from '@dnd-kit/core'
import { useEffect, useLayoutEffect } from 'react'
import { cancelLiveDrag } from '../../../renderer/shared/drag/use-drag-sensors'
import { useLatest } from '../../../renderer/shared/use-latest'
import { usePageStyle } from './use-page-style'

type LiveDragGuardProps = {
  /** Its owner thinks that something is dragged. */
  readonly dragging: boolean
  /** The pointer during the drag, on the whole page. */
  readonly cursor: string
  /** Nothing is dragged after all: the drag never began, or was lost. */
  readonly onSkipped: () => void
}

/**
 * Inside a drag context: while something is dragged, Escape cancels that and does nothing else. A drag whose context is
 * removed is cancelled, too.
 */
export function LiveDragGuard({ dragging, cursor, onSkipped }: LiveDragGuardProps) {
  const isLive = useDndContext().active !== null
  const latestSkipped = useLatest(onSkipped)
  useLayoutEffect(() => (isLive ? claimEscapeForDrag() : undefined), [isLive])
  useDragCursor(isLive ? cursor : null)
  useEffect(() => {
    if (dragging && !isLive) latestSkipped.current()
  }, [dragging, isLive, latestSkipped])

  const latestDragging = useLatest(dragging)
  useEffect(
    () => () => {
      if (latestDragging.current) cancelLiveDrag()
    },
    [latestDragging],
  )
  return null
}

/** Returns a function that gives the key back. */
function claimEscapeForDrag(): () => void {
  const claim = new AbortController()
  function take(event: KeyboardEvent) {
    if (event.key !== 'Escape' && event.code !== 'Escape') return
    event.preventDefault()
    event.stopImmediatePropagation()
    cancelLiveDrag()
  }
  window.addEventListener('keydown', take, { capture: true, signal: claim.signal })
  return () => claim.abort()
}

function useDragCursor(cursor: string | null) {
  usePageStyle(cursor && `* { cursor: ${cursor} !important; }`)
}
