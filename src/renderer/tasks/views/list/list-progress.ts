import type { Task } from '../../../../bridge/tasks/task'
import type { ListSection } from '../../../../bridge/tasks/task-view'

export type Progress = { readonly done: number; readonly total: number }

/** A done task is complete. Any other is as far as its subtasks are. */
export function progressPercent({ status, subtasks }: Task): number {
  if (status.done) return 100
  return subtasks ? percentOf({ done: subtasks.done, total: subtasks.count }) : 0
}

/** Rounded down, so that 100 means all. */
export function percentOf({ done, total }: Progress): number {
  return total > 0 ? Math.floor((done * 100) / total) : 0
}

/** Cancelled tasks don't count. Null when the server sent no totals and not every task is loaded. */
export function listProgress({ tasks, nextCursor, categoryTotals }: Omit<ListSection, 'list'>): Progress | null {
  if (categoryTotals) {
    const { open = 0, active = 0, done = 0 } = categoryTotals
    return { done, total: open + active + done }
  }
  if (nextCursor !== null) return null
  const counted = tasks.filter(({ status }) => status.done || !status.closed)
  return { done: counted.filter(({ status }) => status.done).length, total: counted.length }
}
