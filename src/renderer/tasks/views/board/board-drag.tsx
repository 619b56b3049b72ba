// Finds out what a drag on the board asks for, and hands that to the moves.
import {
  type Announcements,
  DndContext,
  type DragEndEvent,
  type DragMoveEvent,
  type DragStartEvent,
  type UniqueIdentifier,
  useDroppable,
} from '@dnd-kit/core'
import { useSortable } from '@dnd-kit/sortable'
import { CSS } from '@dnd-kit/utilities'
import { createContext, type ReactNode, useContext, useMemo, useRef, useState } from 'react'
import type { Task, TaskList } from '../../../../bridge/tasks/task'
import type { BoardColumn } from '../../../../bridge/tasks/task-view'
import { MovingCopy } from '../../../shared/drag/moving-copy'
import { AUTO_SCROLL } from '../../../shared/drag/use-drag-sensors'
import { BOARD_DRAG_COPY } from '../../drag/drag-copy'
import { type CardLanding, dropAnnouncement, dropPlace, targetAnnouncement } from '../../edits/drop-place'
import { useTreeDrop } from '../../tree/task-drop'
import type { TaskMoves } from '../task-moves'
import { cardDragId, columnDropId, columnKeyOf, taskIdOf, useBoardDragSensors } from './use-board-drag-sensors'

/**
 * Timing for cards that slide aside to open a gap in their column.
 */
const MAKE_ROOM = { duration: 200, easing: 'var(--ease)' }

/** `order` has the ids of its column at the pickup, `tasks` all that travel. */
type Held = {
  readonly task: Task
  /**
   * The column at the pickup. Columns compare their own key with it to tell whether the card comes
   * from elsewhere.
   */
  readonly columnKey: string
  readonly order: readonly string[]
  readonly tasks: readonly Task[]
}

/**
 * Null while nothing is dragged. Columns read it to decide whether they can take the held card.
 */
const HeldContext = createContext<Held | null>(null)

type BoardDragProps = {
  /** Those that show, in their order. */
  readonly columns: readonly BoardColumn[]
  readonly moves: TaskMoves
  /** Gives the tasks that travel with a picked-up card, itself among them. */
  readonly carried: (task: Task) => readonly Task[]
  readonly onPickUp: (taskId: string) => void
  readonly renderCopy: (task: Task, others: number) => ReactNode
  readonly children: ReactNode
}

/**
 * Follows one drag from pickup to drop. The start records the held card and what travels with it,
 * moves are passed to the tree, and the end asks for one change at most: a move to the list chosen
 * in the tree, or else a landing on the board. The drop is worked out against the columns of the
 * latest render, while `held` keeps the order as it was at the pickup.
 */
