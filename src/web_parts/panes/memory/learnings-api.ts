import { z } from 'zod'
import { reportFailure } from '../../runtime/failures/describe-failure'
import { isAbortError, RequestFailure, userMessageFrom } from '../../runtime/failures/request-failure'
import { requestOk } from '../../runtime/relay/request-ok'
import { webFetch } from '../../runtime/relay/web-fetch'

const LEARNINGS_PATH = '/api/slack-agent/learnings'

export const SEGMENTS = ['pending', 'approved', 'rejected'] as const
export const MEMORY_CONTENT_MAX = 1_000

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

export async function fetchLearnings(signal: AbortSignal): Promise<Learnings> {
  try {
    const response = await webFetch(LEARNINGS_PATH, { cache: 'no-store', signal })
    if (!response.ok) throw await RequestFailure.fromResponse(response)
    const list = learningsResponseSchema.safeParse(await response.json())
    if (!list.success) throw new Error('Learnings response failed validation')
    return list.data
  } catch (error) {
    if (!isAbortError(error)) reportFailure(error, { context: 'slack_agent.learnings.load' })
    throw error
  }
}

/** Gives the stored learning, if the answer holds it. */
export async function patchLearning(id: string, change: LearningChange): Promise<Learning | undefined> {
  const response = await requestOk('PATCH', pathOf(id), change)
  return createdResponseSchema.safeParse(await response.json().catch(() => null)).data?.learning
}

export async function createLearning(content: string): Promise<Learning> {
  const response = await requestOk('POST', LEARNINGS_PATH, { content })
  const created = createdResponseSchema.safeParse(await response.json())
  if (!created.success) throw new Error('Create response failed validation')
  return created.data.learning
}

export async function deleteLearning(id: string): Promise<undefined> {
  await requestOk('DELETE', pathOf(id))
}

export function memoryErrorMessage(error: unknown, fallback: string): string {
  reportFailure(error, { context: 'slack_agent.learnings.write' })
  return (error instanceof RequestFailure && userMessageFrom(error.body)) || fallback
}

const pathOf = (id: string) => `${LEARNINGS_PATH}/${encodeURIComponent(id)}`
