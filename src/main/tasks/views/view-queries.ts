import type { FilterCondition } from '../../../bridge/tasks/task-filter'
import { filtersToParams, TASK_FILTER_KEYS, type TaskNarrowing } from '../../../bridge/tasks/task-narrowing'
import type { BoardMoreRequest, ListMoreRequest, TaskScope, TaskViewRequest } from '../../../bridge/tasks/task-view'
import { localTimeZone } from '../../../bridge/time/local-time'

type Query = Record<string, string>

export function viewQuery(request: TaskViewRequest): Query {
  const { conditions, days, narrowing } = request
  const scope = scopeQuery(request)
  switch (request.view) {
    case 'list':
      return { ...scope, ...conditionsQuery(conditions), ...subtasksQuery(request) }
    case 'board':
      return { ...scope, ...conditionsQuery(conditions), ...narrowingQuery(narrowing, { search: true }) }
    case 'calendar':
      return { ...scope, ...days, ...narrowingQuery(narrowing, { search: false }) }
    case 'timeline':
      return { ...scope, ...days }
  }
}

export function listMoreQuery({ sectionListId, cursor, ...request }: ListMoreRequest): Query {
  return { ...viewQuery({ ...request, view: 'list' }), sectionListId, cursor }
}

export function boardMoreQuery({ status, cursors, ...request }: BoardMoreRequest) {
  const cursor = Object.entries(cursors).map(([listId, next]) => `${listId}:${next}`)
  // The column's status takes the place of the narrowing's.
  return { ...viewQuery({ ...request, view: 'board' }), status, cursor }
}

export function scopeQuery({ spaceId, folderId, listId }: TaskScope): Query {
  if (listId !== null) return { spaceId, listId }
  return folderId === null ? { spaceId } : { spaceId, folderId }
}

function conditionsQuery(conditions: readonly FilterCondition[] = []): Query {
  if (conditions.length === 0) return {}
  const tz = localTimeZone() // "Today" is the person's day, not the server's.
  return { conditions: JSON.stringify(conditions), ...(tz && { tz }) }
}

function subtasksQuery({ listId, subtasks }: TaskViewRequest): Query {
  return listId !== null && subtasks === 'expanded' ? { subtasks } : {}
}

function narrowingQuery(narrowing: TaskNarrowing | undefined, { search }: { search: boolean }): Query {
  if (!narrowing) return {}
  const { filters, q, viewId } = narrowing
  // An emptied filter is sent empty, or the saved filter's own value would hold.
  const emptied = viewId === null ? {} : Object.fromEntries(TASK_FILTER_KEYS.map((key) => [key, '']))
  const tz = filters.due?.kind === 'preset' ? localTimeZone() : null
  return {
    ...emptied,
    ...filtersToParams(filters),
    ...(search && q.trim() !== '' && { q }),
    ...(viewId !== null && { viewId }),
    ...(tz && { tz }),
  }
}
