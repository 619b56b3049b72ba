/*
 * Starts two reads ahead of the page and puts their results in the kept pages, where the page
 * finds them. Neither is awaited, and a failure ends as a warning, so the caller has nothing to
 * handle.
 */
import { errorName } from '../../../bridge/error-name'
import { todayYmd } from '../../shared/dates/day-text'
import { readPreference } from '../../shared/page-preference'
import type { KeptPages } from '../../shared/reads/kept-pages'
import { prefetchTaskView } from '../data/use-task-view'
import { calendarWindow } from '../views/calendar/calendar-days'
import { timelineWindow } from '../views/timeline/axis/timeline-days'
import { isViewTab, readPlace, taskPlaceStorageKey } from './tasks-place'
import { prefetchSpacesTree } from './use-spaces-tree'

/** Starts the reads that the tasks screen will ask for first: the tree, and the stored place's view. */
export function prefetchTasks(kept: KeptPages, workspace: string, userId: string) {
  prefetchSpacesTree(kept, workspace, userId).catch(warn)
  const { scope, tab } = readPlace(readPreference(taskPlaceStorageKey(userId), 'tasks.place_unreadable'))
  // The tree is already being read by now, since it needs no stored place.
  if (!scope || !isViewTab(tab)) return
  const today = todayYmd(new Date())
  // Spreading `false` adds nothing, so a list or board read carries no `days` key at all.
  prefetchTaskView(kept, workspace, userId, scope, tab, {
    ...(tab === 'calendar' && { days: calendarWindow(today) }),
    ...(tab === 'timeline' && { days: timelineWindow(today) }),
  }).catch(warn)
}

function warn(error: unknown) {
  console.warn('tasks.prefetch_failed', { error: errorName(error) })
}
