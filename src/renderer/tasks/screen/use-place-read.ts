import { useLayoutEffect, useState } from 'react'
import type { SavedFilter } from '../../../bridge/tasks/saved-views'
import type { TaskScope, TaskViewName } from '../../../bridge/tasks/task-view'
import { useToday } from '../../shared/dates/local-day'
import { useTaskListView } from '../controls/use-task-list-view'
import { useTaskView } from '../data/use-task-view'
import { useTaskFilters } from '../filters/use-task-filters'
import { useViewNarrowing } from '../narrowing/use-view-narrowing'
import { useHeldSelection } from '../selection/use-task-selection'
import { useCalendarDays } from '../views/calendar/calendar-days'
import { useTimelineDays } from '../views/timeline/axis/timeline-days'
import { useTimelineChoices } from '../views/timeline/timeline-choices'
import { scopeKey } from './placed-scope'

/** What the person has chosen in the open place, and with which its view is read. */
export type PlaceControls = ReturnType<typeof usePlaceRead>['controls']

/**
 * Reads the open place's view with that place's filters and settings. `view` is null on a tab that has none. A saved
 * view of the board brings its own quick filters.
 */
export function usePlaceRead(
  userId: string,
  scope: TaskScope | null,
  view: TaskViewName | null,
  boardView: SavedFilter | null,
) {
  const place = scope && scopeKey(scope)
  const filters = useTaskFilters(place)
  const settings = useTaskListView(place)
  const ticked = useHeldSelection(place)
  const today = useToday()
  const calendar = useCalendarDays(today)
  const timeline = { days: useTimelineDays(today), choices: useTimelineChoices(userId, scope?.spaceId ?? null) }
  const boardNarrowing = useViewNarrowing(place, scope, 'board', boardView)
  const calendarNarrowing = useViewNarrowing(place, scope, 'calendar')
  const narrowing = view === 'calendar' ? calendarNarrowing : boardNarrowing
  const isNarrowed = (view === 'board' || view === 'calendar') && narrowing.narrows
  const read = useTaskView(userId, view && scope, view ?? 'list', filters.sent, settings.view.subtasks === 'expanded', {
    ...(view === 'calendar' && { days: calendar.days }),
    ...(view === 'timeline' && { days: timeline.days.days }),
    ...(isNarrowed && { narrowing: narrowing.narrowing }),
  })
  // The view marks today and filters by it.
  const [readOn, setReadOn] = useState(today)
  if (today !== readOn) {
    setReadOn(today)
    read.refresh()
  }

  // While a new place loads, the data is still that of the place before.
  const data = read.state.status === 'ready' && scopeKey(read.state.data.scope) === place ? read.state.data : null
  const offer = data && 'filter' in data ? data.filter : null
  const { know } = filters
  useLayoutEffect(() => {
    if (offer) know(offer)
  }, [offer, know])

  const controls = {
    filters,
    settings,
    ticked,
    calendar,
    timeline,
    /** The calendar's on its tab, else the board's. */
    narrowing,
    narrowingOffered: !(data?.view === view && 'narrowing' in data && data.narrowing === null),
    placeData: data,
    listData: data?.view === 'list' ? data : null,
  }
  return { read, controls }
}
