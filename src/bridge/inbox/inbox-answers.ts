import type { Refusal } from '../service-answer'
import type { InboxRow } from './inbox-list'

export const INBOX_ANSWER_MAX_LENGTH = 10_000
/** Of an answer that is kept until it is shortened. */
export const INBOX_HELD_ANSWER_MAX = 200_000

export type InboxRefusal = Refusal | { readonly status: 'rate-limited'; readonly retryAfterMs: number | null }

export type InboxDecisionResult =
  | { readonly status: 'ok' }
  | {
      readonly status: 'conflict'
      readonly code: 'action_not_pending_or_not_found' | 'cannot_decide_here'
      readonly decisionStatus: string | null
      readonly message: string | null
      readonly userMessage: string | null
    }
  | { readonly status: 'refused'; readonly userMessage: string | null; readonly forbidden: boolean }
  /** Not approved: its message isn't the one that the person has read. The row has the new one, without pictures. */
  | { readonly status: 'changed'; readonly row: InboxRow }
  | InboxRefusal

/** How the answer to an agent's question went. */
export type InboxAnswerResult =
  | { readonly status: 'ok' | 'already-answered' }
  /** No reply came, so the agent may have it. */
  | { readonly status: 'maybe-sent' }
  /** The agent has it, but the question is still listed. */
  | { readonly status: 'sent-not-cleared' }
  | { readonly status: 'not-sent'; readonly reason: 'out-of-credits' | 'other' }
  /** Nothing was sent: an answer from another sign-in or workspace was still on its way. */
  | { readonly status: 'waited' }
  | InboxRefusal

/** What a page learns of answers that it didn't wait for. "settled" and "failed" are listed once. */
export type InboxAnswerState = { readonly questionId: string } & (
  | { readonly state: 'sending'; readonly sendId: number; readonly text: string }
  | { readonly state: 'settled'; readonly sendId: number; readonly result: InboxAnswerResult }
  | { readonly state: 'failed'; readonly sendId: number }
  | { readonly state: 'sent-not-cleared'; readonly text: string }
)

export const isBlankAnswer = (text: string) => text.trim() === ''
export const isAnswerTooLong = (text: string) => text.length > INBOX_ANSWER_MAX_LENGTH
