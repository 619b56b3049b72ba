/*
 * Lets a column be dragged by its grip or stepped with the arrow keys, and reports each move
 * through `onMove` without reordering anything itself. A press keeps its x position in a ref,
 * pointer moves turn that into `drag` state once they pass the threshold, and the release hands
 * over the last drop target before clearing both. The arrow keys skip the drag state and call
 * `onMove` at once. `headRef` has to sit on an element around the heads, because drop targets are
 * found by measuring the cells in the DOM.
 */
import { type KeyboardEvent, type PointerEvent, useRef, useState } from 'react'
import { errorName } from '../../../../bridge/error-name'
import { DRAG_START_PX } from '../../../shared/drag/use-drag-sensors'
import type { ListColumn } from '../../controls/list-columns'
import type { ColumnSide } from '../../controls/list-layout'
import { columnMovedText } from '../../controls/view-copy'

type DropTarget = { readonly key: string; readonly side: ColumnSide }
/** `dx` is the distance from the press, in pixels. */
export type ColumnDrag = { readonly key: string; readonly dx: number; readonly target: DropTarget | null }

/** Moves columns by their grips, with the pointer or the arrow keys. Each head carries `data-column-key`. */
export function useColumnMoves(
  columns: readonly ListColumn[],
  onMove: (key: string, target: string, side: ColumnSide) => void,
) {
  const headRef = useRef<HTMLDivElement>(null)
  const pressedX = useRef<number | null>(null)
  const [drag, setDrag] = useState<ColumnDrag | null>(null)
  const [spoken, setSpoken] = useState('')

  function press({ button, clientX, currentTarget, pointerId }: PointerEvent) {
    if (button !== 0) return
    pressedX.current = clientX
    try {
      currentTarget.setPointerCapture?.(pointerId)
    } catch (error) {
      console.warn('tasks.column_drag_capture_failed', { error: errorName(error) })
    }
  }

  function move(key: string, { clientX }: PointerEvent) {
    if (pressedX.current === null) return
    const dx = clientX - pressedX.current
    // Once a drag has begun the threshold no longer counts, so coming back near the press keeps
    // updating `dx` instead of freezing it.
    if (drag || Math.abs(dx) >= DRAG_START_PX)
      setDrag({ key, dx, target: columnDropTarget(headRef.current, key, clientX) })
  }

  function cancel() {
    pressedX.current = null
    setDrag(null)
  }

  function release() {
    if (drag?.target) onMove(drag.key, drag.target.key, drag.target.side)
    cancel()
  }

  function moveByKey(column: ListColumn, event: KeyboardEvent<HTMLElement>) {
    if (event.key !== 'ArrowLeft' && event.key !== 'ArrowRight') return
    const isLeft = event.key === 'ArrowLeft'
    // With columns A, B, C, ArrowRight on B gives index 2: C is the neighbour and the spoken
    // position is 3 of 3. ArrowLeft on A gives -1, which finds no neighbour and ends the move.
    const index = columns.indexOf(column) + (isLeft ? -1 : 1)
    const neighbour = columns[index]
    if (!neighbour) return
    event.preventDefault()
    onMove(column.key, neighbour.key, isLeft ? 'before' : 'after')
    setSpoken(columnMovedText(column.label, index + 1, columns.length))
    const grip = event.currentTarget
    requestAnimationFrame(() => grip.scrollIntoView({ block: 'nearest', inline: 'nearest' }))
  }

  const gripProps = (column: ListColumn) => ({
    onPointerDown: press,
    onPointerMove: (event: PointerEvent) => move(column.key, event),
    onPointerUp: release,
    onPointerCancel: cancel,
    onKeyDown: (event: KeyboardEvent<HTMLElement>) => moveByKey(column, event),
  })
  return { headRef, drag, spoken, gripProps }
}

/** The nearer side of the head under the pointer. Over the carried column's own slot there is none. */
function columnDropTarget(head: HTMLElement | null, carriedKey: string, pointerX: number): DropTarget | null {
  for (const cell of head?.querySelectorAll<HTMLElement>('[data-column-key]') ?? []) {
    const key = cell.dataset.columnKey
    const { left, right } = cell.getBoundingClientRect()
    // The right edge is excluded, so a pointer on the border of two touching heads matches just
    // one.
    if (!key || key === carriedKey || pointerX < left || pointerX >= right) continue
    return { key, side: pointerX < (left + right) / 2 ? 'before' : 'after' }
  }
  return null
}
