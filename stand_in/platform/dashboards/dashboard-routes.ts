/*
 * Serves the dashboard list, one page of a dashboard, renaming and deletion. Each request starts
 * from the dashboards that its person may see, then finds the one asked for, and for a change also
 * checks that the person owns it. The handlers get the stored object itself from `dashboardStore`,
 * so a change made there shows in the next answer.
 */
import { z } from 'zod'
import { DASHBOARD_NAME_MAX_LENGTH } from '../../../src/bridge/dashboards/dashboard-name'
import { stableId } from '../company/stable-id'
import { type Answer, empty, json, type ProductRequest, type ProductRoute, refuse, withBody } from '../route'
import type { PlatformState } from '../state'
import { dashboardStore, maySee, owns, type StoredDashboard } from './dashboard-store'

const PATH = '/api/desktop/dashboards'

export function dashboardRoutes(state: PlatformState): ProductRoute[] {
  const { workspaces } = state.company

  /** All dashboards are Tidewell's: other workspaces have none. */
  async function visibleTo({ person, workspace }: ProductRequest) {
    if (workspace.id !== workspaces.tidewell.id) return []
    return (await dashboardStore(state).all()).filter((dashboard) => maySee(dashboard, person))
  }

  /** One that is gone and one that isn't shared get the same answer. */
  async function withDashboard<Request extends ProductRequest>(
    request: Request,
    answer: (dashboard: StoredDashboard) => Answer | Promise<Answer>,
  ) {
    // The search runs over the visible dashboards only, so no later step has to check sharing
    // again.
    const dashboard = (await visibleTo(request)).find(({ id }) => id === request.params.id)
    return dashboard ? answer(dashboard) : refuse(404, 'not_found')
  }

  // Ownership is checked after visibility: somebody who can't see the board gets the 404, and only
  // a reader of a shared one gets the 403.
  function withOwn<Request extends ProductRequest>(
    request: Request,
    answer: (dashboard: StoredDashboard) => Answer | Promise<Answer>,
  ) {
    return withDashboard(request, (dashboard) =>
      owns(dashboard, request.person)
        ? answer(dashboard)
        : refuse(403, 'forbidden', { userMessage: 'You can view this board but not change it.' }),
    )
  }

  return [
    {
      method: 'GET',
      path: PATH,
      async answer(request) {
        const dashboards = (await visibleTo(request)).map((dashboard) => ({
          id: dashboard.id,
          name: dashboard.name,
          sharedByName: owns(dashboard, request.person) ? null : dashboard.board.owner.name,
          updatedAt: dashboard.updatedAt,
          copyForClient: dashboard.board.copyForClient ?? false,
        }))
        return json({ dashboards })
      },
    },
    {
      method: 'GET',
      path: `${PATH}/:id`,
      answer: (request) => withDashboard(request, (dashboard) => readPage(state, dashboard, request)),
    },
    {
      method: 'PATCH',
      path: `${PATH}/:id`,
      answer: withBody(z.object({ name: z.string().trim().min(1) }), (request) =>
        withOwn(request, (dashboard) => {
          // The schema has trimmed the name already, so spaces around it don't count towards the
          // limit.
          const { name } = request.body
          if (name.length > DASHBOARD_NAME_MAX_LENGTH) {
            const userMessage = `Board names must be 60 characters or fewer (yours is ${name.length}).`
            return refuse(400, 'name_too_long', { userMessage })
          }
          // This changes the same object that the next line reads, so the answer carries the new
          // `updatedAt`.
          dashboardStore(state).rename(dashboard, name)
          return json({ dashboard: { name, updatedAt: dashboard.updatedAt } })
        }),
      ),
    },
    {
      method: 'DELETE',
      path: `${PATH}/:id`,
      answer: (request) =>
        withOwn(request, async (dashboard) => {
          const own = (await visibleTo(request)).filter((other) => owns(other, request.person))
          // Ownership is settled by now, so a single own dashboard must be this one. Somebody with
          // two can delete the first and gets a 409 for the second; boards shared by others don't
          // count.
          if (own.length === 1) return refuse(409, 'last_dashboard')
          await dashboardStore(state).remove(dashboard)
          return empty(204)
        }),
    },
  ]
}

async function readPage(state: PlatformState, { id, file, name, board }: StoredDashboard, request: ProductRequest) {
  // Page ids come from the file and the page's name, so renaming the dashboard leaves them as they
  // are.
  const pages = board.pages.map((page) => ({ page, id: stableId('dashboard page', `${file}: ${page.name}`) }))
  const wanted = request.query.get('page')
  // No `page` in the query means the first page. An unknown id isn't replaced by the first page
  // but ends in the 404, as does a board without pages.
  const chosen = wanted === null ? pages[0] : pages.find((page) => page.id === wanted)
  if (!chosen) return refuse(404, 'not_found')
  // What the page reads is spread last and so replaces these defaults: a page that returns only
  // `draw` keeps `fixedCards: null`.
  return json({
    kind: 'layout',
    dashboard: { id, name },
    pages: pages.map((page) => ({ id: page.id, name: page.page.name })),
    pageId: chosen.id,
    rows: [],
    draw: null,
    fixedCards: null,
    promoTracker: null,
    ...(await chosen.page.read(state, request)),
  })
}
