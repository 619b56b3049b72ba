/*
 * Lists the analyzer dashboards of a workspace and reads one of them. `list` folds several
 * situations into "off" so that the caller has a single case for a missing analyzer. `get` tells a
 * missing scorecard apart from other refusals. Both go through the same requests, which
 * `setActive` switches with signing in and out.
 */
import { z } from 'zod'
import { type AnalyzerFilters, analyzerDashboard, analyzerView } from '../../bridge/calls/call-analyzer'
import { askFields, askRoute } from '../backend/api/ask-route'
import type { Requests } from '../backend/api/create-calls-requests'
import { pathSegment } from '../backend/api/path-segment'
import { mapWorkspaceRefusal, workspaceRefusal } from '../backend/api/refusals'
import { vemraPageLink } from '../backend/links/vemra-page-link'

const ANALYZER_PATH = '/api/desktop/call-analyzer'
const NEW_DASHBOARD_PAGE = '/dashboards/new'
const OFF = { status: 'off' } as const

/**
 * `views` may be absent, as in `{ enabled: false }`. Without the default such a reply would not
 * fit the schema.
 */
const viewsReply = z.object({ enabled: z.boolean(), views: analyzerView.array().default([]) })

type Deps = { readonly requests: Requests; readonly vemraOrigin: string | null }

/** Dashboards that grade calls against a scorecard. They are made in the web app, and only read here. */
export function createCallAnalyzer({ requests, vemraOrigin }: Deps) {
  return {
    /** "off": the workspace or the server has no analyzer. */
    async list() {
      const answer = await askRoute(requests, {
        route: 'analyzer-views',
        request: { method: 'GET', path: ANALYZER_PATH },
        reply: viewsReply,
        // A 404 counts as "off" whatever its code. The last fallback covers a refusal for which no
        // status was found.
        refused: (route, failure, asked) =>
          workspaceRefusal(requests, route, failure, asked, ({ status }) => (status === 404 ? OFF : null)) ?? OFF,
      })
      if (answer.status !== 'ok') return answer
      const { enabled, views } = answer.reply
      // `enabled` decides, not the number of views: an enabled analyzer with no views is still
      // "ok" and offers the link for making one.
      return enabled ? ({ status: 'ok', views, newLink: vemraPageLink(NEW_DASHBOARD_PAGE, vemraOrigin) } as const) : OFF
    },

    // Empty filters are left out, so `{ week: '', type: 'Review' }` sends only `type`. The id
    // becomes one encoded segment; an id like `..` throws before anything is sent.
    get: ({ viewId, filters }: { readonly viewId: string; readonly filters: AnalyzerFilters }) =>
      askFields(requests, {
        route: 'analyzer-view',
        request: {
          method: 'GET',
          path: `${ANALYZER_PATH}/${pathSegment(viewId)}`,
          query: Object.fromEntries(Object.entries(filters).filter(([, value]) => value)),
        },
        reply: z.object({ dashboard: analyzerDashboard }),
        refused: mapWorkspaceRefusal(requests, ({ code }) =>
          code === 'scorecard_not_found' ? { status: 'scorecard-gone' } : null,
        ),
      }),

    setActive: (signedIn: boolean) => void requests.setActive(signedIn),
  }
}
