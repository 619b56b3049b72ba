import { type PointerEvent, useRef, useState } from 'react'
import { errorName } from '../../bridge/error-name'
import { type TableColumn, widthPx } from './table-model'

export const SELECT_COLUMN_PX = 60

export type ColumnWidths = Readonly<Record<string, number>>
export type HeaderCells = Map<string, HTMLElement>

type ResizeOptions = {
  readonly headerCells: HeaderCells
  readonly minColumnWidth: number
  readonly onColumnResize?: (key: string, width: number) => void
}

type Gesture = { readonly key: string; readonly startX: number; readonly startWidth: number; readonly width: number }

/** Follows a resize by pointer or key. The widths are the table's own until the caller, if it takes them, gives them back. */
export function useColumnResize<Row>(columns: readonly TableColumn<Row>[], options: ResizeOptions) {
  const { headerCells, minColumnWidth, onColumnResize } = options
  const [widths, setWidths] = useState<ColumnWidths>({})
  const gesture = useRef<Gesture | null>(null)

  /** From now on every column has a width in pixels, so that the others stay while one is resized. */
  function fixedWidths(): ColumnWidths {
    const measured = columns.map(({ key }) => {
      const cellWidth = Math.round(headerCells.get(key)?.getBoundingClientRect().width ?? 0)
      return [key, widths[key] ?? (cellWidth || minColumnWidth)] as const
    })
    return Object.fromEntries(measured)
  }

  function show(all: ColumnWidths, next: Gesture) {
    gesture.current = next
    setWidths({ ...all, [next.key]: next.width })
  }

  function startResize(key: string, event: PointerEvent<HTMLElement>) {
    if (event.button !== 0) return
    event.preventDefault()
    event.stopPropagation()
    try {
      event.currentTarget.setPointerCapture?.(event.pointerId)
    } catch (error) {
      // The resize goes on, as long as the pointer stays on the handle.
      console.warn('table.resize_capture_failed', { error: errorName(error) })
    }
    const all = fixedWidths()
    const width = all[key] ?? minColumnWidth
    show(all, { key, startX: event.clientX, startWidth: width, width })
  }

  function moveResize({ clientX }: PointerEvent<HTMLElement>) {
    const { current } = gesture
    if (!current) return
    const width = Math.max(minColumnWidth, current.startWidth + clientX - current.startX)
    show(widths, { ...current, width })
  }

  function endResize({ currentTarget, pointerId }: PointerEvent<HTMLElement>) {
    if (currentTarget.hasPointerCapture?.(pointerId)) currentTarget.releasePointerCapture(pointerId)
    const { current } = gesture
    if (!current) return
    gesture.current = null
    report(current.key, current.width)
  }

  function report(key: string, width: number) {
    if (!onColumnResize) return
    setWidths({})
    onColumnResize(key, width)
  }

  /** By the arrow keys on the handle. */
  function stepResize(key: string, byPx: number) {
    const all = fixedWidths()
    const width = Math.max(minColumnWidth, (all[key] ?? minColumnWidth) + byPx)
    setWidths({ ...all, [key]: width })
    report(key, width)
  }

  return { widths, startResize, moveResize, endResize, stepResize }
}

export const widthInForce = <Row>(column: TableColumn<Row>, widths: ColumnWidths): number | null =>
  widths[column.key] ?? widthPx(column)

/** The least width of the table. Undefined unless the filler has one and all columns have theirs in pixels. */
export function tableFloorPx<Row>(
  columns: readonly TableColumn<Row>[],
  widths: ColumnWidths,
  selectable: boolean,
  trailingTrackMinPx: number | undefined,
): number | undefined {
  if (trailingTrackMinPx === undefined) return undefined
  let floor = trailingTrackMinPx + (selectable ? SELECT_COLUMN_PX : 0)
  for (const column of columns) {
    const width = widthInForce(column, widths)
    if (width === null) return undefined
    floor += width
  }
  return floor
}
