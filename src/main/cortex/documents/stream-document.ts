import type { StreamAnswer } from '../../backend/api/api-answer'
import type { Requests } from '../../backend/api/create-calls-requests'
import type { VemraClient } from '../../backend/api/create-vemra-client'
import { limitedSignal } from '../../backend/api/limited-signal'
import { readAtMost } from '../../backend/api/read-at-most'

/** What can be uploaded can be downloaded. */
export const CORTEX_DOWNLOAD_MAX_BYTES = 100 * 1_048_576

export type Stream = VemraClient['stream']
export type Streamed = Extract<StreamAnswer, { kind: 'ok' }>
export type FileRoute = { readonly path: string; readonly query?: Readonly<Record<string, string>> }

/** Starts to read a file for the helper's workspace. A redirect is answered. The time limit covers the body too, and a sign-out ends it. */
export async function streamDocument(
  stream: Stream,
  requests: Requests,
  { path, query }: FileRoute,
  timeoutMs: number,
) {
  const { workspaceId } = requests.current()
  const refused = requests.refusedAfterLoss(workspaceId)
  if (refused) return refused
  return stream(
    { method: 'GET', path, query: { ...query, ...(workspaceId && { merchantId: workspaceId }) }, redirect: 'answer' },
    { signal: limitedSignal(requests.signal(), timeoutMs) },
  )
}

export const isRedirect = ({ status }: Streamed) => status >= 300 && status < 400

/** Null when the body is longer than `maxBytes`. */
export const readStreamed = ({ body, headers }: Streamed, maxBytes: number) =>
  readAtMost(new Response(body, { headers }), maxBytes)

/** Cancelling fails when the body has already failed, which changes nothing. */
export const discard = ({ body }: Streamed) => body.cancel().catch(() => {})
