import { type ZodType, z } from 'zod'
import type { Refusal } from '../../../bridge/service-answer'
import type { ApiRequest } from './api-answer'
import type { Requests } from './create-calls-requests'
import { mapWorkspaceRefusal, type RefusalMapping } from './refusals'

/** For a write whose reply isn't used. */
export const unreadReply = z.unknown().transform(() => ({}))

type RouteOptions<Reply, Failure> = {
  /** Names the request in the log. */
  readonly route: string
  readonly request: ApiRequest
  readonly reply: ZodType<Reply>
  /** Maps an answer that isn't "ok". The default is `mapWorkspaceRefusal(requests)`. */
  readonly refused?: RefusalMapping<Failure>
}

type Replied<Reply> = {
  readonly status: 'ok'
  readonly reply: Reply
  /** The workspace that was asked. Null when none was chosen. */
  readonly workspaceId: string | null
}

/** Sends one request and validates its reply. Any answer but "ok" can be returned to the page as it is. */
export async function askRoute<Reply, Failure = Refusal>(
  requests: Requests,
  { route, request, reply, refused }: RouteOptions<Reply, Failure>,
): Promise<Replied<Reply> | Failure | Refusal> {
  const asked = await requests.ask(request)
  if (!asked) return { status: 'not-configured' }
  const { answer } = asked
  if (answer.kind !== 'ok') return (refused ?? mapWorkspaceRefusal(requests))(route, answer, asked)
  return {
    status: 'ok',
    reply: requests.read(route, reply, answer.status, answer.body),
    workspaceId: asked.workspaceId,
  }
}

/** Like `askRoute`, with the reply's fields spread into the answer. */
export async function askFields<Reply extends object, Failure extends { readonly status: string } = Refusal>(
  requests: Requests,
  options: RouteOptions<Reply, Failure>,
) {
  const answer = await askRoute(requests, options)
  return 'reply' in answer ? { status: 'ok' as const, ...answer.reply } : answer
}
