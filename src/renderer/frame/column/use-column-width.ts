/*
 * Keeps the column's width and turns pointer, key and double-click events on its edge into a new
 * width or a collapse. The chosen width is stored apart from the width shown, which is limited on
 * each render by the room in the window. Whether the column is collapsed belongs to the caller, so
 * this hook only reports a wish through `onCollapse`.
 */
import { type KeyboardEvent, type PointerEvent, useCallback, useEffect, useRef, useState } from 'react'
import { followDrag } from '../../shared/layout/follow-drag'
import {
  COLUMN_COLLAPSE_AT,
  COLUMN_STRIP_WIDTH,
  COLUMN_WIDTH_DEFAULT,
  COLUMN_WIDTH_MIN,
  COLUMN_WIDTH_STEP,
  clampColumnWidth,
  columnWidthMax,
  keepColumnWidth,
  resetColumnWidth,
  storedColumnWidth,
} from './column-width'

type Options = { readonly collapsed: boolean; readonly onCollapse: (collapsed: boolean) => void }

/** One width for all areas, changed by dragging the column's edge or by its keys. */
export function useColumnWidth({ collapsed, onCollapse }: Options) {
  const [chosen, setChosen] = useState(storedColumnWidth)
  const [left, setLeft] = useState<number | null>(null)
  const [windowWidth, setWindowWidth] = useState(window.innerWidth)
  const [dragging, setDragging] = useState(false)
  // Non-null exactly while a drag runs, which also keeps a second pointer from starting another
  // one.
  const endDrag = useRef<(() => void) | null>(null)

  useEffect(() => {
    const measure = () => setWindowWidth(window.innerWidth)
    window.addEventListener('resize', measure)
    return () => window.removeEventListener('resize', measure)
  }, [])

  // Ref callbacks must be stable, or React detaches and reattaches them on every render.
  const attach = useCallback((column: HTMLElement | null) => {
    if (column) setLeft(column.getBoundingClientRect().left)
  }, [])
  // The inner function is the ref's cleanup: if the handle is unmounted during a drag, the drag is
  // ended.
  const attachHandle = useCallback(() => () => endDrag.current?.(), [])

  // With the column at 80 in a window of 700, the room is 620 and the maximum 300. A chosen 360
  // then shows as 300, but returns once the window is wider.
  const max = columnWidthMax(left === null ? null : windowWidth - left)
  const width = clampColumnWidth(chosen, max)

  function commit(next: number) {
    const kept = clampColumnWidth(next, max)
    setChosen(kept)
    keepColumnWidth(kept)
  }

  function onKeyDown(event: KeyboardEvent) {
    if (event.altKey || event.metaKey || event.ctrlKey) return
    const steps: Record<string, () => void> = collapsed
      ? { ArrowRight: () => onCollapse(false) }
      : {
          // From 210 a press gives 194, clamped to 200. The next press finds the minimum and
          // collapses the column.
          ArrowLeft: () => (width <= COLUMN_WIDTH_MIN ? onCollapse(true) : commit(width - COLUMN_WIDTH_STEP)),
          ArrowRight: () => commit(width + COLUMN_WIDTH_STEP),
          Home: () => commit(COLUMN_WIDTH_MIN),
          End: () => commit(max),
        }
    const step = steps[event.key]
    if (!step) return
    event.preventDefault()
    step()
  }

  function onPointerDown({ button, clientX, currentTarget, pointerId }: PointerEvent<HTMLElement>) {
    if (button !== 0 || endDrag.current) return
    const startWidth = collapsed ? COLUMN_STRIP_WIDTH : width
    // The handlers below keep the values of the render in which the drag began, so `closed` tracks
    // the live state that `collapsed` no longer shows.
    let closed = collapsed
    let pending: number | null = null

    const onMove = (pointerX: number) => {
      // Starting at 272 with the pointer at 400, a move to 260 asks for 132, which is below 140
      // and collapses the column.
      const wanted = startWidth + pointerX - clientX
      const below = wanted < COLUMN_COLLAPSE_AT
      if (below !== closed) {
        closed = below
        onCollapse(closed)
        // Puts back the width from before the drag, so that shrinking on the way to a collapse
        // isn't kept.
        if (closed && !collapsed) {
          setChosen(chosen)
          pending = null
        }
      }
      if (closed || collapsed) return // A drag that began at the strip only opens and closes it.
      // Between 140 and 200 the column rests at its minimum.
      pending = clampColumnWidth(wanted, max)
      setChosen(pending)
    }
    const onEnd = () => {
      endDrag.current = null
      setDragging(false)
      // Storage is written once, at the end. A press without a move leaves `pending` null and
      // writes nothing.
      if (pending !== null) keepColumnWidth(pending)
    }
    const captureFailed = 'column.width_capture_failed'
    endDrag.current = followDrag(currentTarget, pointerId, { onMove, onEnd, captureFailed })
    setDragging(true)
  }

  function onDoubleClick() {
    if (collapsed) return onCollapse(false)
    setChosen(COLUMN_WIDTH_DEFAULT)
    resetColumnWidth()
  }

  return {
    attach,
    width,
    dragging,
    separatorProps: {
      ref: attachHandle,
      'aria-valuenow': collapsed ? COLUMN_STRIP_WIDTH : width,
      'aria-valuemin': COLUMN_STRIP_WIDTH,
      'aria-valuemax': max,
      'aria-valuetext': collapsed ? 'Collapsed' : `${width} pixels`,
      onKeyDown,
      onPointerDown,
      onDoubleClick,
    },
  }
}
