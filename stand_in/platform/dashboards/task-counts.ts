import { canSee } from '../tasks/task-access'
import { type StoredTask, statusOf } from '../tasks/task-model'
import { taskStore } from '../tasks/task-store'
import type { BoardRead } from './board-source'

/** The tasks that the caller can see, without subtasks: the task screens count in the same way. */
export function countedTasks({ state, caller }: Pick<BoardRead, 'state' | 'caller'>): StoredTask[] {
  const store = taskStore(state, caller.workspace)
  return [...store.tasks.values()].filter((task) => {
    return task.parentId === null && statusOf(task).category !== 'cancelled' && canSee(caller, task.list, store)
  })
}

export function isDone(task: StoredTask): boolean {
  return statusOf(task).category === 'done'
}

export function countsOf(tasks: readonly StoredTask[]) {
  const completedTasks = tasks.filter(isDone).length
  return { openTasks: tasks.length - completedTasks, completedTasks, totalTasks: tasks.length }
}
