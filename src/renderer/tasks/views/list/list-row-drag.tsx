// Runs the drag of list rows: it follows the pointer or the arrow keys, and says where the rows were dropped.
import {
  type Announcements,
  DndContext,
  type DragMoveEvent,
  type DragStartEvent,
  type KeyboardCoordinateGetter,
  useDraggable,
  useDroppable,
} from '@dnd-kit/core'
import { createContext, type ReactNode, useCallback, useContext, useMemo, useRef, useState } from 'react'
import type { Task } from '../../../../bridge/tasks/task'
import { cx } from '../../../shared/cx'
import { MovingCopy, OthersBadge } from '../../../shared/drag/moving-copy'
import { AUTO_SCROLL, revealTarget, underPointer, useDragSensors } from '../../../shared/drag/use-drag-sensors'
import { ROW_DRAG_COPY } from '../../drag/drag-copy'
import { useIsOverTree, useTreeDrop } from '../../tree/task-drop'
import type { RowSide } from './row-drop-plan'

/**
 * The row reached lies `by` places further on, and the drop goes to its far side as seen from the
 * start. Keys that aren't listed are ignored by `step`.
 */
const KEY_STEPS: Readonly<Record<string, { readonly by: number; readonly side: RowSide }>> = {
  ArrowDown: { by: 1, side: 'below' },
  ArrowUp: { by: -1, side: 'above' },
}

type RowTarget = { readonly kind: 'row'; readonly itemKey: string; readonly side: RowSide }
type SectionTarget = { readonly kind: 'section'; readonly listId: string }
/**
 * The tree is a drop point but no live target, because the tree's own drop state keeps track of it
 * until the release.
 */
export type RowDropPoint =
  RowTarget | SectionTarget | { readonly kind: 'tree'; readonly listId: string; readonly name: string }

/**
 * `tasks` is settled at the start and stays the same for the whole drag. `target` is null before
 * the first move and over anything that takes no rows.
 */
type LiveDrag = {
  readonly itemKey: string
  readonly tasks: readonly Task[]
  readonly byKeyboard: boolean
  readonly target: RowTarget | SectionTarget | null
}

const LiveDragContext = createContext<LiveDrag | null>(null)
/**
 * Gives the target an id of its own beside the draggable's, which is the bare key. `step` uses it
 * to find a row's target.
 */
const rowDropId = (itemKey: string) => `drop:${itemKey}`

type ListRowDragProps = {
  /** Gives the keys of all rows, in order. */
  readonly rowKeys: () => readonly string[]
  readonly carried: (itemKey: string) => readonly Task[]
  readonly onDrop: (tasks: readonly Task[], point: RowDropPoint, pickedKey: string) => void
  /** With null and 0 at the end. */
  readonly onDragging: (itemKey: string | null, count: number) => void
  readonly children: ReactNode
}

