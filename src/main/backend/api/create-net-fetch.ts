import type { IncomingMessage, Net } from 'electron'

export type Fetch = typeof globalThis.fetch

const PROTOCOLS = new Set(['http:', 'https:'])
const STATUSES_WITHOUT_BODY = new Set([204, 205, 304])
const STATELESS = { credentials: 'omit', cache: 'no-store', bypassCustomProtocolHandlers: true } as const

/**
 * `fetch` over Chromium's network stack, which follows the system's proxy and certificates as Node's does not. It sends
 * no cookies, uses no cache and takes only http(s): Electron's own would also read `file:` addresses.
 */
export function createNetFetch(net: Pick<Net, 'fetch' | 'request'>): Fetch {
  return async (input, init) => {
    const request = new Request(input, init)
    if (!PROTOCOLS.has(new URL(request.url).protocol)) throw new TypeError('Only http and https addresses are fetched')
    // The caller's own signal: a request follows its signal only for as long as nobody garbage-collects the request.
    const signal = init?.signal ?? request.signal
    if (request.redirect === 'manual') return fetchWithoutFollowing(net, request, signal)
    return net.fetch(request, { ...STATELESS, signal })
  }
}

/** `net.fetch` rejects where `fetch` would answer with the redirect. Only `net.request` reports it. */
async function fetchWithoutFollowing(net: Pick<Net, 'request'>, request: Request, signal: AbortSignal) {
  const { url, method } = request
  const body = request.body ? Buffer.from(await request.arrayBuffer()) : undefined
  signal.throwIfAborted()
  const headers = Object.fromEntries(request.headers)
  const outgoing = net.request({ ...STATELESS, url, method, headers, redirect: 'manual' })
  signal.addEventListener('abort', () => outgoing.abort(), { once: true })

  return new Promise<Response>((resolve, reject) => {
    signal.addEventListener('abort', () => reject(signal.reason), { once: true })
    outgoing.on('error', reject)
    outgoing.on('redirect', (status, _method, _url, replyHeaders) => {
      resolve(new Response(null, { status, headers: toHeaders(replyHeaders) }))
      outgoing.abort()
    })
    outgoing.on('response', (incoming) => {
      const { statusCode: status } = incoming
      const stream = toStream(incoming, signal, () => outgoing.abort())
      try {
        const init = { status, headers: toHeaders(incoming.headers) }
        resolve(new Response(STATUSES_WITHOUT_BODY.has(status) ? null : stream, init))
      } catch (error) {
        reject(error) // A status or a header that `Response` doesn't accept.
      }
    })
    outgoing.end(body)
  })
}

function toHeaders(headers: Readonly<Record<string, string | string[]>>): Headers {
  return new Headers(
    Object.entries(headers).map(([name, value]): [string, string] => [name, [value].flat().join(', ')]),
  )
}

function toStream(incoming: IncomingMessage, signal: AbortSignal, abort: () => void): ReadableStream<Uint8Array> {
  let isOpen = true
  return new ReadableStream({
    start(controller) {
      const fail = (error: unknown) => {
        isOpen = false
        controller.error(error)
      }
      signal.addEventListener('abort', () => fail(signal.reason), { once: true })
      incoming.on('error', fail)
      incoming.on('data', (chunk) => isOpen && controller.enqueue(chunk))
      incoming.on('end', () => isOpen && controller.close())
    },
    cancel() {
      isOpen = false
      abort()
    },
  })
}
