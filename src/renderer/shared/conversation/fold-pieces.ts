/*
 * Reduces the messages of an answer, in order of arrival, to one value that can be drawn.
 * `foldPieces` keeps nothing between calls, so it needs the whole list each time. `phaseOf` reads
 * the same kind of list to tell how far the turn is, and `endMessage` turns an end reason and a
 * failure message, such as the fold yields, into a line of text.
 */
import type { AnswerTool } from '../../../bridge/answers/ask-row'
import { type AnswerMessage, type EndReason, NEXT_STEP_LIMIT } from '../../../bridge/answers/stream-piece'
import { CONVERSATION_COPY } from './conversation-copy'

export type TurnPhase = 'sending' | 'streaming' | 'ended'

/** A streamed answer as far as it has come. */
export type FoldedAnswer = {
  readonly markdown: string
  /** In the order in which they started. */
  readonly tools: readonly (AnswerTool & { readonly id: string })[]
  readonly failedMessage: string | null
  readonly ended: EndReason | null
  readonly nextSteps: readonly string[]
}

export function foldPieces(messages: readonly AnswerMessage[]): FoldedAnswer {
  const texts = new Map<string, string>()
  const tools = new Map<string, FoldedAnswer['tools'][number]>()
  let failedMessage: string | null = null
  let ended: EndReason | null = null
  let nextSteps: readonly string[] = []

  function changeTool(id: string, change: Partial<AnswerTool>) {
    // A result or a card for a step that hasn't started is dropped, because there is no name to
    // show with it.
    const step = tools.get(id)
    if (step) tools.set(id, { ...step, ...change })
  }

  for (const { piece } of messages) {
    switch (piece.kind) {
      case 'text-start':
        // Takes the text's place in the order, as a Map keeps its keys in the order of their first
        // insertion. A repeated start keeps the text so far.
        texts.set(piece.messageId, texts.get(piece.messageId) ?? '')
        break
      case 'text':
        // A delta may come without a `text-start`, and then takes the place itself.
        texts.set(piece.messageId, (texts.get(piece.messageId) ?? '') + piece.delta)
        break
      case 'tool-start': {
        const { toolCallId: id, name } = piece
        // The order of the spreads matters. A first start gets `running`; a repeated one keeps its
        // outcome and card, and only the new name wins. A used `search` that starts again as
        // `find` is still used.
        tools.set(id, { id, outcome: { kind: 'running' }, ...tools.get(id), name })
        break
      }
      case 'tool-result':
        changeTool(piece.toolCallId, { outcome: piece.outcome })
        break
      case 'tool-card':
        changeTool(piece.toolCallId, { card: piece.card })
        break
      case 'failed':
        failedMessage = piece.message
        break
      case 'ended':
        ended = piece.reason
        break
      case 'next-steps':
        // A later list replaces the earlier one, cut to the limit.
        nextSteps = piece.labels.slice(0, NEXT_STEP_LIMIT)
    }
  }
  // Blank texts go before the join, or they would add empty paragraphs. The others keep their own
  // whitespace.
  const markdown = [...texts.values()].filter((text) => /\S/.test(text)).join('\n\n')
  return { markdown, tools: [...tools.values()], failedMessage, ended, nextSteps }
}

export function phaseOf(messages: readonly AnswerMessage[]): TurnPhase {
  if (messages.length === 0) return 'sending'
  return messages.some(({ piece }) => piece.kind === 'ended') ? 'ended' : 'streaming'
}

/** The error line of an answer that has ended. A stopped answer has none: the conversation itself says so. */
export function endMessage(reason: EndReason, failedMessage: string | null): string | null {
  // `||` rather than `??`, so that a message of nothing but spaces also falls back to the standard
  // line.
  if (reason === 'failed') return failedMessage?.trim() || CONVERSATION_COPY.answerFailed
  return reason === 'broken' ? CONVERSATION_COPY.answerBroken : null
}
