import { useState } from 'react'
import type { FilterCondition } from '../../../bridge/tasks/task-filter'
import type { TaskScope, TaskViewData, TaskViewName, TaskViewRequest } from '../../../bridge/tasks/task-view'
import { createKeptReads } from '../../shared/reads/create-kept-reads'
import { type KeptPages, useKeptStore } from '../../shared/reads/kept-pages'
import { readScopeKey, useInboxScope } from '../../shared/workspace/use-inbox-scope'
import { type TasksRead, tasksVerdict, useTasksRead } from '../common/use-tasks-read'

export type TaskViewRead = TasksRead<TaskViewData> & {
  /** Names the read: equal requests of one person in one workspace have equal keys. Null when nothing is read. */
  readonly key: string | null
  readonly request: TaskViewRequest | null
}

/** Leave an empty narrowing out, or the read won't share the prefetch's. */
type ViewExtra = Pick<TaskViewRequest, 'days' | 'narrowing'>

const taskViews = () => createKeptReads<TaskViewData>()

/** Reads one view of a place. While a read is out the data before it stays on screen, and may be another place's. */
export function useTaskView(
  userId: string,
  scope: TaskScope | null,
  view: TaskViewName,
  conditions: readonly FilterCondition[] = [],
  subtasks = false,
  extra: ViewExtra = {},
): TaskViewRead {
  const readScope = useInboxScope(userId).key
  const request = scope && viewRequest(scope, view, conditions, subtasks, extra)
  const key = readScope !== null && request ? viewKey(readScope, request) : null

  // Kept data is older than the last answer, and edits that were saved since must stay laid over it. So `shownRead`
  // is the number of the read that brought the data on screen, and 0 for data from before this hook.
  const [readNumbers] = useState(() => new WeakMap<TaskViewData, number>())
  async function readView() {
    if (!request) throw new Error('A view was read without a place')
    const readNumber = read.startedReads()
    const answer = await vemra.tasks.view(request)
    if (answer.status === 'ok') readNumbers.set(answer.data, readNumber)
    return answer
  }
  const read: TasksRead<TaskViewData> = useTasksRead(key, readScope, readView, useKeptStore(taskViews))
  const shownRead = read.state.status === 'ready' ? (readNumbers.get(read.state.data) ?? 0) : read.shownRead
  return { ...read, shownRead, key, request }
}

export function prefetchTaskView(
  kept: KeptPages,
  workspace: string,
  userId: string,
  scope: TaskScope,
  view: TaskViewName,
  extra: ViewExtra,
) {
  const request = viewRequest(scope, view, [], false, extra)
  const key = viewKey(readScopeKey(userId, workspace), request)
  return kept.of(taskViews).ask(workspace, key, () => vemra.tasks.view(request), tasksVerdict)
}

/** Leaves out what the view doesn't take, so that it changes no key. */
function viewRequest(
  { spaceId, folderId, listId }: TaskScope,
  view: TaskViewName,
  conditions: readonly FilterCondition[],
  subtasks: boolean,
  extra: ViewExtra,
): TaskViewRequest {
  return {
    ...{ view, spaceId, folderId, listId },
    ...((view === 'list' || view === 'board') && conditions.length > 0 && { conditions: [...conditions] }),
    ...(view === 'list' && listId !== null && subtasks && { subtasks: 'expanded' }),
    ...extra,
  }
}

function viewKey(readScope: string, request: TaskViewRequest): string {
  const { view, spaceId, folderId, listId, conditions, subtasks, days, narrowing } = request
  return JSON.stringify([readScope, spaceId, folderId, listId, view, conditions, subtasks, days, narrowing])
}
