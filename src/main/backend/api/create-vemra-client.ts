/*
 * Sends requests to the product API with the person's access token and turns what happens into an
 * answer. `send` and `stream` both go through `exchange`, which times the request, and
 * `untilAnswered`, which holds the token and decides after each `sendOnce` whether to repeat,
 * renew the token or stop. `send` gives the parsed body and can be stopped between attempts by
 * `until`; `stream` hands over the unread body and can be cut off by its signal.
 */
import type { AuthService } from '../auth/auth-service'
import { errorMessage } from '../error-message'
import type { Log } from '../logger'
import type { ApiAnswer, ApiRequest, StreamAnswer } from './api-answer'
import type { Fetch } from './create-net-fetch'
import { createSendOnce, loggedPath, type Pass, type Wait, waitFor } from './send-once'

/** Attempts at one request, the first one included. */
export const MAX_ATTEMPTS = 3
export const RETRY_WAIT_MS = 1_000
/** The client gives up on a longer Retry-After. */
export const MAX_WAIT_MS = 10_000
const SLOW_REQUEST_MS = 2_000

export type VemraClient = ReturnType<typeof createVemraClient>

type Deps = {
  readonly apiUrl: string
  readonly signIn: Pick<AuthService, 'getAccessToken' | 'refreshAccessToken'>
  readonly log: Log
  readonly fetch: Fetch
  readonly wait?: Wait
  readonly now?: () => number
}
type Outcome =
  { readonly kind: 'ok'; readonly reply: Response; readonly body: unknown } | Exclude<StreamAnswer, { kind: 'ok' }>

/** The client of the product API. Every outcome of a request is returned as an answer, never thrown. */
export function createVemraClient({ apiUrl, signIn, log, fetch, wait = waitFor, now = Date.now }: Deps) {
  const sendOnce = createSendOnce({ apiUrl, log, fetch, wait })

  async function exchange(request: ApiRequest, cancel?: AbortSignal, until?: AbortSignal): Promise<Outcome> {
    const startedAt = now()
    let attempts = 0
    const outcome = await untilAnswered(request, cancel, until, (token) => {
      attempts += 1
      return sendOnce(token, request, cancel)
    })
    // Covers the token, the attempts and the waits between them. For a good stream it ends with
    // the headers.
    const ms = Math.round(now() - startedAt)
    if (ms >= SLOW_REQUEST_MS) {
      log.info('vemra.slow', { path: loggedPath(request.path), method: request.method, ms, attempts })
    }
    return outcome
  }

  async function untilAnswered(
    { method, path: fullPath }: ApiRequest,
    cancel: AbortSignal | undefined,
    until: AbortSignal | undefined,
    sendWith: (token: string) => Promise<Pass>,
  ): Promise<Outcome> {
    const path = loggedPath(fullPath)
    let token: string | null
    try {
      token = await signIn.getAccessToken()
    } catch (error) {
      log.warn('vemra.sign_in_unreachable', { path, error: errorMessage(error) })
      return { kind: 'unreachable', neverSent: true }
    }
    let refreshed = false
    // Stays true once set. If a GET is reset in its first attempt and finds no connection in the
    // next two, the answer still lacks `neverSent`, because the first one may have reached the
    // server.
    let mayHaveArrived = false
    const unreachable = (): Outcome => ({ kind: 'unreachable', ...(!mayHaveArrived && { neverSent: true }) })

    for (let attempt = 1; token !== null; attempt++) {
      // Looked at before each attempt, because the waits and the token refresh below don't listen
      // to either signal.
      if (cancel?.aborted) return { kind: 'cancelled' }
      // The token may already be another person's.
      if (until?.aborted) return { kind: 'signed-out' }
      const mayRetry = attempt < MAX_ATTEMPTS
      const pass = await sendWith(token)
      if (pass.kind === 'cancelled') return pass
      if (pass.kind === 'failed') {
        mayHaveArrived ||= !pass.neverSent
        // Repeating a change that may have arrived could carry it out twice. A POST that found no
        // connection is tried again after a second; one whose connection was reset ends here.
        const isSafeToRepeat = method === 'GET' || pass.neverSent
        if (!mayRetry || !isSafeToRepeat) return unreachable()
        await wait(RETRY_WAIT_MS)
        continue
      }
      const { reply, body } = pass
      if (pass.isGood) return { kind: 'ok', reply, body }

      const code = errorCode(body)
      const retryAfterMs = retryAfter(reply.headers)
      if (code === 'unauthenticated') {
        log.warn('vemra.sign_in_refused', { path, refreshed })
        // This branch doesn't look at `mayRetry`, so the flag is what ends the loop when the
        // renewed token is refused too.
        if (refreshed) return { kind: 'signed-out' }
        refreshed = true
        try {
          token = await signIn.refreshAccessToken()
        } catch (error) {
          log.warn('vemra.sign_in_refresh_unreachable', { error: errorMessage(error) })
          return unreachable()
        }
      } else if (code === 'auth_unavailable') {
        log.warn('vemra.sign_in_service_unavailable', { path, attempt })
        const waitMs = retryAfterMs ?? RETRY_WAIT_MS
        // A Retry-After of 5 waits 5 000 ms. One of 30 gives 30 000, more than the 10 000 allowed,
        // and ends the request at once.
        if (!mayRetry || waitMs > MAX_WAIT_MS) return unreachable()
        await wait(waitMs)
      } else {
        return { kind: 'refused', status: reply.status, code, retryAfterMs, body }
      }
    }
    return { kind: 'signed-out' }
  }

  return {
    /** Once `until` is aborted, no further attempt is made. One that is under way is left to end. */
    async send(request: ApiRequest, { until }: { readonly until?: AbortSignal } = {}): Promise<ApiAnswer> {
      const outcome = await exchange(request, undefined, until)
      if (outcome.kind === 'cancelled') throw new Error('A request to Vemra was cancelled with nothing to cancel it')
      return outcome.kind === 'ok' ? { kind: 'ok', status: outcome.reply.status, body: outcome.body } : outcome
    },

    /** Aborting the signal also ends the reading of the body. */
    async stream(request: ApiRequest, { signal }: { signal: AbortSignal }): Promise<StreamAnswer> {
      const outcome = await exchange(request, signal)
      if (outcome.kind !== 'ok') return outcome
      const { status, headers, body } = outcome.reply
      // A reply such as a 204 has no body. An empty, closed stream spares the caller that case.
      return { kind: 'ok', status, headers, body: body ?? new ReadableStream({ start: (empty) => empty.close() }) }
    },
  }
}

function errorCode(body: unknown): string | null {
  const code = typeof body === 'object' && body !== null && 'error' in body ? body.error : null
  return typeof code === 'string' ? code : null
}

function retryAfter(headers: Headers): number | null {
  const seconds = headers.get('retry-after') ?? ''
  // Takes whole seconds only: "7" becomes 7 000. A date or a missing header gives null, and the
  // usual wait applies.
  return /^\d+$/.test(seconds) ? Number(seconds) * 1_000 : null
}
