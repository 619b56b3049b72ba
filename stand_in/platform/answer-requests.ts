import type { IncomingMessage, ServerResponse } from 'node:http'
import { buffer } from 'node:stream/consumers'
import { setTimeout as wait } from 'node:timers/promises'
import type { Faults } from './faults'
import { type Answer, json, page, type Route, refuse } from './route'

/** The listener of one server: finds the route, runs into the faults, sends the answer. */
export function answerRequests({ routes, faults }: { routes: readonly Route[]; faults: Faults }) {
  const table = routes.map((route) => ({ ...route, pattern: patternOf(route.path) }))

  async function answerTo(request: IncomingMessage, { pathname, searchParams }: URL): Promise<Answer> {
    const bytes = await buffer(request)
    for (const { method, pattern, answer } of table) {
      const match = method === request.method && pattern.exec(pathname)
      if (!match) continue
      const params = Object.fromEntries(
        Object.entries(match.groups ?? {}).map(([name, text]) => [name, decodeURIComponent(text)]),
      )
      return answer({ params, query: searchParams, headers: request.headers, bytes, body: readJson(bytes) })
    }
    return json({ message: `Nothing answers ${request.method} ${pathname}` }, 404) // No code: the route is missing.
  }

  return async (request: IncomingMessage, response: ServerResponse) => {
    const url = new URL(request.url ?? '/', 'https://platform.invalid')
    const fault = faults.meet(url.pathname)
    if (fault?.kind === 'slow') await wait(fault.ms)
    if (fault?.kind === 'drop') return void request.socket.destroy()
    if (fault?.kind === 'nonsense') return send(page('Welcome to our guest Wi-Fi'), request, response)
    if (fault?.kind === 'refuse') {
      const { status, code, retryAfterSeconds } = fault
      if (retryAfterSeconds !== undefined) response.setHeader('retry-after', retryAfterSeconds)
      return send(refuse(status, code, { code, message: code }), request, response) // Sign-in reads the last two.
    }
    try {
      await send(await answerTo(request, url), request, response)
    } catch (error) {
      console.error(`The local platform failed at ${request.method} ${url.pathname}:`, error)
      if (response.headersSent) response.destroy()
      else await send(refuse(500, 'internal_error'), request, response)
    }
  }
}

function patternOf(path: string) {
  const pattern = path
    .replace(/[.+?^$()[\]{}|\\]/g, '\\$&')
    .replace(/:(\w+)/g, '(?<$1>[^/]+)')
    .replace(/\*$/, '.*')
  return new RegExp(`^${pattern}$`)
}

function readJson(bytes: Buffer): unknown {
  try {
    return JSON.parse(bytes.toString())
  } catch {
    return null // A file, a form or nothing.
  }
}

async function send({ status, headers, body }: Answer, request: IncomingMessage, response: ServerResponse) {
  for (const [name, value] of Object.entries(headers)) response.setHeader(name, value)
  if (body === null) return void response.writeHead(status).end()
  if (Buffer.isBuffer(body)) return sendBytes(status, body, request.headers.range, response)
  response.writeHead(status).flushHeaders()
  for await (const piece of body) {
    if (response.destroyed) return // Leaving the loop ends the pieces at their source, too.
    response.write(piece)
  }
  response.end()
}

/** A player that seeks asks for a part: from one byte to another, from one to the end, or the last so many. */
function sendBytes(status: number, body: Buffer, range: string | undefined, response: ServerResponse) {
  response.setHeader('accept-ranges', 'bytes')
  const [, first, last] = (status === 200 && range?.match(/^bytes=(\d*)-(\d*)$/)) || []
  if (!first && !last) return void response.writeHead(status, { 'content-length': body.length }).end(body)
  const start = first ? Number(first) : Math.max(body.length - Number(last), 0)
  const end = first && last ? Math.min(Number(last), body.length - 1) : body.length - 1
  if (start > end) return void response.writeHead(416, { 'content-range': `bytes */${body.length}` }).end()
  const part = body.subarray(start, end + 1)
  response.setHeader('content-range', `bytes ${start}-${end}/${body.length}`)
  response.writeHead(206, { 'content-length': part.length }).end(part)
}
