import type { WebAnswer } from '../../../bridge/web-answer'

/** Browsers give these no body, and `Response` throws when given one. */
const STATUSES_WITHOUT_BODY = [204, 205, 304]
const NETWORK_FAILURE_MESSAGE = 'Failed to fetch'
const NEVER_SENT = 'never-sent'

/** What a web part would have got from the web server. Throws where a browser's request would. */
export function responseOf(answer: WebAnswer): Response {
  if (answer.kind === 'unreachable') throw networkFailure(answer.neverSent)
  if (answer.kind === 'needs-newer') return jsonResponse(404, { error: 'not_available' })
  return webResponse(answer.status, answer.body || null, { 'content-type': 'application/json' })
}

export function jsonResponse(status: number, body: unknown): Response {
  return responseOf({ kind: 'answer', status, body: JSON.stringify(body) })
}

export function webResponse(status: number, body: BodyInit | null, headers: HeadersInit): Response {
  return new Response(STATUSES_WITHOUT_BODY.includes(status) ? null : body, { status, headers })
}

/** What a browser throws when a request gets no answer. */
export function networkFailure(neverSent = false): TypeError {
  return new TypeError(NETWORK_FAILURE_MESSAGE, neverSent ? { cause: NEVER_SENT } : undefined)
}

/** The change certainly wasn't made. After any other network failure it may have been. */
export const wasNeverSent = (error: unknown) => isNetworkFailure(error) && (error as Error).cause === NEVER_SENT

export function isNetworkFailure(error: unknown): boolean {
  return error instanceof TypeError && error.message === NETWORK_FAILURE_MESSAGE
}

export function abortError(message = 'The editor stopped waiting.'): DOMException {
  return new DOMException(message, 'AbortError')
}

/** Sends nothing if the signal has aborted. A later abort only stops the wait: main goes on with the request. */
export async function sendUnlessAborted<Answer>(send: () => Promise<Answer>, signal?: AbortSignal): Promise<Answer> {
  if (signal?.aborted) throw abortError()
  return new Promise((resolve, reject) => {
    const stopWaiting = () => reject(abortError())
    signal?.addEventListener('abort', stopWaiting)
    send()
      .then(resolve, reject)
      .finally(() => signal?.removeEventListener('abort', stopWaiting))
  })
}
