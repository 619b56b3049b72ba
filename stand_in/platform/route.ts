import type { IncomingHttpHeaders } from 'node:http'
import { z } from 'zod'
import { parseJson } from '../../src/bridge/parse-json'
import type { Role, Workspace } from './company/create-company'
import type { Person } from './company/people'

export const METHODS = ['GET', 'HEAD', 'POST', 'PATCH', 'PUT', 'DELETE', 'OPTIONS'] as const
export type Method = (typeof METHODS)[number]

/**
 * A path may hold `:names` of single segments and end in `*`, which arrives as `params.rest`. Where several routes
 * match, the most specific one answers. A GET route also answers HEAD, unless HEAD has a route of its own.
 */
export type Route<Request = PlatformRequest> = {
  readonly method: Method
  readonly path: string
  readonly answer: (request: Request) => Answer | Promise<Answer>
}

/** A route of the product API: only a signed-in person in one of their workspaces gets here. */
export type ProductRoute = Route<ProductRequest>

export type PlatformRequest = {
  readonly params: Readonly<Record<string, string>>
  readonly query: URLSearchParams
  readonly headers: IncomingHttpHeaders
  /** The raw body, for uploads. JSON is read through `withBody`. */
  readonly bytes: Buffer
}

export type Caller = { readonly person: Person; readonly workspace: Workspace; readonly role: Role }
export type ProductRequest = PlatformRequest & Caller

export type Answer = {
  readonly status: number
  readonly headers: Readonly<Record<string, string>>
  /** A buffer supports range requests. An iterable is streamed until it ends or the client disconnects. */
  readonly body: Buffer | AsyncIterable<string | Uint8Array> | null
}

/** Gives `answer` the request's JSON as a typed `body`. A body that fails the schema is refused with a 400. */
export function withBody<Body, Request extends PlatformRequest = ProductRequest>(
  schema: z.ZodType<Body>,
  answer: (request: NoInfer<Request & { readonly body: Body }>) => Answer | Promise<Answer>,
): Route<Request>['answer'] {
  return (request) => {
    const parsed = schema.safeParse(parseJson(request.bytes.toString()))
    if (!parsed.success) return refuse(400, 'invalid_body', { message: z.prettifyError(parsed.error) })
    return answer({ ...request, body: parsed.data })
  }
}

export function json(value: unknown, status = 200): Answer {
  return { status, headers: { 'content-type': 'application/json' }, body: Buffer.from(JSON.stringify(value)) }
}

/** An error of the product API. `details` is what the code brings along, such as the workspaces to choose from. */
export function refuse(status: number, code: string, details: object = {}): Answer {
  return json({ error: code, ...details }, status)
}

/** An answer without a body: a 204, a redirect, the answer to HEAD. */
export function empty(status: number, headers: Answer['headers'] = {}): Answer {
  return { status, headers, body: null }
}

export function file(bytes: Buffer, contentType: string): Answer {
  return { status: 200, headers: { 'content-type': contentType }, body: bytes }
}

/** `markup` follows the heading as it is. */
export function page(title: string, markup = ''): Answer {
  const text = title.replace(/[&<]/g, (sign) => (sign === '&' ? '&amp;' : '&lt;'))
  const html = `<!doctype html><html lang="en"><meta charset="utf-8"><title>${text}</title><h1>${text}</h1>${markup}</html>`
  return file(Buffer.from(html), 'text/html; charset=utf-8')
}

/** Server-sent events, each as JSON. */
export function eventStream(events: AsyncIterable<unknown>): Answer {
  return { status: 200, headers: { 'content-type': 'text/event-stream' }, body: eventLines(events) }
}

async function* eventLines(events: AsyncIterable<unknown>) {
  for await (const event of events) yield `data: ${JSON.stringify(event)}\n\n`
}
