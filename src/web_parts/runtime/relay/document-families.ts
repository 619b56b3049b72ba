/*
 * Recognizes requests for a document's mirror sync, sharing and widgets, and turns them into typed
 * records for `send`. Each parser reads the address, method and body, and gives null for what it
 * doesn't take. When the answer is that a newer server is needed, sync and sharing respond through
 * a signal that others can subscribe to, while widgets respond with a plain 404.
 */
import type {
  MirrorSyncRequest,
  ShareRequest,
  WidgetAction,
  WidgetRequest,
} from '../../../bridge/cortex/cortex-web-requests'
import { isLowerCaseUuid, isUuid } from '../../../bridge/is-uuid'
import { jsonResponse } from '../../../renderer/shared/web/web-response'
import { SHARING_NEEDS_NEWER_MESSAGE, WIDGETS_NEED_NEWER_MESSAGE } from './fixed-answers'
import {
  answerThrough,
  createNeedsNewerSignal,
  documentAddressOf,
  jsonBodyOf,
  requestFamily,
  type Send,
} from './request-family'

/** By the method and what follows "/widgets". */
const WIDGET_ACTIONS = new Map<string, WidgetAction>([
  ['GET ', 'list'],
  ['POST ', 'create'],
  ['GET /agent-runs', 'agent-runs'],
  ['POST /from-agent-run', 'from-agent-run'],
  ['POST /generate', 'generate'],
])
/** By the method and what follows a widget's id. */
const ACTIONS_ON_A_WIDGET = new Map<string, WidgetAction>([
  ['POST /refresh', 'refresh'],
  ['PATCH /state', 'state'],
  ['PATCH ', 'save'],
  ['DELETE ', 'remove'],
])

/**
 * Made once for the module, so a subscriber hears of it whichever family instance got the answer.
 */
const mirrorSyncNeedsNewer = createNeedsNewerSignal()
const sharingNeedsNewer = createNeedsNewerSignal(SHARING_NEEDS_NEWER_MESSAGE)

export const onMirrorSyncNeedsNewer = mirrorSyncNeedsNewer.subscribe
export const onSharingNeedsNewer = sharingNeedsNewer.subscribe

export function mirrorSyncFamily(send: Send<MirrorSyncRequest>) {
  return requestFamily(mirrorSyncRequestOf, answerThrough(send, mirrorSyncNeedsNewer.respond))
}

export function sharingFamily(send: Send<ShareRequest>) {
  return requestFamily(shareRequestOf, answerThrough(send, sharingNeedsNewer.respond))
}

export function widgetFamily(send: Send<WidgetRequest>) {
  // Has no signal to subscribe to; the message reaches only the one who asked.
  const needsNewer = () => jsonResponse(404, { error: 'not_available', message: WIDGETS_NEED_NEWER_MESSAGE })
  return requestFamily(widgetRequestOf, answerThrough(send, needsNewer))
}

/**
 * A missing body becomes null and is taken, since a sync may be sent without one. A body that is
 * neither null nor text is refused.
 */
function mirrorSyncRequestOf(method: string, address: string, body: unknown = null): MirrorSyncRequest | null {
  const document = documentAddressOf(address)
  if (method !== 'POST' || document?.rest !== '/sync') return null
  return body === null || typeof body === 'string' ? { slug: document.slug, body } : null
}

function shareRequestOf(method: string, address: string, body: unknown): ShareRequest | null {
  const shared = sharedItemOf(address)
  if (!shared) return null
  const { target, rest } = shared
  // GET and DELETE drop a body they are given; PUT and POST require text.
  if (method === 'GET' && rest === '/sharing') return { target, method, person: null, body: null }
  if ((method === 'PUT' && rest === '/sharing') || (method === 'POST' && rest === '/sharing/people')) {
    return typeof body === 'string' ? { target, method, person: null, body } : null
  }
  // The group also takes in slashes, so "/sharing/people/<id>/x" is captured as "<id>/x" and then
  // fails the UUID check.
  const person = /^\/sharing\/people\/(.+)$/.exec(rest)?.[1]
  return method === 'DELETE' && isUuid(person) ? { target, method, person, body: null } : null
}

function sharedItemOf(address: string): { target: ShareRequest['target']; rest: string } | null {
  const document = documentAddressOf(address)
  if (document) return { target: { slug: document.slug }, rest: document.rest }
  // Without a match `folderId` is undefined, and the UUID check turns that into null.
  const [, folderId, rest = ''] = /^\/api\/cortex\/folders\/([^/]+)(\/.*)$/.exec(address) ?? []
  return isUuid(folderId) ? { target: { folderId }, rest } : null
}

function widgetRequestOf(method: string, address: string, body: unknown): WidgetRequest | null {
  const document = documentAddressOf(address)
  const json = jsonBodyOf(method, body)
  // The prefix alone also lets "/widgetsx" by, but its tail "x" then fits no action.
  if (!document?.rest.startsWith('/widgets') || !json) return null

  const tail = document.rest.slice('/widgets'.length)
  const [, segment, afterId] = /^\/([^/]+)(.*)$/.exec(tail) ?? []
  // Only a lower-case UUID counts as a widget's id. Any other segment leaves the whole tail to be
  // looked up, so "/generate" is an action and "/generate/refresh" is nothing.
  const widgetId = isLowerCaseUuid(segment) ? segment : null
  // The keys join method and rest with a space that stays when the rest is empty: "PATCH
  // /<id>/state" looks up "PATCH /state", and "DELETE /<id>" looks up "DELETE ".
  const action = widgetId ? ACTIONS_ON_A_WIDGET.get(`${method} ${afterId}`) : WIDGET_ACTIONS.get(`${method} ${tail}`)
  return action ? { slug: document.slug, action, widgetId, ...json } : null
}
