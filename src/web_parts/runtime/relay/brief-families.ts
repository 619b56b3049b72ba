/*
 * Turns web requests about briefs, and about what a brief's text can mention, into typed records
 * for `send`. An address is parsed into a place and a route, the method and body are checked
 * against that route, and a request that doesn't fit gives null, so the family doesn't take it.
 * `briefPlaceOfPath` uses the same parser without the method or body.
 */
import { isUuid } from '../../../bridge/is-uuid'
import type { BriefAction, BriefPlace, BriefRequest, MentionAsk } from '../../../bridge/tasks/brief'
import { PLACE_KINDS } from '../../../bridge/tasks/space-tree'
import { answerThrough, requestFamily, type Send } from './request-family'

/**
 * The plural "s" stays outside `kind`: "/api/lists/<id>/brief/revisions" gives "list" and the tail
 * "/revisions". A query stays in the tail, so "/brief?x=1" fits no route.
 */
const BRIEF_PATH = /^\/api\/(?<kind>\w+)s\/(?<placeId>[^/]+)\/brief(?<tail>.*)$/

/** By what follows "/brief". Only the writes carry a body. */
const BRIEF_ROUTES: readonly { action: BriefAction; method: string; tail: RegExp }[] = [
  { action: 'save', method: 'PUT', tail: /^$/ },
  { action: 'title', method: 'PUT', tail: /^\/title$/ },
  { action: 'revisions', method: 'GET', tail: /^\/revisions$/ },
  { action: 'revision', method: 'GET', tail: /^\/revisions\/([^/]+)$/ },
  { action: 'restore', method: 'POST', tail: /^\/revisions\/([^/]+)\/restore$/ },
]

export function briefFamily(send: Send<BriefRequest>) {
  return requestFamily(briefRequestOf, answerThrough(send))
}

/** The people and pages that a text can mention. */
export function briefMentionFamily(send: Send<MentionAsk>) {
  return requestFamily(mentionAskOf, answerThrough(send))
}

/** Whose brief a path belongs to: its text, title or revisions. */
export function briefPlaceOfPath(path: string): BriefPlace | null {
  // No method is asked for, so the bare "/brief" path names its place even though only PUT is
  // relayed there.
  return briefRouteOf(path)?.place ?? null
}

function briefRequestOf(method: string, address: string, body: unknown): BriefRequest | null {
  const route = briefRouteOf(address)
  // Each tail has one method, so finding the route by tail first is enough. This also covers a
  // missing route.
  if (route?.method !== method) return null
  const request = { ...route.place, action: route.action, revisionId: route.revisionId }
  if (method === 'GET') return { ...request, body: null }
  // An empty string still counts as a body; undefined or a Blob does not.
  return typeof body === 'string' ? { ...request, body } : null
}

function briefRouteOf(address: string) {
  const { kind: kindText, placeId, tail = '' } = BRIEF_PATH.exec(address)?.groups ?? {}
  const kind = PLACE_KINDS.find((known) => known === kindText)
  const route = BRIEF_ROUTES.find((known) => known.tail.test(tail))
  if (!kind || !isUuid(placeId) || !route) return null

  const revisionId = route.tail.exec(tail)?.[1] ?? null
  // Ids must be UUIDs, so a segment such as ".." never reaches `send`.
  if (revisionId !== null && !isUuid(revisionId)) return null
  return { place: { kind, placeId }, action: route.action, method: route.method, revisionId }
}

/** Only the search passes its query on. The others drop theirs: main adds the workspace itself. */
function mentionAskOf(method: string, address: string, body: unknown): MentionAsk | null {
  // Splits at the first "?", so "search?q=a?b" keeps "q=a?b". An address with "#" doesn't match,
  // which leaves `path` undefined and ends in null.
  const [, path, query = ''] = /^([^?#]*)(?:\?([^#]*))?$/.exec(address) ?? []
  if (method === 'GET') {
    if (path === '/api/team/members') return { ask: 'team', query: null, body: null }
    if (path === '/api/doc-page-links/search') return { ask: 'pages', query, body: null }
  }
  if (method === 'POST' && typeof body === 'string') {
    if (path === '/api/doc-page-links') return { ask: 'page-names', query: null, body }
    if (path === '/api/doc-page-links/new-page') return { ask: 'new-page', query: null, body }
  }
  return null
}
