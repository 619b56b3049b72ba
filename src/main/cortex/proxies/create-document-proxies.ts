// The requests of the web parts around one document: its widgets, its sharing and its mirror.
import { z } from 'zod'
import type { MirrorSyncRequest, ShareRequest, WidgetRequest } from '../../../bridge/cortex/cortex-web-requests'
import type { ApiRequest } from '../../backend/api/api-answer'
import type { Requests } from '../../backend/api/create-calls-requests'
import type { Log } from '../../backend/logger'
import { documentRoute, folderRoute } from '../cortex-addresses'
import { askTwin, relay } from './ask-twin'

/** The page gives up after 30 seconds, and must do so first. */
const SYNC_TIMEOUT_MS = 35_000
const DAY_SECONDS = 86_400

/** ":id" stands for the widget's id. */
const WIDGET_ROUTES: Readonly<Record<WidgetRequest['action'], Pick<ApiRequest, 'method' | 'path' | 'timeoutMs'>>> = {
  list: { method: 'GET', path: '' },
  create: { method: 'POST', path: '' },
  'agent-runs': { method: 'GET', path: '/agent-runs' },
  'from-agent-run': { method: 'POST', path: '/from-agent-run' },
  generate: { method: 'POST', path: '/generate', timeoutMs: 120_000 },
  refresh: { method: 'POST', path: '/:id/refresh' },
  state: { method: 'PATCH', path: '/:id/state' },
  save: { method: 'PATCH', path: '/:id' },
  remove: { method: 'DELETE', path: '/:id' },
}

/**
 * A wait that is negative, not whole or longer than a day fails the check as a whole. 90,000
 * seconds is over the 86,400 allowed, so `waitOf` turns to the header.
 */
const waitSchema = z.object({ retry_after_seconds: z.int().min(0).max(DAY_SECONDS) })

type Deps = { readonly requests: Requests; readonly log: Log }

/** For the bridge's argument check. */
export const isWidgetAction = (action: unknown) => typeof action === 'string' && Object.hasOwn(WIDGET_ROUTES, action)

/**
 * Both or neither: 'save' has ":id" in its path and needs a widget, 'list' has none and needs
 * null. The action must be a known one, or the lookup gives undefined and this throws.
 */
export const fitsWidgetRoute = ({ action, widgetId }: WidgetRequest) =>
  WIDGET_ROUTES[action].path.includes(':id') === (widgetId !== null)

export function createCortexWidgets({ requests, log }: Deps) {
  return {
    widgetRequest({ slug, action, widgetId, body }: WidgetRequest) {
      const route = WIDGET_ROUTES[action]
      // For the slug 'a' and the action 'state' this ends in /a/widgets/, the widget's id and
      // /state. For 'list' nothing follows /widgets.
      const path = `${documentRoute(slug)}/widgets${route.path.replace(':id', widgetId ?? '')}`
      // The route is spread first so that the full path replaces the short one from the table. The
      // method and any time limit stay the table's, so a caller picks an action and never a
      // method.
      return askTwin(requests, log, { ...route, label: `widget-${action}`, path, body })
    },
  }
}

export function createCortexSharing({ requests, log }: Deps) {
  return {
    shareRequest({ target, method, person, body }: ShareRequest) {
      const item = 'slug' in target ? documentRoute(target.slug) : folderRoute(target.folderId)
      // The whole object is built before one entry is picked, so '/people/null' exists but goes
      // unused unless the method is DELETE. The argument check makes sure that a DELETE, and no
      // other method, has a person.
      const tail = { GET: '', PUT: '', POST: '/people', DELETE: `/people/${person}` }[method]
      return relay(
        requests,
        { method, path: `${item}/sharing${tail}`, body },
        {
          onChanged: () => log.info('cortex.sharing_changed', { method, folder: 'folderId' in target }),
          onRefused: ({ status, code }) => log.warn('cortex.sharing_refused', { method, status, code }),
        },
      )
    },
  }
}

export function createCortexMirrorSync({ requests, log }: Deps) {
  return {
    mirrorSync({ slug, body }: MirrorSyncRequest) {
      // Serves the log alone; the body is sent on as it came. A null body is read as JSON null,
      // which counts as false, and so does any value but a literal true.
      const keepInSync = JSON.parse(body ?? 'null')?.keepInSyncViaMe === true
      // `relay` spreads the fields of `detailsOf` last, so the wait stands beside the error's code
      // and words in the reply.
      return relay(
        requests,
        { method: 'POST', path: `${documentRoute(slug)}/sync`, body, timeoutMs: SYNC_TIMEOUT_MS },
        {
          onChanged: () => log.info('cortex.mirror_synced', { keepInSync }),
          onRefused: ({ status, code }) => log.warn('cortex.mirror_sync_refused', { status, code }),
          detailsOf: (refused) => waitOf(refused.body, refused.retryAfterMs),
        },
      )
    },
  }
}

/** How long to wait before the next sync: what the refusal's body says, or else its header. */
export function waitOf(body: unknown, retryAfterMs: number | null): Partial<z.infer<typeof waitSchema>> {
  // Rounded up so that nobody is told to come back too early: 1,500 ms become 2 seconds. Without a
  // header the result has no such field at all.
  const fromHeader = retryAfterMs === null ? {} : { retry_after_seconds: Math.ceil(retryAfterMs / 1_000) }
  // A failed parse leaves `data` undefined and does not throw. A good one keeps only the field of
  // the schema, so nothing else from the refusal's body gets out this way.
  return waitSchema.safeParse(body).data ?? fromHeader
}