export function ListRowDrag({ rowKeys, carried, onDrop, onDragging, children }: ListRowDragProps) {
  const [live, setLive] = useState<LiveDrag | null>(null)
  /** Ahead of the state, so that a release or a key finds what the last move has set. */
  const now = useRef(live)
  /** For the announcement, which the kit asks for after the drag has ended. */
  const ended = useRef({ title: '', hasLanded: false })
  const treeDrop = useTreeDrop()

  // The single place that writes the ref and the state, so the two can't drift apart.
  function show(next: LiveDrag | null) {
    now.current = next
    setLive(next)
  }
  // Every move builds a new target object, so the comparison is by content. Without it each
  // pointer move would render all rows that read the context. After the drag has ended there is
  // nothing to update.
  function follow(target: LiveDrag['target']) {
    if (now.current && JSON.stringify(target) !== JSON.stringify(now.current.target)) show({ ...now.current, target })
  }

  const step: KeyboardCoordinateGetter = (event, { context, currentCoordinates: { x } }) => {
    const keyStep = KEY_STEPS[event.code]
    if (!keyStep || !now.current) return
    event.preventDefault()
    const { target, itemKey: pickedKey } = now.current
    const keys = rowKeys()
    const fromKey = target?.kind === 'row' ? target.itemKey : pickedKey
    // Steps from the last target, or from the picked row at first. With rows a, b, c and b picked,
    // the down arrow gives index 1 + 1, so c with side 'below'. Pressed again, it finds nothing at
    // index 3 and stays at c.
    const itemKey = keys[keys.indexOf(fromKey) + keyStep.by] ?? fromKey
    // Without a box for that row the key has no effect, and the earlier target stays.
    const box = revealTarget(context, rowDropId(itemKey))
    if (!box) return
    follow({ kind: 'row', itemKey, side: keyStep.side })
    // Keeping `x` makes the copy move straight up and down.
    return { x, y: box.top }
  }
  const { sensors, pointer } = useDragSensors(step)

  function onDragStart({ active, activatorEvent }: DragStartEvent) {
    const itemKey = String(active.id)
    const tasks = carried(itemKey)
    show({ itemKey, tasks, byKeyboard: activatorEvent.type === 'keydown', target: null })
    onDragging(itemKey, tasks.length)
  }

  // Also runs for drag-over events. Without a pointer position it returns early, which leaves a
  // target set by `step` untouched.
  function onDragMove({ collisions }: DragMoveEvent) {
    const point = pointer()
    if (!now.current || !point) return
    // The tree comes first: while it takes the pointer, the list's collisions are ignored and the
    // target in the list is cleared.
    const zone = treeDrop?.track(point, now.current.tasks.length)
      ? undefined
      : collisions?.[0]?.data?.droppableContainer
    // Rows register an `itemKey` as their data, section heads and feet a `listId`. The absence of
    // the first therefore means a section or nothing.
    const { itemKey, listId } = zone?.data.current ?? {}
    if (!itemKey) return follow(listId ? { kind: 'section', listId } : null)
    // Measured at this moment, because scrolling may have moved the row. With top 200 and height
    // 40 the middle is at 220, so a pointer at 219 means 'above' and one at 220 'below'.
    const { top, height } = zone.node.current.getBoundingClientRect()
    follow({ kind: 'row', itemKey, side: point.y < top + height / 2 ? 'above' : 'below' })
  }

  // Everything is read before `end`, which clears both the tree's state and `now`. A list in the
  // tree wins over a target among the rows. `onDrop` runs last, when the drag is already over for
  // everyone who listens to `onDragging`.
  function onDragEnd() {
    const list = treeDrop?.current()
    const { tasks = [], target = null, itemKey = '' } = now.current ?? {}
    const point: RowDropPoint | null = list ? { kind: 'tree', ...list } : target
    end(point !== null)
    if (point) onDrop(tasks, point, itemKey)
  }

  // Ends a drop and a cancelled drag alike. The title has to be kept before `show(null)`, since
  // the announcement would find no tasks afterwards.
  function end(hasLanded: boolean) {
    ended.current = { title: titleOf(now.current?.tasks ?? []), hasLanded }
    treeDrop?.end()
    onDragging(null, 0)
    show(null)
  }

  // A drop that landed is told by its outcome.
  const announcements: Announcements = {
    // Reads the ref because the state set at the start may not have been rendered yet.
    onDragStart: () => ROW_DRAG_COPY.pickedUp(titleOf(now.current?.tasks ?? [])),
    onDragOver: () => undefined,
    onDragEnd: () => (ended.current.hasLanded ? undefined : ROW_DRAG_COPY.notMoved(ended.current.title)),
    onDragCancel: () => ROW_DRAG_COPY.cancelled(ended.current.title),
  }

  return (
    <DndContext
      {...{ sensors, onDragStart, onDragMove, onDragEnd }}
      collisionDetection={underPointer}
      onDragOver={onDragMove} // Scrolling brings another row under a pointer that rests.
      onDragCancel={() => end(false)}
      autoScroll={AUTO_SCROLL}
      accessibility={{
        container: document.body,
        announcements,
        screenReaderInstructions: { draggable: ROW_DRAG_COPY.instructions },
      }}
    >
      <LiveDragContext value={live}>{children}</LiveDragContext>
      <MovingCopy>{live && <RowCopy {...live} />}</MovingCopy>
    </DndContext>
  )
}

