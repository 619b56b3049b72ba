import { useCallback, useMemo, useState } from 'react'
import type { Task } from '../../../bridge/tasks/task'
import type { TaskViewData } from '../../../bridge/tasks/task-view'
import { useLatest } from '../../shared/use-latest'
import { findTask } from '../common/find-task'
import type { TaskViewRead } from './use-task-view'

type Added = { readonly task: Task; readonly afterRead: number; readonly viewKey: string | null }

/**
 * The tasks that were added here and that `paged`, the read with its held pages, may not hold. One shows until a read
 * that started after it is on screen, or for longer when it lies on a page that hasn't been loaded.
 */
export function useAddedTasks(read: TaskViewRead, paged: TaskViewData | null) {
  const [entries, setEntries] = useState<readonly Added[]>([])
  const latest = useLatest(read)

  const firstPages = read.state.status === 'ready' ? read.state.data : null
  function isNeeded({ task, afterRead, viewKey }: Added): boolean {
    if (afterRead >= read.shownRead) return true
    if (viewKey !== read.key || !firstPages || !paged) return false
    return hasFurtherPages(firstPages, task) && !findTask(paged, task.id)
  }
  if (!entries.every(isNeeded)) setEntries(entries.filter(isNeeded))

  return {
    tasks: useMemo(() => entries.map(({ task }) => task), [entries]),
    add: useCallback(
      (task: Task) => {
        const entry = { task, afterRead: latest.current.startedReads(), viewKey: latest.current.key }
        setEntries((now) => [...now, entry])
      },
      [latest],
    ),
    patch: (task: Task) =>
      setEntries((now) => now.map((entry) => (entry.task.id === task.id ? { ...entry, task } : entry))),
    drop: (ids: readonly string[]) => setEntries((now) => now.filter(({ task }) => !ids.includes(task.id))),
  }
}

function hasFurtherPages(data: TaskViewData, { listId, status }: Task): boolean {
  if (data.view === 'list')
    return data.sections.some(({ list, nextCursor }) => list.id === listId && nextCursor !== null)
  if (data.view !== 'board' || listId === null) return false
  return data.columns.some((column) => column.status.key === status.key && listId in column.cursors)
}
