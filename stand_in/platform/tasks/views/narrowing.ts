// The quick filters of the board and the calendar, and the board's search.
import {
  type DueFilter,
  filtersFromParams,
  filtersToParams,
  type NarrowingFilters,
} from '../../../../src/bridge/tasks/task-narrowing'
import { localDay } from '../local-day'
import type { StoredTask } from '../task-model'
import { isInPreset } from './conditions'
import type { ViewScope } from './view-scope'

/** `narrowing` tells the app what was applied. Without it, the app turns its controls off. */
export type Narrowed = { readonly narrowing: object }

/** The scope with a `tasksOf` that gives only the tasks that match. The app sends every filter, also a saved one's. */
export function narrowed<Scope extends ViewScope>(scope: Scope, now: number): Scope & Narrowed {
  const { query } = scope.request
  const filters = filtersFromParams(Object.fromEntries(query))
  const q = query.get('q') ?? ''
  const timeZone = query.get('tz')
  const today = timeZone ? new Date(now).toLocaleDateString('sv-SE', { timeZone }) : localDay(now)
  const isFound = ({ key, title }: StoredTask) => `${key} ${title}`.toLowerCase().includes(q.trim().toLowerCase())
  return {
    ...scope,
    tasksOf: (list) => scope.tasksOf(list).filter((task) => isFound(task) && matches(task, filters, today)),
    narrowing: { filters: filtersToParams(filters), q, viewId: query.get('viewId') },
  }
}

function matches(task: StoredTask, { status, assignee, due, folder }: NarrowingFilters, today: string): boolean {
  const assigneeIds = assignee.map((wanted) => (wanted.kind === 'user' ? wanted.id : undefined))
  const allows = <Value>(wanted: readonly Value[], value: Value) => wanted.length === 0 || wanted.includes(value)
  return (
    allows(status, task.status) &&
    allows(assigneeIds, task.assignee?.id) &&
    allows(folder, task.list.folder.id) &&
    (due === null || isDue(task, due, today))
  )
}

function isDue(task: StoredTask, due: DueFilter, today: string): boolean {
  const { dueDay } = task
  if (dueDay === null) return false
  return due.kind === 'custom' ? dueDay >= due.from && dueDay <= due.to : isInPreset(dueDay, due.preset, task, today)
}
