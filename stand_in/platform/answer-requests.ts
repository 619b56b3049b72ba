/*
 * Turns a list of routes and a source of faults into a listener for Node's HTTP server. A request
 * first takes its fault, which may delay it or answer in place of a route. Otherwise its whole
 * body is read, the router picks the route, and `send` writes the answer as bytes, as a stream or
 * without a body. Faults that break the connection after the route ran leave the route's effects
 * in place.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'
import { buffer } from 'node:stream/consumers'
import { setTimeout as wait } from 'node:timers/promises'
import type { Faults } from './faults'
import { type Answer, json, page, type Route, refuse } from './route'

/** The request listener of one server: applies the faults, finds the route, sends its answer. */
export function answerRequests({ routes, faults }: { routes: readonly Route[]; faults: Faults }) {
  // Built once per server, so a duplicate route fails at creation and not at some later request.
  const findRoute = createRouter(routes)

  async function answerTo(request: IncomingMessage, { pathname, searchParams }: URL, bytes: Buffer): Promise<Answer> {
    const { method, headers } = request
    // HEAD falls back to the GET route, whose answer is then sent without its body.
    const found = findRoute(method, pathname) ?? (method === 'HEAD' ? findRoute('GET', pathname) : null)
    if (!found) return noRoute(method, pathname)
    return found.route.answer({ params: found.params, query: searchParams, headers, bytes })
  }

  return async (request: IncomingMessage, response: ServerResponse) => {
    // `request.url` holds just the path and query, and `URL` needs a base to parse them. The host
    // is never used.
    const url = new URL(request.url ?? '/', 'https://platform.invalid')
    const fault = faults.take(request.method, url.pathname)
    if (fault?.afterMs) await wait(fault.afterMs)
    if (fault?.kind === 'slow') await wait(fault.ms)
    // Cut off before the body is read or a route is called, so nothing is stored.
    if (fault?.kind === 'drop') return void request.socket.destroy()
    if (fault?.kind === 'missing') return send(noRoute(request.method, url.pathname), request, response)
    if (fault?.kind === 'nonsense') return send(page('Welcome to our guest Wi-Fi'), request, response)
    if (fault?.kind === 'refuse') {
      const { status, code, retryAfterSeconds } = fault
      if (retryAfterSeconds !== undefined) response.setHeader('retry-after', retryAfterSeconds)
      // Sign-in reads the last two.
      return send(refuse(status, code, { error_code: code, message: code }), request, response)
    }
    try {
      const bytes = await buffer(request)
      // With `half`, the route gets a truncated body: of 3 bytes, `subarray(0, 1.5)` keeps 1.
      const answer = await answerTo(request, url, fault?.kind === 'half' ? bytes.subarray(0, bytes.length / 2) : bytes)
      // The route has already done its work here, but the client sees only a broken connection.
      if (fault?.kind === 'lose' || fault?.kind === 'half') response.destroy()
      else await send(answer, request, response)
    } catch (error) {
      if (response.destroyed && !request.readableEnded) return // The client cancelled its upload.
      console.error(`The local platform failed at ${request.method} ${url.pathname}:`, error)
      // Once the headers are out, the status can't become 500 any more. Breaking the connection is
      // the way left to show the failure.
      if (response.headersSent) response.destroy()
      else await send(refuse(500, 'internal_error'), request, response)
    }
  }
}

/** No error code, which is how the app tells a missing route from a missing record. */
function noRoute(method: string | undefined, path: string): Answer {
  return json({ message: `No route for ${method} ${path}` }, 404)
}

function createRouter(routes: readonly Route[]) {
  const seen = new Set<string>()
  for (const { method, path } of routes) {
    // Param names don't count: `/notes/:id` and `/notes/:noteId` both give `GET /notes/:` and so
    // collide.
    const key = `${method} ${path.replace(/:\w+/g, ':')}`
    if (seen.has(key)) throw new Error(`Duplicate route: ${method} ${path}`)
    seen.add(key)
  }
  const table = routes
    .map((route) => ({ route, pattern: patternOf(route.path), rank: rankOf(route.path) }))
    .sort((a, b) => a.rank.localeCompare(b.rank))

  return (method: string | undefined, path: string) => {
    for (const { route, pattern } of table) {
      const match = route.method === method && pattern.exec(path)
      if (!match) continue
      const params = Object.entries(match.groups ?? {}).map(([name, text]) => [name, decodeURIComponent(text)] as const)
      return { route, params: Object.fromEntries(params) }
    }
    return null
  }
}

function patternOf(path: string) {
  const pattern = path
    .replace(/[.+?^$()[\]{}|\\]/g, '\\$&')
    .replace(/:(\w+)/g, '(?<$1>[^/]+)')
    .replace(/\*$/, '(?<rest>.*)')
  return new RegExp(`^${pattern}$`)
}

/** Segment by segment, a fixed name sorts before a `:name`, and that before `*`. So the domains' order doesn't matter. */
function rankOf(path: string) {
  return path
    .split('/')
    .map((segment) => (segment.includes('*') ? 'c' : segment.includes(':') ? 'b' : 'a'))
    .join('')
}

async function send({ status, headers, body }: Answer, request: IncomingMessage, response: ServerResponse) {
  for (const [name, value] of Object.entries(headers)) response.setHeader(name, value)
  if (Buffer.isBuffer(body)) return sendBytes(status, body, request.headers.range, response)
  if (body === null || request.method === 'HEAD') return void response.writeHead(status).end()
  // The client gets the status and headers at once, even if the first chunk takes a while.
  response.writeHead(status).flushHeaders()
  for await (const chunk of body) {
    if (response.destroyed) return // Leaving the loop also ends the generator.
    response.write(chunk)
  }
  response.end()
}

/** Supports the three forms of a single range: `first-last`, `first-` and `-count`. */
function sendBytes(status: number, body: Buffer, range: string | undefined, response: ServerResponse) {
  response.setHeader('accept-ranges', 'bytes')
  // Without a match, or with `bytes=-`, both parts are empty and the whole body is sent.
  const [, first, last] = (status === 200 && range?.match(/^bytes=(\d*)-(\d*)$/)) || []
  if (!first && !last) return void response.writeHead(status, { 'content-length': body.length }).end(body)
  // Of 10 bytes, `bytes=-3` gives 7 to 9. `bytes=2-5` gives 4 bytes, because the last position is
  // included.
  const start = first ? Number(first) : Math.max(body.length - Number(last), 0)
  const end = first && last ? Math.min(Number(last), body.length - 1) : body.length - 1
  // `bytes=10-` on 10 bytes starts after the end at 9, so it gets a 416 with the real size. An
  // empty body ends at -1 and gets the same.
  if (start > end) return void response.writeHead(416, { 'content-range': `bytes */${body.length}` }).end()
  const part = body.subarray(start, end + 1)
  response.setHeader('content-range', `bytes ${start}-${end}/${body.length}`)
  response.writeHead(206, { 'content-length': part.length }).end(part)
}
