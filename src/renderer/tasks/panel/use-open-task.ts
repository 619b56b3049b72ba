import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import type { Task } from '../../../bridge/tasks/task'
import { findTask } from '../common/find-task'
import type { TaskWork } from '../data/use-task-work'
import { logged } from '../edits/save-failure'
import { applyDraft } from '../edits/task-draft'
import { mapLevels } from '../edits/with-edits'
import { type TaskDetailRead, useTaskDetail, withSavedTask } from './use-task-detail'

/**
 * The task that the panel shows, and its parents. Its row is the view's. A task that the view doesn't hold (a search
 * hit, a subtask, one that a change has filtered out) has its detail's row instead, under the same drafts. Until that
 * is read, or once it is gone, the row stays as it was last seen.
 */
export function useOpenTask(taskId: string, { data, overlay }: TaskWork) {
  const { drafts, stored, shownRead } = overlay
  const detail = useTaskDetail(taskId)
  const [seen, setSeen] = useState<ReadonlyMap<string, Task>>(new Map())
  const remember = (task: Task) => setSeen((now) => new Map(now).set(task.id, task))

  const inView = useMemo(() => data && findTask(data, taskId), [data, taskId])
  const current = inView ?? (detail.state.status === 'ready' ? detail.state.detail.task : null)
  if (current && seen.get(taskId) !== current) remember(current)
  const row = current ?? seen.get(taskId)

  // The queue drops a saved draft once the view has caught up, so the detail must have the saved rows by then: that of
  // the task, and those of subtasks that were saved from their own panel.
  const { patch, refresh } = detail
  const storedBefore = useRef(stored)
  useLayoutEffect(() => {
    const isNew = (row: Task) =>
      storedBefore.current.get(row.id) !== row && (row.id === taskId || row.parentId !== null)
    const saved = [...stored.values()].filter(isNew)
    storedBefore.current = stored
    if (saved.length > 0) patch((read) => saved.reduce(withSavedTask, read))
  }, [stored, patch, taskId])

  // What made the view read again, such as a colleague's change, may concern the detail too.
  const followedRead = useRef(shownRead)
  useEffect(() => {
    if (followedRead.current !== shownRead) refresh()
    followedRead.current = shownRead
  }, [shownRead, refresh])

  const { parents, missingId } = parentsOf(row, (id) => (data && findTask(data, id)) ?? seen.get(id))
  useEffect(() => {
    if (missingId === null) return
    void vemra.tasks
      .detail(missingId)
      .catch(logged('tasks.parent_unread'))
      .then((answer) => answer.status === 'ok' && setSeen((now) => new Map(now).set(missingId, answer.detail.task)))
  }, [missingId])

  const { hiddenIds } = overlay
  const withoutHidden = useMemo((): TaskDetailRead => {
    if (hiddenIds.size === 0 || detail.state.status !== 'ready') return detail
    const subtasks = mapLevels(detail.state.detail.subtasks, (level) => level.filter(({ id }) => !hiddenIds.has(id)))
    return { ...detail, state: { status: 'ready', detail: { ...detail.state.detail, subtasks } } }
  }, [detail, hiddenIds])
  const withDraft = (task: Task) => applyDraft(task, drafts.get(task.id))
  return { task: row ? withDraft(row) : null, parents: parents.map(withDraft), detail: withoutHidden, remember }
}

/** The parents as far up as they are known, the outermost first, and the id of the next one to read. */
function parentsOf(task: Task | undefined, find: (id: string) => Task | undefined) {
  const parents: Task[] = []
  let parentId = task?.parentId ?? null
  while (parentId !== null) {
    const parent = find(parentId)
    if (!parent) break
    if (parents.some(({ id }) => id === parent.id)) return { parents, missingId: null } // The server sent a circle.
    parents.unshift(parent)
    parentId = parent.parentId
  }
  return { parents, missingId: parentId }
}
