import { setTimeout as startWait } from 'node:timers/promises'
import { parseJson } from '../../../bridge/parse-json'
import type { Log } from '../logger'
import type { ApiRequest } from './api-answer'
import type { Fetch } from './create-net-fetch'
import { failedBeforeSending, fetchFailureReason } from './fetch-failure'

const REQUEST_TIMEOUT_MS = 15_000
/** For streams: an agent takes longer to start answering. */
const HEADERS_TIMEOUT_MS = 30_000
const REDIRECTS = new Set([301, 302, 303, 307, 308])

/** A wait ends early, by throwing, when its signal is aborted. */
export type Wait = (ms: number, signal?: AbortSignal) => Promise<void>
export const waitFor: Wait = (ms, signal) => startWait(ms, undefined, { signal })

export type Pass =
  /** `body` is the parsed JSON, the `location` of an answered redirect, or null for a stream. */
  | { readonly kind: 'replied'; readonly isGood: boolean; readonly reply: Response; readonly body: unknown }
  | { readonly kind: 'cancelled' }
  | { readonly kind: 'failed'; readonly neverSent: boolean }

type Deps = { readonly apiUrl: string; readonly log: Log; readonly fetch: Fetch; readonly wait: Wait }

/** One attempt at a request. With a signal it is a stream: the time limit ends with the headers, and a good body stays unread. */
export function createSendOnce({ apiUrl, log, fetch, wait }: Deps) {
  return async function sendOnce(token: string, request: ApiRequest, cancel?: AbortSignal): Promise<Pass> {
    const ended = new AbortController()
    try {
      const limitMs = cancel ? HEADERS_TIMEOUT_MS : (request.timeoutMs ?? REQUEST_TIMEOUT_MS)
      const limit = timeLimit(wait(limitMs, ended.signal))
      const signal = cancel ? AbortSignal.any([cancel, limit]) : limit
      const reply = await fetch(addressOf(apiUrl, request), { ...requestInitOf(request, token), signal })
      // A hotel's Wi-Fi answers any request with its sign-in page: the API never saw the change.
      if (request.method !== 'GET' && reply.ok && isWebPage(reply) && /^\s*</.test(await reply.clone().text())) {
        throw new Error('A web page came in place of an answer')
      }
      if (cancel && reply.ok) return { kind: 'replied', isGood: true, reply, body: null }
      if (request.redirect === 'answer' && REDIRECTS.has(reply.status)) {
        await reply.body?.cancel()
        return { kind: 'replied', isGood: true, reply, body: { location: reply.headers.get('location') } }
      }
      // The body is null for an empty reply, and for one that isn't JSON, such as a proxy's error page.
      return { kind: 'replied', isGood: reply.ok, reply, body: parseJson(await reply.text()) ?? null }
    } catch (error) {
      if (cancel?.aborted) return { kind: 'cancelled' }
      const neverSent = failedBeforeSending(error)
      log.warn('vemra.unreachable', { path: loggedPath(request.path), neverSent, error: fetchFailureReason(error) })
      return { kind: 'failed', neverSent }
    } finally {
      ended.abort()
    }
  }
}

const isWebPage = ({ headers }: Response) => /^text\/html/i.test(headers.get('content-type') ?? '')

function timeLimit(wait: Promise<void>): AbortSignal {
  const limit = new AbortController()
  wait.then(
    () => limit.abort(new DOMException('No answer in time', 'TimeoutError')),
    () => {}, // The answer came first.
  )
  return limit.signal
}

function addressOf(apiUrl: string, { path, query = {} }: ApiRequest): URL {
  const address = new URL(path, apiUrl)
  for (const [key, values] of Object.entries(query)) {
    for (const value of [values].flat()) address.searchParams.append(key, value)
  }
  return address
}

function requestInitOf({ method, body, form, redirect }: ApiRequest, token: string): RequestInit {
  const isJson = !form && body !== undefined
  return {
    method,
    headers: { authorization: `Bearer ${token}`, ...(isJson && { 'content-type': 'application/json' }) },
    body: form ?? (isJson ? JSON.stringify(body) : undefined),
    redirect: redirect === 'answer' ? 'manual' : 'error',
  }
}

/** The start of a path, for the log. The rest may contain the name of somebody's document. */
export function loggedPath(path: string): string {
  const segments = path.replace(/[?#].*/s, '').split('/')
  return segments.length > 4 ? `${segments.slice(0, 4).join('/')}/…` : segments.join('/')
}
