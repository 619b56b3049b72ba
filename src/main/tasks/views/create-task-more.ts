/*
 * Fetches further rows for a view that is already on screen. A request is turned into a query,
 * asked through `askRoute` with the matching reply schema, and its tasks are converted by the
 * shared `rows`; any answer other than "ok" goes back unchanged. Lists continue from a single
 * cursor, boards from one cursor per list.
 */
import type { BoardCursors, BoardMoreRequest, ListMoreRequest } from '../../../bridge/tasks/task-view'
import { askRoute } from '../../backend/api/ask-route'
import type { Requests } from '../../backend/api/create-calls-requests'
import { mapWorkspaceRefusal, missingRoute } from '../../backend/api/refusals'
import type { TaskRows } from '../records/create-task-rows'
import { tasksPath } from '../tasks-path'
import { toListPage } from './view-data'
import { boardMoreQuery, listMoreQuery } from './view-queries'
import { boardPagesSchema, listPageSchema } from './view-replies'

const LIST_MORE_PATH = tasksPath('views', 'list', 'more')
const BOARD_MORE_PATH = tasksPath('views', 'board', 'more')

/** Reads the next page of a list section or a board column. After "cursor-gone" the screen reads the view afresh. */
export function createTaskMore({ requests, rows }: { readonly requests: Requests; readonly rows: TaskRows }) {
  // The cursor case has to be tested before `missingRoute`, which knows nothing of it. Both
  // methods share this mapping.
  const refused = mapWorkspaceRefusal(requests, (refusal) =>
    refusal.status === 400 && refusal.code === 'invalid_cursor' ? { status: 'cursor-gone' } : missingRoute(refusal),
  )

  return {
    async listMore(more: ListMoreRequest) {
      const route = 'tasks-list-more'
      const request = { method: 'GET', path: LIST_MORE_PATH, query: listMoreQuery(more) } as const
      const answer = await askRoute(requests, { route, request, reply: listPageSchema, refused })
      if (answer.status !== 'ok') return answer
      return { status: 'ok', ...(await toListPage(answer.reply, { rows, route })) } as const
    },

    async boardMore(more: BoardMoreRequest) {
      const route = 'tasks-board-more'
      const request = { method: 'GET', path: BOARD_MORE_PATH, query: boardMoreQuery(more) } as const
      const answer = await askRoute(requests, { route, request, reply: boardPagesSchema, refused })
      if (answer.status !== 'ok') return answer
      const { pages } = answer.reply
      // Flattened in page order, so the cards of all lists are converted in one call.
      const sent = pages.flatMap(({ tasks }) => tasks)
      // Only lists with more to read keep an entry: next cursors "5" for list a and null for list
      // b give `{ a: '5' }`. An empty object means that the column is complete.
      const cursors: BoardCursors = Object.fromEntries(
        pages.flatMap(({ listId, nextCursor }) => (nextCursor === null ? [] : [[listId, nextCursor]])),
      )
      return { status: 'ok', tasks: await rows.rows(route, sent), cursors } as const
    },
  }
}
