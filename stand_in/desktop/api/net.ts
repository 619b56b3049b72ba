// Electron's `net` over Node's `fetch`. It fails as the real one does: with Chromium's "net::ERR_*" messages, and with a
// rejection where `net.fetch` meets a redirect that it isn't to follow.
import { Readable, Writable } from 'node:stream'
import type { ClientRequest, ClientRequestConstructorOptions, Net } from 'electron'

/**
 * Other 3xx statuses, such as 304, pass through as ordinary replies.
 */
const REDIRECTS = new Set([301, 302, 303, 307, 308])
const SLIDE_PICTURE_HOST = 'lh3.googleusercontent.com'
/**
 * Maps the error codes of Node and its `fetch` to the part after `net::ERR_`. A code that isn't
 * listed becomes `FAILED`.
 */
const CHROMIUM_ERRORS: Partial<Record<string, string>> = {
  CERT_HAS_EXPIRED: 'CERT_DATE_INVALID',
  DEPTH_ZERO_SELF_SIGNED_CERT: 'CERT_AUTHORITY_INVALID',
  EAI_AGAIN: 'NAME_RESOLUTION_FAILED',
  ECONNREFUSED: 'CONNECTION_REFUSED',
  ECONNRESET: 'CONNECTION_RESET',
  EHOSTUNREACH: 'ADDRESS_UNREACHABLE',
  ENETUNREACH: 'ADDRESS_UNREACHABLE',
  ENOTFOUND: 'NAME_NOT_RESOLVED',
  ERR_TLS_CERT_ALTNAME_INVALID: 'CERT_COMMON_NAME_INVALID',
  SELF_SIGNED_CERT_IN_CHAIN: 'CERT_AUTHORITY_INVALID',
  UNABLE_TO_GET_ISSUER_CERT_LOCALLY: 'CERT_AUTHORITY_INVALID',
  UNABLE_TO_VERIFY_LEAF_SIGNATURE: 'CERT_AUTHORITY_INVALID',
  UND_ERR_CONNECT_TIMEOUT: 'CONNECTION_TIMED_OUT',
  UND_ERR_SOCKET: 'EMPTY_RESPONSE',
}

export const net = {
  isOnline: () => true,

  async fetch(input, init) {
    const request = toLocalPlatform(new Request(input, init))
    // The policy `error` is sent as `manual` too. The redirect then comes back as a reply, and the
    // code below can throw the matching message. `fetch` itself would reject with a network error,
    // which `send` would turn into a plain `net::ERR_FAILED`.
    const redirect = request.redirect === 'follow' ? 'follow' : 'manual'
    const reply = await send(request, { redirect, signal: init?.signal ?? request.signal })
    if (!REDIRECTS.has(reply.status)) return reply
    // Nobody will read this body, so it is cancelled to free the connection.
    await reply.body?.cancel()
    throw redirectError(request.redirect)
  },

  request: (options) => createRequest(typeof options === 'string' ? { url: options } : options),
} satisfies Partial<Net>

/** Slide pictures must have addresses on Google's own host. Here the local platform serves them. */
function toLocalPlatform(request: Request): Request {
  // Replaces the origin and keeps the path, query, method, headers and body. The backend's address
  // must not end in a slash, or the path would begin with two. `net.request` doesn't pass through
  // here.
  const { hostname, pathname, search } = new URL(request.url)
  const backend = process.env.VEMRA_BACKEND_URL
  return backend && hostname === SLIDE_PICTURE_HOST ? new Request(backend + pathname + search, request) : request
}

/** Without `followRedirect`: a manual redirect is reported, then cancelled. */
function createRequest(options: ClientRequestConstructorOptions): ClientRequest {
  const { protocol = 'http:', hostname, port, path = '/', method = 'GET', redirect = 'follow' } = options
  // `url` wins over the separate parts. `host` is taken to include its port, so `port` counts only
  // beside `hostname`.
  const url = options.url ?? `${protocol}//${options.host ?? (port ? `${hostname}:${port}` : hostname)}${path}`
  const headers = new Headers(Object.entries(options.headers ?? {}).map(([name, value]) => [name, String(value)]))
  const chunks: Buffer[] = []
  const aborted = new AbortController()
  const { signal } = aborted

  // Runs once the caller has ended the request, when all chunks of the body are there.
  async function exchange() {
    const body = chunks.length > 0 ? Buffer.concat(chunks) : null
    const reply = await send(url, {
      method,
      headers,
      body,
      signal,
      redirect: redirect === 'follow' ? redirect : 'manual',
    })
    if (REDIRECTS.has(reply.status)) {
      // A relative location is resolved against the requested address.
      const target = new URL(reply.headers.get('location') ?? '', url).href
      const replyHeaders = Object.fromEntries([...reply.headers].map(([name, value]) => [name, [value]]))
      // The event goes out before the throw, so listeners hear `redirect` first and then `error`,
      // which `final` emits.
      if (redirect === 'manual') request.emit('redirect', reply.status, method, target, replyHeaders)
      throw redirectError(redirect)
    }
    const incoming = Readable.from(reply.body ?? []).on('error', () => {}) // An abort may find nobody listening.
    const head = { statusCode: reply.status, headers: Object.fromEntries(reply.headers) }
    request.emit('response', Object.assign(incoming, head))
  }

  // With `autoDestroy` the stream would close itself soon after `end()`, while the reply is still
  // on its way.
  const request = new Writable({
    autoDestroy: false,
    write(chunk, _encoding, done) {
      // A writable stream turns strings into buffers by default, so `Buffer.concat` can join the
      // chunks.
      chunks.push(chunk)
      done()
    },
    final(done) {
      // Not awaited, so the request finishes without waiting for its reply. After an abort the
      // failure is dropped and no `error` event follows.
      exchange().catch((error) => signal.aborted || request.emit('error', error))
      done()
    },
  })
  const controls = {
    abort: () => aborted.abort(),
    setHeader: (name: string, value: string) => headers.set(name, value),
  }
  return Object.assign(request, controls) as unknown as ClientRequest // As much of it as the app uses.
}

/**
 * Node's `fetch` reports a network failure as a TypeError with the real error in `cause`. A cause
 * with the code `ECONNREFUSED` thus becomes `net::ERR_CONNECTION_REFUSED`.
 */
async function send(input: Request | string, init: RequestInit): Promise<Response> {
  try {
    return await fetch(input, init)
  } catch (error) {
    if (!(error instanceof TypeError && error.cause)) throw error // Aborted, or a request that was never valid.
    const { code = '' } = error.cause as NodeJS.ErrnoException
    throw new Error(`net::ERR_${CHROMIUM_ERRORS[code] ?? 'FAILED'}`)
  }
}

function redirectError(policy: string): Error {
  return new Error(
    policy === 'manual' ? 'Redirect was cancelled' : "Attempted to redirect, but redirect policy was 'error'",
  )
}
