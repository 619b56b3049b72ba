import { useEffect, useMemo, useSyncExternalStore } from 'react'
import type { Task } from '../../../bridge/tasks/task'
import type { TaskDetail } from '../../../bridge/tasks/task-detail'
import { mapLevels } from '../edits/with-edits'

export type DetailState =
  | { readonly status: 'loading' | 'gone' | 'not-available' | 'failed' }
  | { readonly status: 'ready'; readonly detail: TaskDetail }

export type TaskDetailRead = {
  readonly state: DetailState
  /** Reads again. What is shown stays until the answer, and also when that read fails. */
  readonly refresh: () => void
  /** Changes the detail in place after a save. It does nothing until the detail is ready. */
  readonly patch: (change: (detail: TaskDetail) => TaskDetail) => void
}

/** Each task has a store of its own, so a late `patch` or `refresh` never reaches the task that is open by then. */
export function useTaskDetail(taskId: string): TaskDetailRead {
  const store = useMemo(() => createDetailStore(taskId), [taskId])
  const state = useSyncExternalStore(store.subscribe, store.getState)
  useEffect(() => store.refresh(), [store])
  return { state, refresh: store.refresh, patch: store.patch }
}

/** The detail with a saved task in place of its row, wherever that is. */
export function withSavedTask(detail: TaskDetail, saved: Task): TaskDetail {
  const replaced = (task: Task) => (task.id === saved.id ? saved : task)
  return {
    ...detail,
    task: replaced(detail.task),
    subtasks: mapLevels(detail.subtasks, (level) => level.map(replaced)),
  }
}

function createDetailStore(taskId: string) {
  const listeners = new Set<() => void>()
  let state: DetailState = { status: 'loading' }
  let newestRead: Promise<DetailState> | null = null

  function show(next: DetailState) {
    state = next
    for (const listener of listeners) listener()
  }

  function refresh() {
    if (listeners.size === 0) return
    const read = readDetail(taskId)
    newestRead = read
    void read.then((next) => {
      if (read !== newestRead) return
      newestRead = null
      if (next.status !== 'failed' || state.status !== 'ready') show(next)
    })
  }

  function patch(change: (detail: TaskDetail) => TaskDetail) {
    if (state.status === 'ready') show({ status: 'ready', detail: change(state.detail) })
    // A read that is still out may be from before the save, and would take it back.
    if (newestRead) refresh()
  }

  function subscribe(listener: () => void) {
    listeners.add(listener)
    return () => void listeners.delete(listener)
  }

  return { getState: () => state, subscribe, refresh, patch }
}

async function readDetail(taskId: string): Promise<DetailState> {
  try {
    const answer = await vemra.tasks.detail(taskId)
    if (answer.status === 'ok') return { status: 'ready', detail: answer.detail }
    if (answer.status === 'not-found') return { status: 'gone' }
    return { status: answer.status === 'not-available' ? 'not-available' : 'failed' }
  } catch (error) {
    console.error('tasks.detail_failed', error)
    return { status: 'failed' }
  }
}
