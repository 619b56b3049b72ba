import type { ChatToolCard } from '../chat/chat-tool-card'
import type { ToolOutcome } from './stream-piece'

/** One row of a saved conversation, about a call or in a chat. */
export type AskRow = QuestionRow | AnswerRow

export type QuestionRow = {
  readonly kind: 'question'
  readonly id: string
  readonly text: string
  readonly createdAt: string
  /** The agent's turn failed. */
  readonly unanswered: boolean
  /** Absent when there are none. */
  readonly attachments?: readonly SavedAttachment[]
  readonly authorUserId?: string
}

export type AnswerRow = {
  readonly kind: 'answer'
  readonly id: string
  /** Empty when the agent only used tools. */
  readonly markdown: string
  readonly tools: readonly AnswerTool[]
  /** Empty on every row but the newest. */
  readonly nextSteps: readonly string[]
  readonly agentId?: string
  readonly createdAt: string
}

export type AnswerTool = { readonly name: string; readonly outcome: ToolOutcome; readonly card?: ChatToolCard }

export type SavedAttachment = {
  readonly id: string
  readonly fileName: string | null
  readonly mimeType: string
  readonly sizeBytes: number
}
