import { useCallback, useRef, useState } from 'react'
import { parseJson } from '../../../bridge/parse-json'
import { TASK_VIEWS, type TaskScope, type TaskViewName } from '../../../bridge/tasks/task-view'
import { readPreference, writePreference } from '../../shared/page-preference'

/** In the order of the row. The last two take turns: a list has forms, a space or folder an Overview. */
export const TAB_NAMES = ['list', 'board', 'timeline', 'calendar', 'workload', 'brief', 'forms', 'overview'] as const
/** Only saved views open the Table, which has no tab of its own. */
export type TabName = (typeof TAB_NAMES)[number] | 'table'

/** A view tab reads and shows the view of the same name. */
export const isViewTab = (tab: TabName): tab is TaskViewName => TASK_VIEWS.some((view) => view === tab)

/** What the tasks screen shows. It outlives a restart. */
export type TasksPlace = {
  readonly scope: TaskScope | null
  readonly tab: TabName
  /** The saved view that is open on the tab. */
  readonly viewId: string | null
  /** The recurring tasks are open instead of a place. */
  readonly recurring: boolean
}

const DEFAULT_PLACE: TasksPlace = { scope: null, tab: 'list', viewId: null, recurring: false }
const ID = /^[\w-]{1,64}$/

export const taskPlaceStorageKey = (userId: string) => `vemra.tasks.place.v1.${userId}`

/** The person's place, and a function that changes some of its fields. That function is the same on every render. */
export function useTasksPlace(userId: string) {
  const storageKey = taskPlaceStorageKey(userId)
  const [place, setPlace] = useState(() => readPlace(readPreference(storageKey, 'tasks.place_unreadable')))
  const latest = useRef(place)
  const change = useCallback(
    (fields: Partial<TasksPlace>) => {
      latest.current = { ...latest.current, ...fields }
      setPlace(latest.current)
      writePreference(storageKey, writePlace(latest.current), 'tasks.place_not_kept')
    },
    [storageKey],
  )
  return [place, change] as const
}

export function readPlace(text: string | null): TasksPlace {
  const { spaceId, folderId = null, listId = null, tab: storedTab, viewId, recurring } = readStoredObject(text)
  const tab = isTab(storedTab) ? storedTab : DEFAULT_PLACE.tab
  if (!isId(spaceId) || !isIdOrNull(folderId) || !isIdOrNull(listId)) return { ...DEFAULT_PLACE, tab }
  return {
    scope: { spaceId, folderId, listId },
    tab,
    viewId: isId(viewId) ? viewId : null,
    recurring: recurring === true,
  }
}

function writePlace({ scope, tab, viewId, recurring }: TasksPlace): string {
  return JSON.stringify({ ...scope, tab, viewId, ...(recurring && { recurring }) })
}

/** The members of a stored JSON object. Anything else has none. */
export function readStoredObject(text: string | null): Readonly<Record<string, unknown>> {
  const value = parseJson(text)
  return typeof value === 'object' ? { ...value } : {}
}

export function isId(value: unknown): value is string {
  return typeof value === 'string' && ID.test(value)
}

const isIdOrNull = (value: unknown) => value === null || isId(value)

export function isTab(value: unknown): value is TabName {
  return [...TAB_NAMES, 'table'].some((name) => name === value)
}

/** Whether a place has the tab. Only a saved view shows the Table, which has no tab of its own. */
export function hasTab({ listId }: TaskScope, tab: TabName, viewId: string | null = null): boolean {
  switch (tab) {
    case 'forms':
      return listId !== null
    case 'overview':
      return listId === null
    case 'table':
      return viewId !== null
    default:
      return isTab(tab)
  }
}
