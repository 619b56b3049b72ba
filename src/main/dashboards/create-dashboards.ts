/*
 * Turns calls about dashboards into requests to the platform, and refusals into statuses that the
 * caller can tell apart. The request methods go through askRoute and return anything but "ok" as
 * it came. Where a method has its own refusal rule, that rule is tried first, and null from it
 * leaves the case to the shared workspace rules. One `requests` object serves all the methods, so
 * they share the workspace in use and the active state. The two opening methods ask the platform
 * nothing: they build a link on the web address and hand it to the browser.
 */
import { z } from 'zod'
import {
  type DashboardDetail,
  type DashboardSummary,
  dashboardSchema,
  dashboardSummarySchema,
} from '../../bridge/dashboards/dashboards'
import { readableList } from '../../bridge/readable-list'
import type { Refusal, ServiceAnswer } from '../../bridge/service-answer'
import type { Refused } from '../backend/api/api-answer'
import { askRoute } from '../backend/api/ask-route'
import { pathSegment } from '../backend/api/path-segment'
import { mapWorkspaceRefusal } from '../backend/api/refusals'
import type { Backend } from '../backend/create-backend'
import { vemraPageLink } from '../backend/links/vemra-page-link'
import type { Log } from '../backend/logger'

const BASE = '/api/desktop/dashboards'
/** The dashboards in the web app. */
const WEB_PATH = '/dashboards'
/**
 * These have to equal the `route` given in rename and delete. They are plain strings, so a route
 * that gets another name must be changed in both places.
 */
const CHANGING_ROUTES = new Set(['dashboard-rename', 'dashboard-delete'])

const NO_WEB_MESSAGE = 'This version of the app has no address for Vemra on the web.'
const NO_LINK_MESSAGE = "This link can't be opened from Vemra."

const dashboardsSchema = z.object({ dashboards: readableList(dashboardSummarySchema) })
/**
 * Zod drops keys that are not named here, so spreading the dashboard into rename's answer cannot
 * overwrite its "ok".
 */
const dashboardRenamedSchema = z.object({ dashboard: z.object({ name: z.string(), updatedAt: z.string() }) })
/**
 * An empty message counts as none. For a 403 that decides between refusing one change and refusing
 * the whole workspace.
 */
const dashboardRefusalSchema = z.object({ userMessage: z.string().min(1) })

type ListAnswer =
  | { readonly status: 'ok'; readonly dashboards: readonly DashboardSummary[]; readonly webLink: string | null }
  /** The platform has no dashboards for this app. */
  | { readonly status: 'not-available'; readonly webLink?: string | null }
  | Refusal

type GetAnswer = ServiceAnswer<{
  readonly detail: DashboardDetail
  readonly webLink: string | null
  /** The workspace that was asked, or the dashboard's own id where none is chosen. Never empty. */
  readonly workspaceId: string
}>

type OpenAnswer = { readonly status: 'opened' } | { readonly status: 'failed'; readonly message: string }

type Deps = Pick<Backend, 'createRequests' | 'vemraOrigin'> & {
  readonly log: Log
  readonly openInBrowser: (url: string) => Promise<unknown>
}