export type RowDrag = ReturnType<typeof useRowDrag>

/** A row's part in a drag. It changes only for the rows that look different. `line` is where the rows would land. */
export function useRowDrag(itemKey: string, taskId: string, disabled: boolean) {
  const { attributes, listeners, setNodeRef, setActivatorNodeRef } = useDraggable({ id: itemKey, disabled })
  // `disabled` isn't passed on, so a row that can't be dragged still takes a place as a target.
  const { setNodeRef: setDropRef } = useDroppable({ id: rowDropId(itemKey), data: { itemKey } })
  const ref = useCallback(
    (handle: HTMLElement | null) => {
      // The handle is both the node being dragged and the one that starts the drag. `setDropRef`
      // is given out separately, so the target can be a larger element.
      setNodeRef(handle)
      setActivatorNodeRef(handle)
    },
    [setNodeRef, setActivatorNodeRef],
  )

  const live = useContext(LiveDragContext)
  const carried = live?.tasks.some(({ id }) => id === taskId) ?? false
  // A carried row shows no line, though it can still be the target. The others show one on the
  // side where the rows would land.
  const line = !carried && live?.target?.kind === 'row' && live.target.itemKey === itemKey ? live.target.side : null
  return useMemo(
    () => ({ setDropRef, grip: { ...attributes, ...listeners, ref }, carried, line }),
    [setDropRef, attributes, listeners, ref, carried, line],
  )
}

type SectionDropProps = { readonly itemKey: string; readonly listId: string; readonly children: ReactNode }

/** A section's head or foot. It takes rows of other lists. */
export function SectionDrop({ itemKey, listId, children }: SectionDropProps) {
  // The key merely tells the targets apart. Head and foot of a section share the list id, so both
  // light up whichever of them the pointer is over.
  const { setNodeRef } = useDroppable({ id: rowDropId(itemKey), data: { listId } })
  const live = useContext(LiveDragContext)
  const isOver = live?.target?.kind === 'section' && live.target.listId === listId
  // One task from another list is enough. If all of them are already in this list, the section
  // stays the target but isn't marked.
  const isTarget = isOver && live.tasks.some((task) => task.listId !== listId)
  return (
    <div ref={setNodeRef} className={cx('h-full', isTarget && 'bg-selected inset-ring-2 inset-ring-accent')}>
      {children}
    </div>
  )
}

/**
 * Several tasks are told by their number. An empty title, or no task at all, gives the untitled
 * text.
 */
function titleOf(tasks: readonly Task[]): string {
  return tasks.length > 1 ? ROW_DRAG_COPY.taskCount(tasks.length) : tasks[0]?.title || ROW_DRAG_COPY.untitled
}

/** It hangs beside the pointer, so that the target can be read. A keyboard drag has it past the titles' beginnings. */
function RowCopy({ tasks, byKeyboard }: LiveDrag) {
  // The copy names the first task, and the badge counts the rest: three carried tasks give 2.
  const isOverTree = useIsOverTree()
  return (
    <div
      className={cx(
        'relative w-max max-w-72 rounded-card border border-border bg-elevated px-3 py-1.5 shadow-float',
        byKeyboard ? 'mt-1 ml-80' : 'mt-6 ml-5',
        isOverTree && 'invisible', // It would cover the list's tip.
      )}
    >
      <p dir="auto" className="truncate">
        {tasks[0]?.title || ROW_DRAG_COPY.untitled}
      </p>
      <OthersBadge others={tasks.length - 1} />
    </div>
  )
}
