import type { ZodType } from 'zod'
import type { ApiFailure, ApiRequest, Refused } from './api-answer'
import type { Asked, Requests } from './create-calls-requests'

type Question<Reply, Word> = {
  /** Names the request in the log. */
  readonly route: string
  readonly request: ApiRequest
  readonly reply: ZodType<Reply>
  /** The service's words for an answer that isn't "ok": `workspaceRefusal`, or rules of its own. */
  readonly refused: (route: string, answer: ApiFailure, asked: Asked) => Word
}

/** One request from question to checked reply. Anything but "ok" is an answer that the service can give as it stands. */
export async function askRoute<Reply, Word>(
  requests: Requests,
  { route, request, reply, refused }: Question<Reply, Word>,
) {
  const asked = await requests.ask(request)
  if (!asked) return { status: 'not-configured' } as const
  const { answer } = asked
  if (answer.kind !== 'ok') return refused(route, answer, asked)
  return { status: 'ok', reply: requests.read(route, reply, answer.status, answer.body) } as const
}

/** The same, with the reply's fields in the answer itself. */
export async function askFields<Reply extends object, Word extends { readonly status: string }>(
  requests: Requests,
  question: Question<Reply, Word>,
) {
  const answer = await askRoute(requests, question)
  return 'reply' in answer ? { status: 'ok' as const, ...answer.reply } : answer
}

/** A server that doesn't know the route yet. A thing that it didn't find has the code "not_found". */
export function missingRoute({ status, code }: Refused) {
  return status === 404 && code !== 'not_found' ? ({ status: 'not-available' } as const) : null
}
