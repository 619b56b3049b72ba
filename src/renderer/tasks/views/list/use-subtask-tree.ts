import { useCallback, useMemo, useRef, useState } from 'react'
import type { Task } from '../../../../bridge/tasks/task'
import type { ListSection } from '../../../../bridge/tasks/task-view'
import { withEntry } from '../../../shared/reads/create-snapshot'
import { useLatest } from '../../../shared/use-latest'
import type { TaskOverlay } from '../../data/use-task-work'
import { logged } from '../../edits/save-failure'
import { applyDraft } from '../../edits/task-draft'

/** The subtasks of one task. */
type Level = { readonly status: 'loading' | 'failed' } | { readonly status: 'ready'; readonly tasks: readonly Task[] }

/** `storedBefore` holds the saves that were answered before the read began, and so are in `tasks` already. */
type ReadLevel = 'failed' | { readonly tasks: readonly Task[]; readonly storedBefore: TaskOverlay['stored'] }

export type SubtaskTree = ReturnType<typeof useSubtaskTree>

/**
 * Which rows are open, and what lies under them. With `expanded`, top-level rows start open and their subtasks come
 * with the view. Every other level is read when it is needed, and again, quietly, after each read of the view.
 */
export function useSubtaskTree(expanded: boolean, overlay: TaskOverlay) {
  const [chosen, setChosen] = useState<ReadonlyMap<string, boolean>>(new Map())
  const [levels, setLevels] = useState<ReadonlyMap<string, ReadLevel>>(new Map())
  /** By parent id, the newest read of its level. */
  const asked = useRef(new Map<string, { readonly forRead: number }>())
  const latest = useLatest({ expanded, overlay, levels })

  const read = useCallback(
    async (parent: Task, listId: string) => {
      const { shownRead, stored: storedBefore } = latest.current.overlay
      const request = { forRead: shownRead }
      asked.current.set(parent.id, request)
      setLevels((now) => (now.get(parent.id) === 'failed' ? withEntry(now, parent.id, undefined) : now))
      const answer = await vemra.tasks
        .listSubtasks(parent.listId ?? listId, [parent.id])
        .catch(logged('tasks.subtasks_unread'))
      if (asked.current.get(parent.id) !== request) return
      const level = answer.status === 'ok' ? { tasks: answer.subtasks[parent.id] ?? [], storedBefore } : null
      setLevels((now) => withEntry(now, parent.id, level ?? now.get(parent.id) ?? 'failed'))
    },
    [latest],
  )

  const toggle = useCallback(
    (task: Task) => {
      const startsOpen = latest.current.expanded && task.parentId === null
      if (latest.current.levels.get(task.id) === 'failed') asked.current.delete(task.id)
      setChosen((now) => withEntry(now, task.id, !(now.get(task.id) ?? startsOpen)))
    },
    [latest],
  )

  return useMemo(() => {
    const fromSection = (task: Task, { subtasks }: ListSection) =>
      expanded && task.parentId === null && subtasks ? (subtasks[task.id] ?? []) : null
    return {
      isOpen: (task: Task, depth: number) => chosen.get(task.id) ?? (expanded && depth === 0),
      levelOf(task: Task, section: ListSection): Level {
        const tasks = fromSection(task, section)
        if (tasks) return { status: 'ready', tasks }
        const level = levels.get(task.id)
        if (level === undefined) return { status: 'loading' }
        return level === 'failed' ? { status: 'failed' } : { status: 'ready', tasks: withOverlay(level, overlay) }
      },
      /** Call it for every open row. It reads a level that is missing, or older than the view. */
      need(task: Task, section: ListSection) {
        if (fromSection(task, section)) return
        // The read that brings every top-level row's subtasks is on its way.
        if (expanded && task.parentId === null && !chosen.has(task.id)) return
        if (asked.current.get(task.id)?.forRead !== overlay.shownRead) void read(task, section.list.id)
      },
      toggle,
      retry: (task: Task, listId: string) => void read(task, listId),
    }
  }, [expanded, overlay, chosen, levels, read, toggle])
}

function withOverlay(
  { tasks, storedBefore }: Exclude<ReadLevel, 'failed'>,
  { drafts, stored, hiddenIds }: TaskOverlay,
) {
  return tasks
    .filter(({ id }) => !hiddenIds.has(id))
    .map((task) => {
      const saved = stored.get(task.id)
      const isNewer = saved && saved !== storedBefore.get(task.id)
      return applyDraft(isNewer ? { ...saved, picture: task.picture } : task, drafts.get(task.id))
    })
}
