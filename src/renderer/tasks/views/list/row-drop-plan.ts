import type { Task, TaskList, TaskStatus } from '../../../../bridge/tasks/task'
import type { ReorderRequest } from '../../../../bridge/tasks/task-bulk'
import type { NeighbourPlace } from '../../../../bridge/tasks/task-change'
import type { ListLayout } from '../../controls/list-layout'
import { ROW_DRAG_COPY } from '../../drag/drag-copy'
import { anchorOf, inserted, type TaskPlacement } from '../../edits/placed'
import type { MoveTarget } from '../../selection/create-bulk-moves'

export type RowSide = 'above' | 'below'

type RowDropTarget = {
  readonly list: TaskList
  /** Null outside a group of a status. */
  readonly groupStatus: TaskStatus | null
  /** Null for a drop on the section itself. */
  readonly over: { readonly taskId: string; readonly side: RowSide } | null
  /** The tasks of the section that the rows were picked up from, if it is this one. They may belong to another list. */
  readonly standing?: readonly Task[]
}

type RowDropPlan =
  | { readonly kind: 'none' }
  | { readonly kind: 'refused'; readonly message: string }
  | { readonly kind: 'reorder'; readonly task: Task; readonly request: ReorderRequest; readonly show: TaskPlacement }
  | { readonly kind: 'move'; readonly target: MoveTarget; readonly destination: string; readonly show: TaskPlacement }

const NONE: RowDropPlan = { kind: 'none' }

/** What a drop of rows asks for. `order` has the top-level tasks of the target's section, as they are shown. */
export function rowDropPlan(
  dragged: readonly Task[],
  { list, groupStatus, over, standing = [] }: RowDropTarget,
  order: readonly Task[],
  { sort, group }: Pick<ListLayout, 'sort' | 'group'>,
): RowDropPlan {
  const [task] = dragged
  const ids = dragged.map(({ id }) => id)
  if (!task || (over && ids.includes(over.taskId))) return NONE

  const isSameList = dragged.every(({ id, listId }) => listId === list.id || standing.some((task) => task.id === id))
  const isPlaceable = sort === null && (group === 'none' || group === 'status')
  const newStatus = groupStatus && dragged.some(({ status }) => status.key !== groupStatus.key) ? groupStatus.key : null
  const at = over && isPlaceable ? placeBeside(over.taskId, over.side) : null
  const newOrder = afterDrop(order, dragged, at)

  if (isSameList && newStatus === null) {
    if (!over) return NONE
    if (!isPlaceable) return { kind: 'refused', message: ROW_DRAG_COPY.sortedOff }
    if (newOrder.every(({ id }, index) => id === order[index]?.id)) return NONE
  }

  const show: TaskPlacement = { ids, listId: isSameList ? null : list.id, status: groupStatus, at }
  if (dragged.length === 1 && isSameList) {
    const listId = task.listId ?? list.id
    const request = groupStatus ? { listId, status: groupStatus.key, ...at } : flatRequest(listId, newOrder, task)
    return { kind: 'reorder', task, request, show }
  }

  // A list that the move names becomes the home of all. Some may only stand in this one, and live in another.
  const hasGuests = dragged.some(({ id, listId }) => listId !== list.id && standing.some((task) => task.id === id))
  const status = newStatus ?? (hasGuests ? (groupStatus?.key ?? null) : null)
  const namesList = !isSameList || status === null
  if (namesList && hasGuests) return { kind: 'refused', message: ROW_DRAG_COPY.homesDiffer }
  const target = { ...(namesList && { listId: list.id }), ...(status !== null && { status }) }
  return { kind: 'move', target, destination: isSameList && groupStatus ? groupStatus.label : list.name, show }
}

function placeBeside(taskId: string, side: RowSide): NeighbourPlace {
  return side === 'above' ? { beforeId: taskId } : { afterId: taskId }
}

/** Unchanged when the anchor isn't in the order, as with a subtask. */
function afterDrop(order: readonly Task[], dragged: readonly Task[], at: NeighbourPlace | null): readonly Task[] {
  const ids = new Set(dragged.map(({ id }) => id))
  const staying = order.filter(({ id }) => !ids.has(id))
  return at && staying.some(({ id }) => id === anchorOf(at)) ? inserted(staying, dragged, at) : order
}

function flatRequest(listId: string, newOrder: readonly Task[], task: Task): ReorderRequest {
  const index = newOrder.indexOf(task)
  const [above, below] = [newOrder[index - 1], newOrder[index + 1]]
  return {
    listId,
    placement: 'flat',
    ...(above && { aboveId: above.id }),
    ...(below && { belowId: below.id }),
  }
}
