// What the relays of the web parts' requests share.
import { type ZodType, z } from 'zod'
import { parseJson } from '../../bridge/parse-json'
import { WEB_NOT_AVAILABLE, WEB_NOT_CONFIGURED, WEB_SIGNED_OUT, type WebAnswer, webJson } from '../../bridge/web-answer'
import type { ApiRequest, Refused } from '../backend/api/api-answer'
import type { Requests } from '../backend/api/create-calls-requests'
import type { Log } from '../backend/logger'

/** What the brief's editor may read of a refusal. A body that doesn't fit gives it nothing. */
const briefRefusalSchema = z.object({
  message: z.string().max(500).optional(),
  field: z.string().max(100).optional(),
  reason: z.string().max(100).optional(),
  serverLastEditedAt: z.string().nullish(),
})

type Deps = {
  readonly requests: Requests
  readonly log: Log
  /** Logged for each refusal. */
  readonly refusedEvent: string
  /** Whether the refusal means that the server lacks the route. */
  readonly isMissingRoute: (refused: Refused) => boolean
  /** The members of a refusal's body that are handed on. The default is the brief editor's. */
  readonly refusalWords?: ZodType<object>
}
type Relayed<Reply> =
  | { readonly kind: 'ok'; readonly status: number; readonly reply: Reply }
  | { readonly kind: 'failed'; readonly answer: WebAnswer }

/** Sends a request, and gives its checked reply or the web answer that stands for its failure. */
export function createWebRelay({
  requests,
  log,
  refusedEvent,
  isMissingRoute,
  refusalWords = briefRefusalSchema,
}: Deps) {
  const failed = (answer: WebAnswer) => ({ kind: 'failed', answer }) as const

  function refusalAnswer(route: string, refused: Refused): WebAnswer {
    const { status, code, body } = refused
    log.warn(refusedEvent, { route, status, code })
    if (isMissingRoute(refused)) return WEB_NOT_AVAILABLE
    return webJson(status, { error: code ?? 'refused', ...refusalWords.safeParse(body).data })
  }

  return async <Reply>(route: string, request: ApiRequest, reply: ZodType<Reply>): Promise<Relayed<Reply>> => {
    const answer = (await requests.ask(request))?.answer
    if (!answer) return failed(WEB_NOT_CONFIGURED)
    switch (answer.kind) {
      case 'signed-out':
        return failed(WEB_SIGNED_OUT)
      case 'unreachable':
        return failed(answer)
      case 'refused':
        return failed(refusalAnswer(route, answer))
      case 'ok':
        return { kind: 'ok', status: answer.status, reply: requests.read(route, reply, answer.status, answer.body) }
    }
  }
}

/** Reads the JSON text of a web request's body, or throws. */
export function checkedBody<Body>(schema: ZodType<Body>, text: string | null): Body {
  const body = schema.safeParse(parseJson(text))
  if (!body.success) throw new Error('Not a body this ask takes')
  return body.data
}
