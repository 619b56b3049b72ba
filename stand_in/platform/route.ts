import type { IncomingHttpHeaders } from 'node:http'
import type { Role, Workspace } from './company/create-company'
import type { Person } from './company/people'

/** One line of a service's table. A path may hold `:names` of single segments and end in `*`. */
export type Route<A = PlatformRequest> = {
  readonly method: 'GET' | 'POST' | 'PATCH' | 'PUT' | 'DELETE'
  readonly path: string
  readonly answer: (asked: A) => Answer | Promise<Answer>
}

/** A route of the product API: only a signed-in person in one of their workspaces gets here. */
export type ProductRoute = Route<PlatformRequest & Caller>

export type PlatformRequest = {
  readonly params: Readonly<Record<string, string>>
  readonly query: URLSearchParams
  readonly headers: IncomingHttpHeaders
  readonly bytes: Buffer
  /** The bytes read as JSON; null when there are none or they are something else. */
  readonly body: unknown
}

export type Caller = { readonly person: Person; readonly workspace: Workspace; readonly role: Role }

export type Answer = {
  readonly status: number
  readonly headers: Readonly<Record<string, string>>
  /** Bytes can be asked for in ranges; pieces are sent as they come, until the asker leaves. */
  readonly body: Buffer | AsyncIterable<string> | null
}

export function json(value: unknown, status = 200): Answer {
  return { status, headers: { 'content-type': 'application/json' }, body: Buffer.from(JSON.stringify(value)) }
}

/** The product API's way to say no. `more` is what a code brings along, such as the workspaces to choose from. */
export function refuse(status: number, code: string, more: object = {}): Answer {
  return json({ error: code, ...more }, status)
}

export function file(bytes: Buffer, contentType: string): Answer {
  return { status: 200, headers: { 'content-type': contentType }, body: bytes }
}

export function page(title: string): Answer {
  const text = title.replace(/[&<]/g, (sign) => (sign === '&' ? '&amp;' : '&lt;'))
  const html = `<!doctype html><html lang="en"><meta charset="utf-8"><title>${text}</title><h1>${text}</h1></html>`
  return file(Buffer.from(html), 'text/html; charset=utf-8')
}

/** Each event is sent as JSON. */
export function eventStream(events: AsyncIterable<unknown>): Answer {
  return { status: 200, headers: { 'content-type': 'text/event-stream' }, body: eventLines(events) }
}

async function* eventLines(events: AsyncIterable<unknown>) {
  for await (const event of events) yield `data: ${JSON.stringify(event)}\n\n`
}
