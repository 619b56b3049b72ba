// Moves bars between the cells of the grid, by pointer, touch and keyboard.
import {
  type Announcements,
  type CollisionDetection,
  DndContext,
  type DragStartEvent,
  type KeyboardCoordinateGetter,
  useDndContext,
  useDraggable,
  useDroppable,
} from '@dnd-kit/core'
import {
  createContext,
  type ReactNode,
  type SyntheticEvent,
  useCallback,
  useContext,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { flushSync } from 'react-dom'
import { MovingCopy } from '../../../../renderer/shared/drag/moving-copy'
import {
  AUTO_SCROLL,
  type Point,
  revealTarget,
  useDragSensors,
} from '../../../../renderer/shared/drag/use-drag-sensors'
import { LiveDragGuard } from '../../../data-table/columns/live-drag-guard'
import { weekRangeLabel } from '../model/weeks'
import { isLateTask, type WorkloadTask } from '../model/workload-task'
import { WORKLOAD_DRAG_SAYS, WORKLOAD_REDESIGN_COPY } from '../workload-copy'
import { BarFace, barLook } from './bar-face'
import type { CellDropData, DropCells } from './drop-cells'

/** By the key's code: how many rows and weeks it steps. */
const STEPS: Partial<Record<string, readonly [rows: number, weeks: number]>> = {
  ArrowUp: [-1, 0],
  ArrowDown: [1, 0],
  ArrowLeft: [0, -1],
  ArrowRight: [0, 1],
}

/** A bar, and the id of the cell that it lies in. */
type BarDragData = { readonly task: WorkloadTask; readonly cellId: string }
/**
 * The element is the bar that was pressed; LiftedBar gives it to the kit as the node of its one
 * draggable.
 */
type Carried = BarDragData & { readonly element: HTMLElement }
type LiftEvent = 'onPointerDown' | 'onTouchStart' | 'onKeyDown'
type Drag = {
  readonly task: WorkloadTask
  readonly from: CellDropData
  /** Null in a drag by pointer. */
  keyTarget: CellDropData | null
  /**
   * Stays true once set, so a return to the first cell is announced too.
   */
  hasLeftHome: boolean
  /** What is said at the drop. */
  outcome: string
}

/**
 * The default does nothing, so a bar outside WorkloadV3Drag can still use useBarDrag, but a press
 * on it starts no drag.
 */
const LiftContext = createContext<(name: LiftEvent, event: SyntheticEvent, carried: Carried) => void>(() => {})

type WorkloadDragProps = {
  readonly cells: DropCells
  readonly onMove: (taskId: string, cell: CellDropData, fromWeek: string) => void
  readonly lateDayYmd: string
  /** Changes whenever the cells may have moved. */
  readonly layoutKey: unknown
  readonly children: ReactNode
}

/**
 * The state `held` draws the moving copy and switches the guard. What the callbacks need goes in
 * the ref `latest` instead, because they read and change it between renders.
 */
export function WorkloadV3Drag({ cells, onMove, lateDayYmd, layoutKey, children }: WorkloadDragProps) {
  const [held, setHeld] = useState<WorkloadTask | null>(null)
  // It outlasts the drop, which is announced afterwards.
  const latest = useRef<Drag | null>(null)

  // Steps by whole cells. The result is the top left corner that centres the copy on the new cell:
  // a box at left 200, 150 wide, and a copy 130 wide give x = 200 + 20 / 2 = 210.
  const step: KeyboardCoordinateGetter = (event, { context }) => {
    const drag = latest.current
    const by = STEPS[event.code]
    // A drag by pointer has no keyTarget, so the arrows do nothing in it.
    if (!by || !drag?.keyTarget) return
    event.preventDefault()
    const { row, week } = drag.keyTarget
    // Past an edge there is no such row or week, and the target stays: ArrowUp in row 0 looks up
    // cells[-1], which is undefined.
    drag.keyTarget = cells[row + by[0]]?.[week + by[1]] ?? drag.keyTarget
    const box = revealTarget(context, drag.keyTarget.id)
    const copy = context.collisionRect
    // The target has already changed by now, so a drop still goes to the new cell, even if the
    // copy could not be placed.
    if (!box || !copy) return
    return { x: box.left + (box.width - copy.width) / 2, y: box.top + (box.height - copy.height) / 2 }
  }
  const { sensors, pointer } = useDragSensors(step)

  /** The keyboard's cell, or the one that shows under the pointer. */
  const cellUnderDrop = () => latest.current?.keyTarget ?? cellOf(cellIdAt(pointer()), cells)
  // Passes over the kit's own rectangles. The outlined cell, the announcement and the drop all
  // come from cellUnderDrop, so they agree on the cell.
  const collisionDetection: CollisionDetection = () => {
    const cell = cellUnderDrop()
    return cell ? [{ id: cell.id }] : []
  }

  function onDragStart({ active, activatorEvent }: DragStartEvent) {
    const data = active.data.current as BarDragData | undefined // Nothing else is dragged in here.
    const from = data && cellOf(data.cellId, cells)
    // Cleared first, so that a start without a known cell leaves no earlier drag for the other
    // handlers to act on.
    latest.current = null
    if (!from) return
    // A keyboard drag begins on the bar's own cell, and the arrows step from there.
    const keyTarget = activatorEvent instanceof KeyboardEvent ? from : null
    latest.current = { task: data.task, from, keyTarget, hasLeftHome: false, outcome: '' }
    setHeld(data.task)
  }
  // `latest` is kept on purpose: cellUnderDrop still reads its keyTarget here, and the
  // announcement of the drop reads its outcome.
  function onDragEnd() {
    const drag = latest.current
    setHeld(null)
    if (!drag) return
    const { task, from } = drag
    const cell = cellUnderDrop()
    // A drop outside the cells and one on the first cell both count as staying, and onMove is not
    // called.
    const isMoved = cell !== null && cell.id !== from.id
    drag.outcome = isMoved
      ? WORKLOAD_DRAG_SAYS.moved(task.title, dropCellText(cell))
      : WORKLOAD_DRAG_SAYS.stayed(task.title)
    if (isMoved) onMove(task.id, cell, from.weekStart)
  }

  // Reads the ref, since `held` is already being cleared when a cancel is announced.
  const titleOfHeld = () => latest.current?.task.title ?? ''
  const announcements: Announcements = {
    onDragStart: () => WORKLOAD_DRAG_SAYS.pickedUp(titleOfHeld()),
    onDragOver() {
      const drag = latest.current
      if (!drag) return
      const cell = cellUnderDrop()
      // Until the bar leaves its first cell nothing is returned, so that cell isn't read out
      // straight after the pick-up.
      drag.hasLeftHome ||= cell?.id !== drag.from.id
      if (!drag.hasLeftHome) return
      return WORKLOAD_DRAG_SAYS.over(drag.task.title, cell ? dropCellText(cell) : WORKLOAD_REDESIGN_COPY.notOverACell)
    },
    onDragEnd: () => latest.current?.outcome,
    onDragCancel: () => WORKLOAD_DRAG_SAYS.cancelled(titleOfHeld()),
  }

  return (
    <DndContext
      {...{ sensors, collisionDetection, onDragStart, onDragEnd }}
      onDragCancel={() => setHeld(null)}
      autoScroll={AUTO_SCROLL}
      accessibility={{
        container: document.body,
        restoreFocus: false, // The bars do that themselves.
        announcements,
        screenReaderInstructions: { draggable: WORKLOAD_REDESIGN_COPY.dragInstructions },
      }}
    >
      <LiveDragGuard dragging={held !== null} cursor="grabbing" onSkipped={() => setHeld(null)} />
      <MeasureOnLayout layoutKey={layoutKey} />
      <LiftedBar>{children}</LiftedBar>
      <MovingCopy>
        {held && (
          <div
            data-testid="workload-drag-copy"
            className={barLook(held, isLateTask(held, lateDayYmd), 'w-full shadow-float')}
          >
            <BarFace task={held} />
          </div>
        )}
      </MovingCopy>
    </DndContext>
  )
}

const dropCellText = ({ label, weekStart }: CellDropData) => `${label}, ${weekRangeLabel(weekStart)}`

/**
 * A null id equals no cell's id, so it gives null as well.
 */
const cellOf = (id: string | null, cells: DropCells) => cells.flat().find((cell) => cell.id === id) ?? null

/** Null where something, such as the head of the grid, covers the cells. */
function cellIdAt(point: Point | null): string | null {
  // The topmost element at the point decides. From a bar, closest() climbs to the cell around it.
  const element = point && document.elementFromPoint(point.x, point.y)?.closest('[data-drop-cell]')
  return element?.getAttribute('data-drop-cell') ?? null
}

/**
 * The kit renders each of its draggables at every step of a drag. So there is one alone, which becomes the bar that
 * somebody presses.
 */
function LiftedBar({ children }: { readonly children: ReactNode }) {
  // Not reset after a drag: the last bar stays here until another is lifted.
  const [carried, setCarried] = useState<Carried | null>(null)
  const { setNodeRef, listeners, isDragging } = useDraggable({
    id: carried?.task.id ?? '',
    data: carried ?? {},
    disabled: !carried,
  })
  const latestListeners = useRef(listeners)
  // Runs after every render, without a list of dependencies, so the ref and the kit's node belong
  // to the bar rendered last.
  useLayoutEffect(() => {
    latestListeners.current = listeners
    setNodeRef(carried?.element ?? null)
  })
  // The mark is set by hand on an element that this component doesn't render. The cleanup takes it
  // off when the drag ends, another bar is carried or the component unmounts.
  useLayoutEffect(() => {
    if (!isDragging || !carried) return
    carried.element.setAttribute('data-dragged', '')
    return () => carried.element.removeAttribute('data-dragged')
  }, [isDragging, carried])

  const lift = useCallback((name: LiftEvent, event: SyntheticEvent, next: Carried) => {
    // flushSync finishes the render and its layout effects before the next line. Without it, the
    // listeners called there would still be those of the previous bar, or of the disabled
    // draggable.
    flushSync(() => setCarried(next))
    latestListeners.current?.[name]?.(event)
  }, [])
  return <LiftContext value={lift}>{children}</LiftContext>
}

/** What lets a bar be dragged from its cell. */
export function useBarDrag(task: WorkloadTask, cellId: string | null) {
  const lift = useContext(LiftContext)
  // The handlers keep their identity while the task, the cell and lift do, so they alone give a
  // bar no reason to render again.
  return useMemo(() => {
    // A bar shown outside the grid has no cell to leave, so it gets no handlers.
    if (cellId === null) return {}
    const on = (name: LiftEvent) => (event: SyntheticEvent<HTMLElement>) =>
      lift(name, event, { task, cellId, element: event.currentTarget })
    return {
      onPointerDown: on('onPointerDown'),
      onTouchStart: on('onTouchStart'),
      onKeyDown(event: React.KeyboardEvent<HTMLElement>) {
        // Only Space lifts a bar; Enter and other keys don't reach the kit from here.
        if (event.code === 'Space') on('onKeyDown')(event)
      },
    }
  }, [lift, task, cellId])
}

/**
 * One id serves twice: the kit knows the cell by it, and cellIdAt reads it from the attribute.
 * Both results must go on the same element.
 */
export function useCellDrop({ id }: CellDropData) {
  const { setNodeRef, isOver } = useDroppable({ id })
  return { setNodeRef, isOver, 'data-drop-cell': id }
}

/** Saves that end during a drag can move the cells. */
function MeasureOnLayout({ layoutKey }: { readonly layoutKey: unknown }) {
  const { active, droppableContainers, measureDroppableContainers } = useDndContext()
  const measured = useRef(layoutKey)
  useLayoutEffect(() => {
    // The first key is already in the ref, so mounting measures nothing. A key that changes
    // between drags is noted without measuring.
    if (measured.current === layoutKey) return
    measured.current = layoutKey
    if (active) measureDroppableContainers([...droppableContainers.keys()])
  }, [layoutKey, active, droppableContainers, measureDroppableContainers])
  return null
}
