import { type KeyboardEvent, type PointerEvent, useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { followDrag } from '../../../../renderer/shared/layout/follow-drag'
import { COLUMN_MAX_WIDTH, COLUMN_MIN_WIDTH, clampColumnWidth } from './column-widths'
import { useColumnWidthsContext } from './use-table-column-resize'

/** One press of an arrow key, in px. */
const COLUMN_RESIZE_KEYBOARD_STEP = 16

type ColumnResizeHandleProps = {
  readonly columnLabel: string
  /** As the reader has set it. */
  readonly width: number | undefined
  /** Nothing takes the reader's width away. */
  readonly onResize: (width: number | undefined) => void
  /** The widths are to be stored. */
  readonly onCommit: () => void
}

/** The right edge of a header, which can be dragged, or moved with the arrow keys. */
export function ColumnResizeHandle(props: ColumnResizeHandleProps) {
  const { columnLabel, width, onResize } = props
  const handle = useRef<HTMLDivElement>(null)
  const endDrag = useRef<(() => void) | null>(null)
  const [drawn, setDrawn] = useState(0)
  const [isDragged, setDragged] = useState(false)
  const { floor, settle } = useSettledWidth(handle, props)
  const reachesNextHeader = useColumnWidthsContext()?.reachesNextHeader

  const measure = useCallback(() => {
    const current = clampColumnWidth(measureHeaderCell(handle.current))
    setDrawn(current)
    return current
  }, [])
  useLayoutEffect(() => {
    if (width === undefined) measure()
  }, [width, measure])
  useEffect(() => () => endDrag.current?.(), [])

  function onPointerDown(event: PointerEvent<HTMLDivElement>) {
    if (event.button !== 0) return
    // A press would sort the column.
    event.stopPropagation()
    const startX = event.clientX
    const startWidth = width ?? measure()
    let hasMoved = false
    setDragged(true)
    endDrag.current = followDrag(event.currentTarget, event.pointerId, {
      onMove(pointerX) {
        hasMoved ||= pointerX !== startX
        if (hasMoved) onResize(clampColumnWidth(startWidth + pointerX - startX))
      },
      onEnd(isCancelled) {
        endDrag.current = null
        setDragged(false)
        if (!hasMoved) return
        if (isCancelled) onResize(width)
        else settle(width)
      },
      captureFailed: 'board.column_resize_capture_failed',
    })
  }

  function onKeyDown(event: KeyboardEvent) {
    if (event.key !== 'ArrowRight' && event.key !== 'ArrowLeft') return
    event.preventDefault()
    event.stopPropagation()
    const step = event.key === 'ArrowRight' ? COLUMN_RESIZE_KEYBOARD_STEP : -COLUMN_RESIZE_KEYBOARD_STEP
    const next = clampColumnWidth((width ?? measure()) + step)
    if (next === width) return
    settle(width)
    onResize(next)
  }

  const current = width ?? drawn
  const isNarrowest = floor !== null && current <= floor
  return (
    // biome-ignore lint/a11y/useSemanticElements: a rule can't be moved.
    <div
      ref={handle}
      role="separator"
      tabIndex={0}
      data-testid="genui-table-column-resize"
      data-dragged={isDragged || undefined}
      aria-orientation="vertical"
      aria-label={`Resize ${columnLabel}`}
      aria-valuemin={Math.max(COLUMN_MIN_WIDTH, floor ?? 0)}
      aria-valuemax={COLUMN_MAX_WIDTH}
      aria-valuenow={current}
      aria-valuetext={`${current} pixels wide${isNarrowest ? ', narrowest' : ''}`}
      onFocus={() => width === undefined && measure()}
      onPointerDown={onPointerDown}
      // It would select the page's text.
      onMouseDown={(event) => event.preventDefault()}
      onKeyDown={onKeyDown}
      onClick={(event) => event.stopPropagation()}
      className={cx(
        'absolute inset-y-0 z-10 w-3 cursor-col-resize touch-none rounded-tick -outline-offset-2 print:hidden',
        'after:absolute after:inset-y-1.5 after:start-1/2 after:w-0.5 after:rounded-full after:bg-edge',
        'opacity-0 focus-visible:opacity-100 group-hover/th:opacity-100 data-dragged:opacity-100',
        'any-pointer-coarse:w-6 any-pointer-coarse:opacity-100',
        reachesNextHeader ? '-end-1.5 group-last/th:end-0 any-pointer-coarse:-end-3' : 'end-0',
      )}
    />
  )
}

/**
 * Ends a gesture once its width is on screen: a column can't be narrower than its content. Then the width that it really
 * has is stored.
 */
function useSettledWidth(
  handle: { readonly current: HTMLElement | null },
  { width, onResize, onCommit }: ColumnResizeHandleProps,
) {
  /** The narrowest width that the content allows, once it is known. */
  const [floor, setFloor] = useState<number | null>(null)
  const [gesture, setGesture] = useState<{ readonly before: number | undefined } | null>(null)

  useEffect(() => {
    if (!gesture) return
    // The cells let go of their usual width one render later.
    const frame = requestAnimationFrame(() => {
      setGesture(null)
      if (width === undefined) return
      const drawn = clampColumnWidth(measureHeaderCell(handle.current) || width)
      if (drawn !== width) onResize(drawn)
      if (drawn > width) setFloor(drawn)
      else setFloor((known) => (known !== null && drawn < known ? null : known))
      if (drawn !== gesture.before) onCommit()
    })
    return () => cancelAnimationFrame(frame)
  }, [gesture, width, onResize, onCommit, handle])

  /** `before` is the stored width before the gesture. Held keys are one gesture. */
  const settle = (before: number | undefined) => setGesture((running) => running ?? { before })
  return { floor, settle }
}

/** 0 when it isn't laid out. */
function measureHeaderCell(handle: HTMLElement | null): number {
  return handle?.closest('th')?.getBoundingClientRect().width ?? 0
}
