import { useCallback, useEffect, useEffectEvent, useState } from 'react'
import type { SavedFilter } from '../../../bridge/tasks/saved-views'
import { filtersFromParams, TASK_FILTER_KEYS } from '../../../bridge/tasks/task-narrowing'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import type { SavedView } from '../../../web_parts/tasks/views/saved-view'
import type { ReportViews } from '../../../web_parts/tasks/views/web-view-tabs'
import { watchPerson } from '../../shared/navigation/watch-person'
import { openWebLink } from '../../shared/web/open-web-link'
import { TASKS_COPY } from '../common/tasks-copy'
import { scopeKey } from '../screen/placed-scope'
import type { TabName, TasksPlace } from '../screen/tasks-place'
import { TASK_PAGES_COPY } from './task-pages-copy'
import { webPathOf, webPlaceOf } from './web-place'

const DAY = /^\d{4}-\d{2}-\d{2}$/

export type TaskWebLocation = ReturnType<typeof useTaskWebLocation>

type LocationOptions = {
  /** Null while no place is open. */
  readonly scope: TaskScope | null
  readonly tab: TabName
  readonly viewId: string | null
  readonly setPlace: (place: Pick<TasksPlace, 'scope' | 'tab' | 'viewId'>) => void
  /** Opens a task's panel on the place that `setPlace` opens in the same moment. */
  readonly openTask: (taskId: string) => void
  /** Whether the tree holds a place. A new read of the tree gives a new function. */
  readonly knows: (scope: TaskScope) => boolean
  readonly refreshTree: () => void
  /** Shows a note. */
  readonly say: (text: string) => void
}
type Report = {
  readonly spaceId: string
  readonly views: readonly SavedView[]
  readonly selected: boolean
  readonly goneId: string | null
}
/** A link to a place that the tree didn't hold when it was pressed, with what `watchPerson` gave then. */
type Waiting = {
  readonly href: string
  readonly knows: LocationOptions['knows']
  readonly hasGoneOn: () => boolean
}

/** The address that the task pages believe to be at, and where their links lead. */
export function useTaskWebLocation(options: LocationOptions) {
  const { scope, tab, viewId, setPlace, openTask, knows, refreshTree, say } = options
  const place = scope && scopeKey(scope)
  const spaceId = scope?.spaceId ?? null
  const [pageQueries, setPageQueries] = useState<Readonly<Record<string, string>>>({})
  const [reported, setReported] = useState<Report | null>(null)
  const [waiting, setWaiting] = useState<Waiting | null>(null)

  const navigate = useCallback(
    (href: string) => {
      const target = webPlaceOf(href)
      if (!target) return void openWebLink(href)
      if (!knows(target.scope)) {
        setWaiting({ href, knows, hasGoneOn: watchPerson() })
        return refreshTree()
      }
      setWaiting(null)
      if (target.taskId !== null && target.scope.listId !== null) {
        setPlace({ scope: target.scope, tab: 'list', viewId: null })
        return openTask(target.taskId)
      }
      if (target.tab === 'workload') {
        setPageQueries((queries) => ({ ...queries, [scopeKey(target.scope)]: target.pageQuery }))
      }
      setPlace(target)
    },
    [knows, refreshTree, setPlace, openTask],
  )

  // The place may have been made a moment ago, so the tree was read again. It holds the place now, or it is gone.
  useEffect(() => {
    if (!waiting || waiting.knows === knows) return
    const target = webPlaceOf(waiting.href)
    setWaiting(null)
    if (target && knows(target.scope)) {
      if (!waiting.hasGoneOn()) navigate(waiting.href)
    } else say(TASKS_COPY.notFound)
  }, [waiting, knows, navigate, say])
  // biome-ignore lint/correctness/useExhaustiveDependencies: whoever has moved on doesn't want to be taken away.
  useEffect(() => setWaiting(null), [place, tab])

  const onViews = useCallback<ReportViews>(
    (views, selected, goneId) => {
      if (spaceId !== null) setReported({ spaceId, views, selected, goneId })
    },
    [spaceId],
  )

  const report = reported?.spaceId === spaceId ? reported : null

  // The other views have a tab of their own, which then shows.
  const isTableGone = tab === 'table' && viewId !== null && report?.goneId === viewId
  const leaveTable = useEffectEvent(() => {
    setPlace({ scope, tab: 'list', viewId: null })
    say(TASK_PAGES_COPY.tableGone)
  })
  useEffect(() => {
    if (isTableGone) leaveTable()
  }, [isTableGone])

  const pageQuery = (tab === 'workload' && place !== null && pageQueries[place]) || ''
  const weekStart = new URLSearchParams(pageQuery).get('weekStart')
  const openView = viewId === null ? undefined : report?.views.find(({ id }) => id === viewId)
  return {
    pathname: scope ? webPathOf(scope, tab) : '/spaces',
    search: [viewId && `viewId=${viewId}`, pageQuery].filter(Boolean).join('&'),
    navigate,
    /** Of the workload page. */
    weekStart: weekStart !== null && DAY.test(weekStart) ? weekStart : null,
    /** The saved views' tabs tell what they have read, also when that failed. */
    onViews,
    savedViewOpen: viewId !== null && (report?.selected ?? false),
    /** The filters of an open board view. "unread" until they are known. */
    boardView: tab === 'board' && viewId !== null ? (report ? boardFilterOf(openView) : 'unread') : null,
  } as const
}

function boardFilterOf(view: SavedView | undefined): SavedFilter | null {
  if (view?.viewType !== 'board') return null
  return { id: view.id, name: view.name, filters: filtersFromParams(paramsOf(view.filters)) }
}

/** The web app stores a filter's values as a list, or joined by commas. */
function paramsOf(filters: SavedView['filters']) {
  return Object.fromEntries(TASK_FILTER_KEYS.map((key) => [key, [filters[key] ?? ''].flat().join(',')]))
}
