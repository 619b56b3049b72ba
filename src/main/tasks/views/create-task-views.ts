/*
 * Loads a place as a list, board, calendar or timeline through one shared path. `view` picks the
 * reply schema and the converter that belong together, and `read` asks the route, checks the reply
 * and converts it. A refusal or failure skips the conversion and is returned as it came.
 */
import type { ZodType } from 'zod'
import type { ServiceAnswer } from '../../../bridge/service-answer'
import type { TaskViewData, TaskViewName, TaskViewRequest } from '../../../bridge/tasks/task-view'
import { askRoute } from '../../backend/api/ask-route'
import type { Requests } from '../../backend/api/create-calls-requests'
import { mapWorkspaceRefusal, missingRoute } from '../../backend/api/refusals'
import type { TaskRows } from '../records/create-task-rows'
import { tasksPath } from '../tasks-path'
import { type RowSource, toBoardView, toCalendarView, toListView, toTimelineView } from './view-data'
import { viewQuery } from './view-queries'
import { boardReplySchema, calendarReplySchema, listReplySchema, timelineReplySchema } from './view-replies'

/**
 * Names for the log, such as the `route` of a "tasks.not_read" entry; the request path is built
 * from the view name itself.
 */
const VIEW_ROUTES: Readonly<Record<TaskViewName, string>> = {
  list: 'tasks-list',
  board: 'tasks-board',
  calendar: 'tasks-calendar',
  timeline: 'tasks-timeline',
}

type ViewAnswer = ServiceAnswer<{ readonly data: TaskViewData }>

/** Reads the first page of a place in one of its four views. */
export function createTaskViews({ requests, rows }: { readonly requests: Requests; readonly rows: TaskRows }) {
  // `Reply` ties the schema to the converter, so pairing the board's schema with a converter for
  // an incompatible reply does not compile.
  async function read<Reply>(
    request: TaskViewRequest,
    reply: ZodType<Reply>,
    toData: (reply: Reply, source: RowSource) => Promise<TaskViewData>,
  ): Promise<ViewAnswer> {
    const route = VIEW_ROUTES[request.view]
    const answer = await askRoute(requests, {
      route,
      request: { method: 'GET', path: tasksPath('views', request.view), query: viewQuery(request) },
      reply,
      refused: mapWorkspaceRefusal(requests, missingRoute),
    })
    // The route name travels on with the rows, so a value that cannot be read during conversion is
    // logged under the view it came from.
    return answer.status === 'ok' ? { status: 'ok', data: await toData(answer.reply, { rows, route }) } : answer
  }

  return {
    view(request: TaskViewRequest): Promise<ViewAnswer> {
      // There is no default case: under strict checks, a fifth view name would leave a path
      // without a return value and stop compilation here.
      switch (request.view) {
        case 'list':
          return read(request, listReplySchema, toListView)
        case 'board':
          return read(request, boardReplySchema, toBoardView)
        case 'calendar':
          return read(request, calendarReplySchema, toCalendarView)
        case 'timeline':
          return read(request, timelineReplySchema, toTimelineView)
      }
    },
  }
}
