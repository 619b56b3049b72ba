import { z } from 'zod'
import { RequestFailure } from '../../runtime/failures/request-failure'
import { webFetch } from '../../runtime/relay/web-fetch'

/** The deadline of each save, and of each read of the stored text. */
export const SAVE_TIMEOUT_MS = 10_000

const storedDocumentAnswer = z.object({
  document: z.object({
    contentMarkdown: z.string(),
    updatedAt: z.string(),
    summary: z.string().catch(''),
    rules: z.string().array().catch([]),
  }),
})
export type StoredDocument = Readonly<z.infer<typeof storedDocumentAnswer>['document']>

export const cortexDocumentApiPath = (slug: string) => `/api/cortex/documents/${encodeURIComponent(slug)}`

/** Gives the answer's JSON, or null when it has none. Throws a `RequestFailure`, or an abort error at the deadline. */
export async function requestJson(address: string, timeoutMs: number, init: RequestInit = {}): Promise<unknown> {
  const deadline = new AbortController()
  const timer = setTimeout(() => deadline.abort(new DOMException('The read timed out.', 'AbortError')), timeoutMs)
  try {
    const response = await webFetch(address, { ...init, signal: deadline.signal })
    if (!response.ok) throw await RequestFailure.fromResponse(response)
    return await response.json().catch(() => null)
  } finally {
    clearTimeout(timer)
  }
}

export async function readStoredDocument(address: string, timeoutMs: number) {
  try {
    const answer = storedDocumentAnswer.safeParse(await requestJson(address, timeoutMs))
    if (!answer.success) throw new Error('the answer carried no document text or version')
    return { ok: true, document: answer.data.document } as const
  } catch (cause) {
    return { ok: false, cause } as const
  }
}

/** The text of a document from before documents had one. */
export function buildLegacyMarkdown(summary: string, rules: readonly string[]): string {
  const ruleList = rules.length > 0 ? ['## Rules', ...rules.map((rule) => `- ${rule}`)].join('\n') : ''
  return [summary.trim(), ruleList].filter((section) => section !== '').join('\n\n')
}
