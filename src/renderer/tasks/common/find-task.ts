import type { Task } from '../../../bridge/tasks/task'
import type { TaskViewData } from '../../../bridge/tasks/task-view'

/** A task that the view has loaded. The repeats on a calendar are no tasks. */
export function findTask(data: TaskViewData, taskId: string): Task | null {
  return loadedTasks(data).find(({ id }) => id === taskId) ?? null
}

/** The loaded tasks by id, with `others` that are shown beside them. */
export function tasksOf(data: TaskViewData, others: readonly Task[]): ReadonlyMap<string, Task> {
  return new Map([...others, ...loadedTasks(data)].map((task) => [task.id, task]))
}

export function loadedTasks(data: TaskViewData): readonly Task[] {
  switch (data.view) {
    case 'list':
      return data.sections.flatMap(({ tasks, subtasks = {} }) => [...tasks, ...Object.values(subtasks).flat()])
    case 'board':
      return data.columns.flatMap(({ tasks }) => tasks)
    case 'calendar':
    case 'timeline':
      return [...data.tasks, ...data.unscheduled.tasks]
  }
}
