// What all operations of the inbox share: one request helper, one reply check and one refusal log.
import { type ZodType, z } from 'zod'
import type { InboxRefusal } from '../../bridge/inbox/inbox-answers'
import type { ApiRequest, Refused } from '../backend/api/api-answer'
import { askRoute } from '../backend/api/ask-route'
import type { Requests, RequestsOptions } from '../backend/api/create-calls-requests'
import { mapInboxRefusal } from '../backend/api/inbox-refusal'
import type { Log } from '../backend/logger'

export const INBOX_PATH = '/api/desktop/inbox'
export const INBOX_LIST_PATH = `${INBOX_PATH}/items`
export const INBOX_PAGE_SIZE = '20'

const CHANGING_ROUTES = new Set([
  'inbox-approve',
  'inbox-reject',
  'inbox-mention-read',
  'inbox-answer',
  'inbox-task-done',
  'inbox-task-reopen',
])

/** Any record, or no body at all. */
export const answeredSchema = z.object({}).nullable()

/** A text that the server may leave out. */
export const optionalText = z.string().nullable().default(null)

export class UnreadableInbox extends Error {
  override name = 'UnreadableInbox'
  override message = "Vemra sent an inbox that this version of the app can't read."
}

export function createInboxRequests(createRequests: (options: RequestsOptions) => Requests, log: Log): Requests {
  function logRefusal(route: string, refused: Refused) {
    const { status, code } = refused
    const event = CHANGING_ROUTES.has(route) ? 'inbox.not_done' : 'inbox.not_read'
    if (route === 'inbox-answer') log.warn(event, { route, status, code, reason: loggable(fieldOf(refused, 'reason')) })
    else if (status >= 500) log.warn(event, { route, status, requestId: loggable(fieldOf(refused, 'requestId')) })
    else log.warn(event, { route, status, code })
  }
  return {
    ...createRequests({ log, subject: 'the Inbox', logRefusal }),
    read(route, schema, status, body) {
      const reply = schema.safeParse(body)
      if (reply.success) return reply.data
      log.error('inbox.unexpected_reply', { route, status })
      throw new UnreadableInbox()
    },
  }
}

/** A read of something that every inbox has, so "not found" can only mean that the server has no inbox. */
export async function readInbox<Reply>(
  requests: Requests,
  route: string,
  request: Omit<ApiRequest, 'method'>,
  reply: ZodType<Reply>,
) {
  const refused = mapInboxRefusal(requests)
  const answer = await askRoute(requests, { route, request: { method: 'GET', ...request }, reply, refused })
  if (answer.status === 'not-found') throw new Error(`Vemra has no Inbox for the desktop app (${route})`)
  return answer
}

/** A write without a body, whose reply says nothing more than that it was done. */
export async function writeInbox<const Own extends { readonly status: string } = never>(
  requests: Requests,
  route: string,
  path: string,
  own?: (refused: Refused) => Own | null,
): Promise<{ readonly status: 'ok' } | Own | InboxRefusal> {
  const refused = mapInboxRefusal(requests, own)
  const answer = await askRoute(requests, { route, request: { method: 'POST', path }, reply: answeredSchema, refused })
  return 'reply' in answer ? { status: 'ok' } : answer
}

/** A text in a refusal's body. */
export function fieldOf({ body }: Refused, name: string): string | null {
  const value: unknown = typeof body === 'object' && body !== null ? Reflect.get(body, name) : null
  return typeof value === 'string' && value !== '' ? value : null
}

/** The bare "forbidden" of somebody who is no longer in the workspace. A refusal of one thing says why. */
export function isLostWorkspace(refused: Refused): boolean {
  return refused.code === 'forbidden' && fieldOf(refused, 'userMessage') === null
}

/** A code from the server. Free text stays out of the log. */
export function loggable(word: unknown): string | null {
  if (word === null) return null
  return typeof word === 'string' && /^[\w.-]{1,64}$/.test(word) ? word : '<unreadable>'
}
