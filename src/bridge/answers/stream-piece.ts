import type { ChatToolCard } from '../chat/chat-tool-card'
import type { StreamMessage } from '../stream-message'

/** One row of chips. */
export const NEXT_STEP_LIMIT = 3
/** For questions about a call and for chat messages alike. */
export const ASK_QUESTION_MAX_LENGTH = 16_000

/** What became of one tool call, reduced to what a single line can say. */
export type ToolOutcome =
  | { readonly kind: 'running' | 'used' | 'done' }
  | { readonly kind: 'failed'; readonly detail: string | null }
  | { readonly kind: 'count'; readonly count: number }
  | { readonly kind: 'status'; readonly status: string }

/** "broken": the stream closed, went silent or failed before the run said how it ended. */
export type EndReason = 'finished' | 'failed' | 'cancelled' | 'broken'

/** One step of an agent's streamed answer. "ended" comes last, exactly once. */
export type StreamPiece =
  | { readonly kind: 'run-started' | 'finished' }
  | { readonly kind: 'text-start' | 'text-end'; readonly messageId: string }
  | { readonly kind: 'text'; readonly messageId: string; readonly delta: string }
  | { readonly kind: 'tool-start'; readonly toolCallId: string; readonly name: string }
  | { readonly kind: 'tool-result'; readonly toolCallId: string; readonly outcome: ToolOutcome }
  | { readonly kind: 'tool-card'; readonly toolCallId: string; readonly card: ChatToolCard }
  | { readonly kind: 'failed'; readonly message: string }
  | { readonly kind: 'next-steps'; readonly labels: readonly string[] }
  | { readonly kind: 'ended'; readonly reason: EndReason }

export type AnswerMessage = StreamMessage<StreamPiece>
