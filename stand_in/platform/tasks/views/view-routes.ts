/*
 * Registers the GET endpoints under the tasks path for the ways of looking at tasks. Each answer
 * passes through `withScope`, which resolves the place and its lists before the view builds its
 * result. The list and board routes also go through `withConditions`, while the calendar and
 * timeline take the scope directly.
 */
import type { Answer, ProductRoute } from '../../route'
import type { PlatformState } from '../../state'
import { TASKS } from '../task-access'
import { withConditions } from './conditions'
import { calendarView, timelineView } from './day-views'
import { narrowed } from './narrowing'
import { boardMore, boardView, listMore, listView } from './paged-views'
import { type ViewScope, withScope } from './view-scope'

export function viewRoutes(state: PlatformState): ProductRoute[] {
  // The clock is read inside the handlers, so a long-running platform narrows by the time of each
  // request and not by the time of registration.
  const route = (name: string, answer: (scope: ViewScope) => Answer): ProductRoute => ({
    method: 'GET',
    path: `${TASKS}/views/${name}`,
    answer: withScope(state, answer),
  })
  return [
    route('list', withConditions(state, listView)),
    route('list/more', withConditions(state, listMore)),
    route(
      'board',
      withConditions(state, (scope) => boardView(narrowed(scope, state.now()))),
    ),
    route(
      'board/more',
      withConditions(state, (scope) => boardMore(narrowed(scope, state.now()))),
    ),
    route('calendar', (scope) => calendarView(narrowed(scope, state.now()), state)),
    route('timeline', (scope) => timelineView(scope, state)),
  ]
}
