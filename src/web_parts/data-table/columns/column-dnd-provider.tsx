/*
 * Runs the drag of a column from pick-up to drop and reports the result as a pair of keys, without
 * changing the order itself. The start notes the column and its table, which lets the body cells
 * follow by CSS. The sensors and the collision rule share `seat`: arrow keys write it, and
 * collisions and the drop read it before any distance. Drop, cancel and a lost drag end in the
 * same reset.
 */
import {
  DndContext,
  type DragEndEvent,
  type DragOverEvent,
  type DragStartEvent,
  type Modifier,
  TraversalOrder,
} from '@dnd-kit/core'
import { SortableContext } from '@dnd-kit/sortable'
import { GripVertical } from 'lucide-react'
import { type ReactNode, useId, useRef, useState } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { MovingCopy } from '../../../renderer/shared/drag/moving-copy'
import { AUTO_SCROLL } from '../../../renderer/shared/drag/use-drag-sensors'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { useLatest } from '../../../renderer/shared/use-latest'
import { columnName, type TableColumn } from '../table-model'
import { COLUMN_DRAG_COPY } from './column-drag-copy'
import {
  bandCollision,
  columnDragAnnouncements,
  columnSortingStrategy,
  useColumnBodyShift,
  useColumnDragSensors,
} from './column-drag-rules'
import { isWall, movableBand } from './column-order'
import { LiveDragGuard } from './live-drag-guard'

/**
 * Takes the vertical part out of the movement, so the column stays in the header's row.
 */
const onlySideways: Modifier = ({ transform }) => ({ ...transform, y: 0 })
/**
 * With this order the nearest scrolling ancestor is tried first, before those around it.
 */
const SCROLLING = { ...AUTO_SCROLL, order: TraversalOrder.ReversedTreeOrder }

type ColumnDndProviderProps<Row> = {
  readonly columns: readonly TableColumn<Row>[]
  readonly selectable: boolean
  readonly onMoveColumn: (key: string, targetKey: string) => void
  /** The look of the header's labels. */
  readonly labelClassName: string
  /** The header cells. */
  readonly children: ReactNode
}

/** Moves columns by their grips. Only the header cells are rendered during a drag. */
export function ColumnDndProvider<Row>(props: ColumnDndProviderProps<Row>) {
  const { columns, selectable, labelClassName, children } = props
  const scope = useId()
  // The helpers below read columns and callbacks through this, because the columns can change
  // while a drag is under way.
  const latest = useLatest(props)
  const [drag, setDrag] = useState<{ key: string; table: HTMLElement | null } | null>(null)
  /** Where the arrow keys have taken the column. */
  const seat = useRef<string | null>(null)
  // True once the column has been over another one. It lets a return to its own place be
  // announced, while the first moment over itself stays silent.
  const hasLeftHome = useRef(false)
  useColumnBodyShift({ table: drag?.table ?? null, draggedKey: drag?.key ?? null, columns, selectable, scope })

  const indexOf = (key: string) => latest.current.columns.findIndex((column) => column.key === key)
  // The keys a column may trade places with, itself included. For A, a wall W, B and C, the band
  // of B is the slice from 2 to 4: B and C.
  const bandOf = (key: string) => {
    const all = latest.current.columns
    return all.slice(...movableBand(all, indexOf(key))).map((column) => column.key)
  }
  const nameOf = (key: string) => {
    const column = latest.current.columns[indexOf(key)]
    return column ? columnName(column) : key
  }
  const sensors = useColumnDragSensors(bandOf, seat)
  const announcements = columnDragAnnouncements({
    nameOf,
    // A first column, at index 0, is announced as 1.
    positionOf: (key) => indexOf(key) + 1,
    count: () => latest.current.columns.length,
    hasLeftHome: () => hasLeftHome.current,
  })

  function reset() {
    seat.current = null
    hasLeftHome.current = false
    setDrag(null)
  }
  function onDragStart({ active, activatorEvent }: DragStartEvent) {
    const key = String(active.id)
    const { target, type } = activatorEvent
    // A drag by key starts seated on its own column. Null marks a drag by pointer, where the
    // nearest column counts.
    seat.current = type === 'keydown' ? key : null
    hasLeftHome.current = false
    // Without a table around the target the drag still works, but the body cells don't follow it.
    setDrag({ key, table: target instanceof Element ? target.closest('table') : null })
  }
  function onDragOver({ active, over }: DragOverEvent) {
    if (over && over.id !== active.id) hasLeftHome.current = true
  }
  // The seat decides for keys, the first collision for the pointer. Both can be missing, and then
  // nothing moves.
  function onDragEnd({ active, collisions }: DragEndEvent) {
    // After quick keys the kit's `over` lags behind.
    const targetKey = seat.current ?? collisions?.[0]?.id
    // This clears the seat, so it has to come after the target is read.
    reset()
    if (targetKey !== undefined && targetKey !== active.id) {
      latest.current.onMoveColumn(String(active.id), String(targetKey))
    }
  }

  // Walls are left out of the sortable items, so they neither make way nor take a drop.
  return (
    <DndContext
      id={scope}
      {...{ sensors, onDragStart, onDragOver, onDragEnd }}
      onDragCancel={reset}
      modifiers={[onlySideways]}
      collisionDetection={bandCollision(bandOf, seat)}
      autoScroll={SCROLLING}
      accessibility={{
        container: document.body,
        announcements,
        screenReaderInstructions: { draggable: COLUMN_DRAG_COPY.instructions },
      }}
    >
      <LiveDragGuard dragging={drag !== null} cursor="grabbing" onSkipped={reset} />
      <SortableContext
        id={scope}
        items={columns.filter((column) => !isWall(column)).map(({ key }) => key)}
        strategy={columnSortingStrategy}
      >
        {children}
      </SortableContext>
      <MovingCopy>{drag && <ColumnDragChip name={nameOf(drag.key)} labelClassName={labelClassName} />}</MovingCopy>
    </DndContext>
  )
}

/** It fills the box of the header cell that is dragged. */
function ColumnDragChip({ name, labelClassName }: { readonly name: string; readonly labelClassName: string }) {
  return (
    <div
      data-testid="column-drag-overlay"
      className={cx(
        'flex h-full items-center gap-1 rounded-control border border-border bg-elevated px-2 text-primary shadow-float',
        labelClassName,
      )}
    >
      <StripIcon icon={GripVertical} size={14} className="shrink-0" />
      <span dir="auto" className="truncate">
        {name}
      </span>
    </div>
  )
}
