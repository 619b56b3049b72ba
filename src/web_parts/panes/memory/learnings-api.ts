/*
 * Reads and writes learnings over the web API, and checks the answers against the schemas from
 * which the types are derived. A failed read is reported, unless it was aborted, and its error
 * thrown on. A refused write is reported and becomes a `LearningsApiError`, which may carry a
 * reason for the person. Whatever a write threw ends in `memoryErrorMessage`, which picks the text
 * to show.
 */
import { z } from 'zod'
import { FAILURE_REASON_COPY, failureKind, mayHaveLanded, reportFailure } from '../../runtime/failures/describe-failure'
import { isAbortError, RequestFailure, userMessageFrom } from '../../runtime/failures/request-failure'
import { sendJson } from '../../runtime/relay/request-ok'
import { webFetch } from '../../runtime/relay/web-fetch'
import { MEMORY_MAYBE_SAVED } from './memory-copy'

const LEARNINGS_PATH = '/api/slack-agent/learnings'

/**
 * These are the values of `reviewStatus` and the keys of `counts`. A record over an enum needs
 * each key, so an answer that leaves out one count fails the check.
 */
export const SEGMENTS = ['pending', 'approved', 'rejected'] as const
export const MEMORY_CONTENT_MAX = 1_000

/**
 * Such a field may be absent or null.
 */
const text = z.string().nullish()
const learningSchema = z.object({
  id: z.string(),
  content: z.string(),
  confidence: z.string(),
  provenance: z.object({ label: text }).nullish(),
  channelId: text,
  reviewStatus: z.enum(SEGMENTS),
  reviewedAt: text,
  reviewNote: text,
  createdAt: z.string(),
  updatedAt: z.string(),
})
const learningsResponseSchema = z.object({
  learnings: learningSchema.array(),
  /** They include the rejected learnings that a long list leaves out. */
  counts: z.record(z.enum(SEGMENTS), z.int()),
})
const createdResponseSchema = z.object({ learning: learningSchema })

export type Learning = z.infer<typeof learningSchema>
export type ReviewStatus = Learning['reviewStatus']
export type Learnings = z.infer<typeof learningsResponseSchema>
export type LearningChange = Partial<Pick<Learning, 'content' | 'reviewStatus'>>

/** A write that was answered, but didn't give a stored learning. */
class LearningsApiError extends Error {
  override readonly name = 'LearningsApiError'
  /** What the person should read in place of the write's own message. */
  readonly reason: string | null

  constructor(message: string, reason: string | null = null) {
    super(message)
    this.reason = reason
  }
}

/** From the chosen workspace, unless another one is named. */
export async function fetchLearnings(signal: AbortSignal, workspaceId?: string): Promise<Learnings> {
  try {
    const response = await webFetch(LEARNINGS_PATH, { cache: 'no-store', signal }, workspaceId)
    if (!response.ok) throw await RequestFailure.fromResponse(response)
    // The list is taken whole or not at all: one malformed learning makes the read fail.
    const list = learningsResponseSchema.safeParse(await response.json())
    if (!list.success) throw new Error('Learnings response failed validation')
    return list.data
  } catch (error) {
    // The store aborts a read when a newer one starts or the pane goes, so that isn't worth a
    // report. It is still thrown, to end the caller's wait.
    if (!isAbortError(error)) reportFailure(error, { context: 'slack_agent.learnings.load' })
    throw error
  }
}

/** Gives the stored learning, if the answer holds it. */
export async function patchLearning(id: string, change: LearningChange): Promise<Learning | undefined> {
  const response = await sendJson('PATCH', pathOf(id), change)
  if (!response.ok) await throwApiError(response, 'Failed to update learning', 'update')
  // The change was accepted by now, so a body that can't be read is no failure. It gives
  // undefined, and the store keeps its optimistic learning.
  return createdResponseSchema.safeParse(await response.json().catch(() => null)).data?.learning
}

export async function createLearning(content: string): Promise<Learning> {
  const response = await sendJson('POST', LEARNINGS_PATH, { content })
  if (!response.ok) await throwApiError(response, 'Failed to add fact', 'create')
  const created = createdResponseSchema.safeParse(await response.json())
  // Unlike a change, a new learning needs the answer, which holds the id that replaces the
  // temporary one.
  if (!created.success) throw new LearningsApiError('Create response failed validation')
  return created.data.learning
}

/**
 * Resolves to undefined, so the store has nothing to put back and the row stays away.
 */
export async function deleteLearning(id: string): Promise<undefined> {
  const response = await sendJson('DELETE', pathOf(id))
  if (!response.ok) await throwApiError(response, 'Failed to delete learning', 'delete')
}

async function throwApiError(response: Response, message: string, operation: string): Promise<never> {
  const failure = await RequestFailure.fromResponse(response)
  reportFailure(failure, { context: `slack_agent.learnings.${operation}` })
  const kind = failureKind(failure)
  // The writes' own messages say "Try again", which doesn't help somebody who may not write.
  const rights = kind === 'permission' || kind === 'signed_out' ? FAILURE_REASON_COPY[kind] : null
  // The server's message comes first, then the copy about rights. With neither, the reason is null
  // and the write's own message is shown.
  throw new LearningsApiError(message, userMessageFrom(failure.body) ?? rights)
}

export function memoryErrorMessage(error: unknown, fallback: string): string {
  // `throwApiError` has reported refusals already, so they don't go through the report below.
  if (error instanceof LearningsApiError) return error.reason ?? fallback
  reportFailure(error, { context: 'slack_agent.learnings.write' })
  return mayHaveLanded(error) ? MEMORY_MAYBE_SAVED : fallback
}

/**
 * An id such as "a/b" becomes "a%2Fb" and stays one segment of the path.
 */
const pathOf = (id: string) => `${LEARNINGS_PATH}/${encodeURIComponent(id)}`
