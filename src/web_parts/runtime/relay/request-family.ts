import { CORTEX_SLUG_PATTERN } from '../../../bridge/cortex/cortex-limits'
import { createListeners } from '../../../bridge/create-listeners'
import type { WebAnswer } from '../../../bridge/web-answer'
import { jsonResponse, responseOf, sendUnlessAborted } from '../../../renderer/shared/web/web-response'

type WebRequest = {
  /** In upper case. */
  readonly method: string
  /** The path with its query. */
  readonly address: string
  readonly body: unknown
  readonly signal?: AbortSignal
  /** Where the work began that this belongs to. Without it, the chosen workspace. */
  readonly workspaceId?: string
  /** Whether the caller has begun this change itself, with `beginUndoableChange`. */
  readonly hasBegun?: boolean
}

/** Serves the requests of one feature, and gives null for all others. */
export type RequestFamily = (request: WebRequest) => Promise<Response> | null

/** Hands a family's record to main, or to a store of this page. */
export type Send<Record, Answer = WebAnswer> = (record: Record) => Promise<Answer>

type Recognizer<Record> = (method: string, address: string, body: unknown) => Record | null
type Answerer<Record> = (record: Record, signal?: AbortSignal) => Promise<Response>

export function requestFamily<Record>(recordOf: Recognizer<Record>, answer: Answerer<Record>): RequestFamily {
  return ({ method, address, body, signal }) => {
    const record = recordOf(method, address, body)
    return record === null ? null : answer(record, signal)
  }
}

/** The usual answerer. `whenNeedsNewer` gives the response for a server that lacks the route. */
export function answerThrough<Record>(send: Send<Record>, whenNeedsNewer?: () => Response): Answerer<Record> {
  return async (record, signal) => {
    const answer = await sendUnlessAborted(() => send(record), signal)
    return answer.kind === 'needs-newer' && whenNeedsNewer ? whenNeedsNewer() : responseOf(answer)
  }
}

/** Lets a family's web parts hear that the server lacks their routes, so that their host can show a note instead. */
export function createNeedsNewerSignal(message?: string) {
  const listeners = createListeners()
  return {
    subscribe: listeners.add,
    /** Tells the listeners, then gives the 404 for the request that found out. */
    respond(): Response {
      listeners.notify()
      return jsonResponse(404, { error: 'not_available', message })
    },
  }
}

/** Takes "/api/cortex/documents/<slug>/<rest>" apart. `rest` includes the query. */
export function documentAddressOf(address: string): { readonly slug: string; readonly rest: string } | null {
  const [, segment = '', rest = ''] = /^\/api\/cortex\/documents\/([^/?#]+)(\/[^#]*)$/.exec(address) ?? []
  const slug = decodeSegment(segment)
  return CORTEX_SLUG_PATTERN.test(slug) ? { slug, rest } : null
}

/** Empty for a segment that doesn't decode. */
export function decodeSegment(segment: string): string {
  try {
    return decodeURIComponent(segment)
  } catch {
    return ''
  }
}

/** The `body` field of a pane's or widget's record, where a write without one sends "{}". Null if it is no text. */
export function jsonBodyOf(method: string, body: unknown): { readonly body: string | null } | null {
  if (method === 'GET' || method === 'DELETE') return { body: null }
  const text = body ?? '{}'
  return typeof text === 'string' ? { body: text } : null
}
