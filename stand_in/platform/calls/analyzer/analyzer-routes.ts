/*
 * Serves the call analyzer: a list of dashboards with their grades, and the details of one
 * dashboard. Both routes start from the caller's workspace, which decides the dashboards, and from
 * the calls visible to the caller, which `boardOf` assigns to them. The figures are worked out
 * anew for each request.
 */
import { type Caller, json, type ProductRoute, page, type Route, refuse } from '../../route'
import type { PlatformState } from '../../state'
import { callStore } from '../call-store'
import { averageScore, boardOf, CLIENT_BOARD, gradeOf, STANDUP_BOARD } from './call-scores'
import { clientBoard } from './client-board'
import { standupWeek } from './standup-week'

const ANALYZER = '/api/desktop/call-analyzer'

/**
 * The second path has the shape of the links that `scorecardLinkOf` builds, so the two have to
 * change together.
 */
export const ANALYZER_PAGES: readonly Route[] = [
  { method: 'GET', path: '/dashboards/new', answer: () => page('Vemra on the web: a new dashboard') },
  { method: 'GET', path: '/dashboards/:id/calls/:callId', answer: () => page('Vemra on the web: a call’s scorecard') },
]

/** Tidewell has two dashboards. Each person's figures come from the calls that they may see. */
export function analyzerRoutes(state: PlatformState): ProductRoute[] {
  // In other workspaces the list is empty, and so each dashboard id is answered with 404.
  const viewsOf = ({ workspace }: Caller) =>
    workspace === state.company.workspaces.tidewell ? [CLIENT_BOARD, STANDUP_BOARD] : []
  // Boards are compared by identity, so `view` must be one of the two constants and not a copy.
  const scoredBy = (view: typeof CLIENT_BOARD, caller: Caller) =>
    callStore(state)
      .visibleTo(caller)
      .filter((call) => boardOf(call) === view)

  return [
    {
      method: 'GET',
      path: ANALYZER,
      answer(request) {
        // A dashboard without calls has no average, and its grade is null.
        const views = viewsOf(request).map((view) => ({
          ...view,
          grade: gradeOf(averageScore(scoredBy(view, request)))?.grade ?? null,
        }))
        return json({ enabled: true, views })
      },
    },
    {
      method: 'GET',
      path: `${ANALYZER}/:id`,
      answer(request) {
        const view = viewsOf(request).find(({ id }) => id === request.params.id)
        if (!view) return refuse(404, 'not_found')
        const { query } = request
        const calls = scoredBy(view, request)
        // Decides which half of the answer is filled: of `board` and `standup`, one is always
        // null.
        const isStandup = view === STANDUP_BOARD
        return json({
          dashboard: {
            view,
            scorecard: { name: isStandup ? 'Short and useful' : 'Listening to clients' },
            board: isStandup ? null : clientBoard(calls, query, state.now()),
            standup: isStandup ? standupWeek(calls, query.get('week'), state.now()) : null,
          },
        })
      },
    },
  ]
}