export function BoardDrag({ columns, moves, carried, onPickUp, renderCopy, children }: BoardDragProps) {
  const [held, setHeld] = useState<Held | null>(null)
  const { sensors, pointer, collisionDetection, begin, clear } = useBoardDragSensors(columns)
  const treeDrop = useTreeDrop()
  // For the drop's announcement. The kit hands it `over`, which is a render behind after quick keys.
  const droppedOn = useRef<UniqueIdentifier>(undefined)

  function onDragStart({ active, activatorEvent }: DragStartEvent) {
    const card = findCard(columns, taskIdOf(active.id))
    // The card may have gone since it was rendered. Then nothing is held and the later handlers do
    // nothing for it.
    if (!card) return
    const { task, column } = card
    const tasks = carried(task)
    setHeld({ task, tasks, columnKey: column.status.key, order: idsOf(column) })
    // The second argument is true for a drag begun with a key, which has no pointer to follow.
    begin({ taskId: task.id, columnKey: column.status.key }, activatorEvent.type === 'keydown')
    onPickUp(task.id)
    moves.onDragging(tasks.length)
  }

  function onDragMove({ activatorEvent }: DragMoveEvent) {
    // Only a pointer can reach the tree, so keyboard drags stay on the board.
    if (held && activatorEvent.type === 'pointerdown') treeDrop?.track(pointer(), held.tasks.length)
  }

  function onDragEnd({ collisions }: DragEndEvent) {
    // Read before `end()`, which ends the tree's drag as well.
    const list = treeDrop?.current()
    // The first collision is the best match. It goes into a ref, so that the announcement can read
    // it without waiting for a render.
    droppedOn.current = collisions?.[0]?.id
    end()
    // Still the card of this drag: `setHeld(null)` in `end()` takes effect with the next render.
    if (!held) return
    const { tasks } = held
    if (list) {
      // A drop on the list that all the tasks are in already does nothing. If just one comes from
      // another list, the whole group is handed over.
      if (tasks.some(({ listId }) => listId !== list.listId)) moves.onMoveToList(tasks, list.listId, list.name)
      return
    }
    // A list in the tree has had precedence up to here; from now on the drop concerns the board.
    const landing = landingOf(columns, held, droppedOn.current)
    if (!landing?.to) return
    const { from, to, place } = landing
    // Several cards move together, with or without a place. A single card dropped on a card of its
    // column gets a place, and on another column a new status. Dropped on its own column but on no
    // card, it has neither, and nothing happens.
    if (tasks.length > 1) moves.onMoveMany(tasks, to, place)
    else if (place) moves.onPlace(held.task.id, place)
    else if (to !== from) moves.onMove(held.task.id, to.status)
  }

  // Also handles a cancelled drag, so both ways out leave the same state. The 0 tells the moves
  // that nothing is being dragged any more.
  function end() {
    setHeld(null)
    clear()
    treeDrop?.end()
    moves.onDragging(0)
  }

  return (
    <DndContext
      {...{ sensors, collisionDetection, onDragStart, onDragMove, onDragEnd }}
      onDragCancel={end}
      autoScroll={AUTO_SCROLL}
      accessibility={{
        container: document.body,
        announcements: announcementsOf(columns, held, () => droppedOn.current),
        screenReaderInstructions: { draggable: BOARD_DRAG_COPY.instructions },
      }}
    >
      <HeldContext value={held}>{children}</HeldContext>
      <MovingCopy>{held && renderCopy(held.task, held.tasks.length - 1)}</MovingCopy>
    </DndContext>
  )
}

export type CardDrag = ReturnType<typeof useBoardCardDrag>['drag']

/** A card that can't be dragged still takes drops. `drag` keeps its identity while other cards move. */
export function useBoardCardDrag(taskId: string, disabled: boolean) {
  const { setNodeRef, setActivatorNodeRef, attributes, listeners, transform, transition, isDragging } = useSortable({
    id: cardDragId(taskId),
    disabled: { draggable: disabled, droppable: false },
    transition: MAKE_ROOM,
  })
  // Leaves out `transform` and `transition`, which change as cards make room. With them in it, the
  // memoised card inside would render at each shift.
  const drag = useMemo(
    () => ({ listeners, handle: { ...attributes, ref: setActivatorNodeRef } }),
    [listeners, attributes, setActivatorNodeRef],
  )
  // `CSS.Translate` drops the scaling that the kit adds for cards of unequal height, which would
  // stretch their text.
  return { setNodeRef, style: { transform: CSS.Translate.toString(transform), transition }, isDragging, drag }
}

/** `isTarget`: a card of another column is over it. `refuses`: the held card's list doesn't have this status. */
export function useBoardColumnDrop(columnKey: string, lists: readonly TaskList[]) {
  const held = useContext(HeldContext)
  // The card's own column is never foreign, so it neither refuses the card nor lights up as a
  // target.
  const isForeign = held !== null && held.columnKey !== columnKey
  const refuses = isForeign && !canLand(held.task, columnKey, lists)
  // A refusing column is disabled as a drop target, so the kit doesn't report the card as over it.
  const { setNodeRef, isOver } = useDroppable({ id: columnDropId(columnKey), disabled: refuses })
  return { setNodeRef, refuses, isTarget: isForeign && isOver }
}

