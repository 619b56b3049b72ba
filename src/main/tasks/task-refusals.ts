// Own rules and readers that several parts of the service apply to a refusal.
import { z } from 'zod'
import type { Refused } from '../backend/api/api-answer'

const messageSchema = z.object({ message: z.string().min(1) })
const issuesSchema = z.object({ issues: messageSchema.array() })

export const NOT_AVAILABLE = { status: 'not-available' } as const

/** The API's own sentence about a refusal. */
export function sentenceOf({ body }: Refused): string | null {
  return messageSchema.safeParse(body).data?.message ?? null
}

/** The first issue that a refusal lists, else its own sentence. */
export function firstIssueOf(refused: Refused): string | null {
  return issuesSchema.safeParse(refused.body).data?.issues[0]?.message ?? sentenceOf(refused)
}

export function isInvalidBody({ status, code }: Refused): boolean {
  return status === 400 && code === 'invalid_body'
}

/** An own rule: the list no longer has the status or the person. */
export function invalidChoice({ code }: Refused) {
  if (code === 'invalid_status') return { status: 'invalid', field: 'status' } as const
  return code === 'invalid_assignee' ? ({ status: 'invalid', field: 'assignee' } as const) : null
}

/** An own rule for the routes that report a missing task as "issue_not_found". */
export function missingIssue({ status, code }: Refused) {
  if (status !== 404) return null
  return code === 'issue_not_found' ? ({ status: 'not-found' } as const) : NOT_AVAILABLE
}

/** An own rule for the routes that name nothing which could be missing. */
export function missingFeature({ status, code }: Refused) {
  return status === 404 || code === 'not_found' ? NOT_AVAILABLE : null
}