/** Lists and reads the workspace's dashboards, and changes the person's own. All else about them is done on the web. */
export function createDashboards({ createRequests, vemraOrigin, log, openInBrowser }: Deps) {
  const requests = createRequests({ log, subject: 'dashboards', changingRoutes: CHANGING_ROUTES })

  /** A dashboard's page in the web app, or the page that lists them all. */
  function webLinkOf(dashboardId: string | null, workspaceId: string | null): string | null {
    // Spreading null adds no key. Ids "d1" and "w1" give "dashboard=d1&workspace=w1"; two nulls
    // give an empty string, and the path then stays without a question mark.
    const query = new URLSearchParams({
      ...(dashboardId && { dashboard: dashboardId }),
      ...(workspaceId && { workspace: workspaceId }),
    }).toString()
    return vemraPageLink(query ? `${WEB_PATH}?${query}` : WEB_PATH, vemraOrigin)
  }

  // `reason` goes to the log and `message` to the person. If the browser call rejects, so does
  // this, and no opening is logged.
  async function open(link: string | null, reason: string, message: string): Promise<OpenAnswer> {
    if (link === null) {
      log.warn('dashboards.link_refused', { reason })
      return { status: 'failed', message }
    }
    await openInBrowser(link)
    log.info('dashboards.link_opened')
    return { status: 'opened' }
  }

  return {
    async list(): Promise<ListAnswer> {
      // The path holds no id, so a 404 here can only mean that the list itself is missing,
      // whatever its code. The web link goes along, to leave the person a way to their dashboards.
      const answer = await askRoute(requests, {
        route: 'dashboards-list',
        request: { method: 'GET', path: BASE },
        reply: dashboardsSchema,
        refused: mapWorkspaceRefusal(requests, ({ status, code }, { workspaceId }) =>
          status === 404 || code === 'not_found'
            ? { status: 'not-available', webLink: webLinkOf(null, workspaceId) }
            : null,
        ),
      })
      if (answer.status !== 'ok') return answer
      return { status: 'ok', dashboards: answer.reply.dashboards, webLink: webLinkOf(null, answer.workspaceId) }
    },

    async get({ dashboardId, pageId }: { readonly dashboardId: string; readonly pageId: string | null }) {
      // With a null `pageId` the query is left out, and the choice of page is the platform's.
      // There is no rule for refusals here, so the shared ones apply alone.
      const answer = await askRoute(requests, {
        route: 'dashboard-open',
        request: { method: 'GET', path: routeOf(dashboardId), ...(pageId !== null && { query: { page: pageId } }) },
        reply: dashboardSchema,
      })
      if (answer.status !== 'ok') return answer satisfies GetAnswer
      const { workspaceId } = answer
      // The link gets the workspace as it was, possibly null. Only the returned `workspaceId`
      // falls back to the dashboard's id, which must not end up in the link as a workspace.
      return {
        status: 'ok',
        detail: answer.reply,
        webLink: webLinkOf(dashboardId, workspaceId),
        workspaceId: workspaceId ?? dashboardId,
      } satisfies GetAnswer
    },

    async rename({ dashboardId, name }: { readonly dashboardId: string; readonly name: string }) {
      // The code for a long name is looked at before the status, so it wins whatever status it
      // comes with. The name that is returned is the platform's, not the one that was sent.
      const answer = await askRoute(requests, {
        route: 'dashboard-rename',
        request: { method: 'PATCH', path: routeOf(dashboardId), body: { name } },
        reply: dashboardRenamedSchema,
        refused: mapWorkspaceRefusal(requests, (refused) =>
          refused.code === 'name_too_long'
            ? { status: 'name-refused', message: userMessageOf(refused) }
            : changeRefusal(refused),
        ),
      })
      if (answer.status !== 'ok') return answer
      log.info('dashboards.renamed', { dashboardId })
      return { status: 'ok', ...answer.reply.dashboard } as const
    },

    async delete({ dashboardId }: { readonly dashboardId: string }) {
      // "last_dashboard" has to be tried before the common rule: a 403 with a message would
      // otherwise be taken for "not-owner". The reply may have any body, since nothing is read
      // from it.
      const answer = await askRoute(requests, {
        route: 'dashboard-delete',
        request: { method: 'DELETE', path: routeOf(dashboardId) },
        reply: z.unknown(),
        refused: mapWorkspaceRefusal(requests, (refused) =>
          refused.code === 'last_dashboard' ? { status: 'last-dashboard' } : changeRefusal(refused),
        ),
      })
      if (answer.status !== 'ok') return answer
      log.info('dashboards.deleted', { dashboardId })
      return { status: 'ok' } as const
    },

    /** Null opens the page that lists the dashboards. */
    openOnWeb: ({ dashboardId }: { readonly dashboardId: string | null }) =>
      open(webLinkOf(dashboardId, requests.current().workspaceId), 'no_address', NO_WEB_MESSAGE),

    /** Opens what a card links to. */
    openLink: ({ path }: { readonly path: string }) =>
      open(vemraPageLink(path, vemraOrigin), vemraOrigin === null ? 'no_address' : 'not_vemra', NO_LINK_MESSAGE),

    setActive(active: boolean) {
      requests.setActive(active)
    },
  }
}

/**
 * Keeps the id to one part of the path. An id such as ".." throws, and as the request methods are
 * async, their caller sees a rejected promise.
 */
const routeOf = (dashboardId: string) => `${BASE}/${pathSegment(dashboardId)}`

/** What both changes have in common. A 403 with a message refuses this change; one without it, the whole workspace. */
function changeRefusal(refused: Refused) {
  // Null passes the refusal on. A 404 with code "not_found" does so and becomes "not-found",
  // whereas a 405, or a 404 with another code, means that the platform lacks the route.
  const { status, code } = refused
  if (status === 403 && userMessageOf(refused) !== null) return { status: 'not-owner' } as const
  const isMissing = status === 405 || (status === 404 && code !== 'not_found')
  return isMissing ? ({ status: 'not-available' } as const) : null
}

/**
 * Parsed without throwing, because the body of a refusal can have any shape.
 */
function userMessageOf({ body }: Refused): string | null {
  const refusal = dashboardRefusalSchema.safeParse(body)
  return refusal.success ? refusal.data.userMessage : null
}
