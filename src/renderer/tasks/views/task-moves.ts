import type { Task, TaskStatus } from '../../../bridge/tasks/task'
import type { NeighbourPlace } from '../../../bridge/tasks/task-change'
import type { BoardColumn } from '../../../bridge/tasks/task-view'
import type { TaskEdits } from '../data/use-task-edits'
import { anchorOf } from '../edits/placed'
import type { BulkActions } from '../selection/use-bulk-actions'

export type TaskMoves = ReturnType<typeof taskMoves>

/** What a drag on the board or the calendar can do. `onDragging` hears how many tasks are carried, and 0 at the end. */
export function taskMoves(edits: TaskEdits, bulk: BulkActions, onDragging: (count: number) => void) {
  return {
    onMove: (taskId: string, status: TaskStatus) => edits.save(taskId, { status }),
    onPlace: (taskId: string, place: NeighbourPlace) => edits.save(taskId, { place }),
    onDue: (taskId: string, dueDay: string) => edits.save(taskId, { dueDay }),

    onMoveMany(tasks: readonly Task[], { status }: BoardColumn, place: NeighbourPlace | null) {
      const ids = tasks.map(({ id }) => id)
      // A card that travels along is no place to land beside.
      const at = place && !ids.includes(anchorOf(place)) ? place : null
      if (!at && tasks.every((task) => task.status.key === status.key)) return
      void bulk.move(ids, { status: status.key }, status.label, { at, show: { ids, listId: null, status, at } })
    },
    onMoveToList(tasks: readonly Task[], listId: string, listName: string) {
      const ids = tasks.map(({ id }) => id)
      void bulk.move(ids, { listId }, listName)
    },

    onDragging,
    failures: edits.failures,
    onRetry: edits.retry,
    onDismiss: edits.dismiss,
  }
}
