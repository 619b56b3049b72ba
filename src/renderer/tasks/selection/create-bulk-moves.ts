/*
 * Moves tasks with one request, and shows them at their new place or hides them until the answer
 * settles it. A refused move or reorder goes through one shared step that gives the message and
 * reads the view again where it may be out of date. One that was made offers an undo, which
 * restores each task's earlier list, status and position.
 */
import type { Task } from '../../../bridge/tasks/task'
import { type ReorderRequest, TASK_BULK_MAX, type TaskPosition } from '../../../bridge/tasks/task-bulk'
import type { NeighbourPlace } from '../../../bridge/tasks/task-change'
import { beginUndoableChange } from '../../shared/undo-offers'
import { ROW_DRAG_COPY } from '../drag/drag-copy'
import type { TaskPlacement } from '../edits/placed'
import { logged, mayBeDone } from '../edits/save-failure'
import { bulkMoveFailure, reorderFailure } from './bulk-failure'
import type { BulkDeps } from './bulk-options'
import { SELECTION_COPY } from './selection-copy'

/** The refusals which mean that the view no longer shows how things are. */
const OUT_OF_DATE = new Set(['partial', 'out-of-date', 'not-found', 'invalid-status'])

/** The new list, the new status key, or both. */
export type MoveTarget = { readonly listId?: string; readonly status?: string }
/** Without `show`, the tasks are hidden until a read. */
type MoveOptions = { readonly at?: NeighbourPlace | null; readonly show?: TaskPlacement }
/**
 * A bulk move takes these from the server's answer; a reorder builds its one entry from the task
 * it was given.
 */
type Moved = readonly { readonly id: string; readonly previous: TaskPosition }[]

/** Moves tasks to another list, status or place, and offers to put them back. A move answers whether it was made. */
export function createBulkMoves({ now, onUnavailable }: BulkDeps) {
  /** `destination` names the target in the message. */
  async function move(ids: readonly string[], target: MoveTarget, destination: string, { at, show }: MoveOptions = {}) {
    // Too many tasks give a message, none at all gives just false. Neither sends a request.
    if (ids.length > TASK_BULK_MAX) now().say(SELECTION_COPY.tooMany)
    if (ids.length === 0 || ids.length > TASK_BULK_MAX) return false

    // Must be read before `showMoved`, because hidden tasks drop out of the selection.
    const tickedIds = now().selected.map(({ id }) => id)
    const isNewest = beginUndoableChange()
    const settle = showMoved(ids, show)
    // `at` may be null or undefined; spreading either adds no field to the request.
    const answer = await vemra.tasks.bulkMove({ ids, target, ...at }).catch(logged('tasks.bulk_move_failed'))
    if (answer.status !== 'ok') {
      settle([])
      // Only tasks that were both ticked and part of the move are ticked again: with a and b
      // ticked and a move of b and c, that is b.
      now().select(tickedIds.filter((id) => ids.includes(id))) // Hiding unticked them, and the message says to try again.
      return refused(answer, bulkMoveFailure(answer, ids.length, now().surface))
    }
    const movedIds = answer.moved.map(({ id }) => id)
    settle(movedIds)
    // Skipped only for a placement that names no list.
    if (!show || show.listId) now().work.drop(movedIds)
    now().work.reload()
    offerPutBack(SELECTION_COPY.moved(movedIds.length, destination), answer.moved, isNewest)
    return true
  }

  // The place to go back to is read from `task` as it was passed in, so it must be the task from
  // before the move.
  async function reorder(task: Task, request: ReorderRequest, show: TaskPlacement) {
    const isNewest = beginUndoableChange()
    const settle = now().work.placed.place(show)
    const answer = await vemra.tasks.reorder(task.id, request).catch(logged('tasks.reorder_failed'))
    settle(answer.status === 'ok')
    if (answer.status !== 'ok') return refused(answer, reorderFailure(answer))
    now().work.reload()
    const { id, title, listId, status, position } = task
    // A task without a list gets no undo, as there is no list to restore it to.
    if (listId !== null) {
      const previous = { listId, status: status.key, position }
      const keepsStatus = !('status' in request) || request.status === status.key
      offerPutBack(ROW_DRAG_COPY.reordered(title || ROW_DRAG_COPY.untitled), [{ id, previous }], isNewest, keepsStatus)
    }
    return true
  }

  // Gives both ways of showing the same kind of settle function, which takes the moved ids. A
  // placement is settled as a whole, so there an empty array means refused.
  function showMoved(ids: readonly string[], show: TaskPlacement | undefined) {
    const { hidden, placed } = now().work
    if (!show) return hidden.hide(ids)
    const settle = placed.place(show)
    return (movedIds: readonly string[]) => settle(movedIds.length > 0)
  }

  // Returns false so that the callers can pass it on as their own answer.
  function refused(answer: Parameters<typeof mayBeDone>[0], message: string): false {
    const { status } = answer
    if (status === 'not-available') onUnavailable()
    if (OUT_OF_DATE.has(status) || mayBeDone(answer)) now().work.reload()
    now().say(message)
    return false
  }

  function offerPutBack(message: string, moved: Moved, isNewest: () => boolean, keepsStatus = false) {
    now().work.undo.offerChange({ message, toast: true, undo: () => void putBack(moved, keepsStatus) }, isNewest)
  }

  /** After a move that `keepsStatus`, the tasks also keep a status that somebody has set since. */
  async function putBack(moved: Moved, keepsStatus: boolean) {
    const ids = moved.map(({ id }) => id)
    const settle = now().work.hidden.hide(ids)
    // The spread order matters: a status read just now replaces the one in `previous`. If that
    // read fails, `statusNow` gives false, which spreads to nothing, and the previous status is
    // sent.
    const restore = await Promise.all(
      moved.map(async ({ id, previous }) => ({ id, ...previous, ...(keepsStatus && (await statusNow(id))) })),
    )
    const answer = await vemra.tasks.bulkMove({ restore }).catch(logged('tasks.bulk_move_undo_failed'))
    settle(answer.status === 'ok' ? ids : [])
    if (answer.status === 'ok') now().work.drop(ids)
    else now().say(bulkMoveFailure(answer, ids.length, now().surface, true))
    // Runs after success and failure alike, since the tasks were hidden and only a read shows
    // where they are.
    now().work.reload()
  }

  async function statusNow(taskId: string) {
    const answer = await vemra.tasks.detail(taskId).catch(logged('tasks.status_unread'))
    return answer.status === 'ok' && { status: answer.detail.task.status.key }
  }

  return {
    move,
    reorder,
    // Sends `movable`, not `selected`: with a task and its subtask both ticked, only the task's id
    // goes out.
    moveToList(list: { readonly id: string; readonly name: string }) {
      const ids = now().movable.map(({ id }) => id)
      return move(ids, { listId: list.id }, list.name)
    },
  }
}