/** For a task of a list that the board doesn't have, the platform decides. */
function canLand({ listId }: Task, statusKey: string, lists: readonly TaskList[]): boolean {
  // A status is matched by key: a card whose list has no such status can't land in that column.
  const list = lists.find(({ id }) => id === listId)
  return !list || list.statuses.some(({ key }) => key === statusKey)
}

const idsOf = ({ tasks }: BoardColumn) => tasks.map(({ id }) => id)
const titleOf = (task: Task | undefined) => task?.title || BOARD_DRAG_COPY.untitled

/**
 * Searches the loaded cards only. A null id matches none and gives null.
 */
function findCard(columns: readonly BoardColumn[], taskId: string | null) {
  for (const column of columns) {
    const task = column.tasks.find(({ id }) => id === taskId)
    if (task) return { task, column }
  }
  return null
}

/** Judged against the columns as they are now, which a read may have changed. Null when the held card is gone. */
function landingOf(columns: readonly BoardColumn[], held: Held, overId: UniqueIdentifier | undefined) {
  // The held card may have changed column during the drag, so its present one is looked up afresh
  // instead of trusting `held.columnKey`.
  const from = findCard(columns, held.task.id)?.column
  if (!from) return null
  const overTaskId = taskIdOf(overId)
  // Not over a card, so the target is a column as a whole and there is no place in it. With no
  // target, or an unknown one, `to` is undefined, which the drop takes as nothing to do.
  if (overTaskId === null) {
    return { from, to: columns.find(({ status }) => status.key === columnKeyOf(overId)), place: null, next: undefined }
  }
  // A card as target always means a place in the held card's own column, hence `to: from`. Both
  // the order at the pickup and the present one go in, since a read may have made them differ.
  const place = dropPlace(held.order, idsOf(from), held.task.id, overTaskId)
  return { from, to: from, place, next: from.tasks.find(({ id }) => id === overTaskId) }
}

/**
 * Built again on each render, so the spoken text uses the present columns and held card.
 */
function announcementsOf(
  columns: readonly BoardColumn[],
  held: Held | null,
  droppedOn: () => UniqueIdentifier | undefined,
): Announcements {
  // Falls back to the key for a column that isn't shown or has an empty label.
  const nameOf = (key: string) => columns.find(({ status }) => status.key === key)?.status.label || key

  // Uses the same `landingOf` as the drop, so what is spoken and what is done come from one
  // judgement. Without a landing it returns undefined and nothing is said.
  function spoken(announce: typeof dropAnnouncement, overId: UniqueIdentifier | undefined) {
    const landing = held && landingOf(columns, held, overId)
    if (!landing) return
    const { from, to, place, next } = landing
    // A place with a `beforeId` is spoken as above the card that was hit, any other as below it. A
    // null place is passed on as null, for a landing on a column as a whole.
    const card: CardLanding = {
      title: titleOf(held.task),
      fromColumnKey: from.status.key,
      overColumnKey: to?.status.key ?? null,
      place: place && { side: 'beforeId' in place ? 'above' : 'below', next: titleOf(next) },
    }
    return announce(card, nameOf)
  }

  return {
    onDragStart: ({ active }) => BOARD_DRAG_COPY.pickedUp(titleOf(findCard(columns, taskIdOf(active.id))?.task)),
    onDragOver: ({ over }) => spoken(targetAnnouncement, over?.id),
    // Reads the ref that `onDragEnd` has filled, so that handler has to run first.
    onDragEnd: () => spoken(dropAnnouncement, droppedOn()),
    onDragCancel: () => BOARD_DRAG_COPY.cancelled(titleOf(held?.task)),
  }
}
