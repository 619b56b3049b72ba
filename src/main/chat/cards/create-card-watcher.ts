import type { StreamPiece } from '../../../bridge/answers/stream-piece'
import type { AgentEvent } from '../../backend/streams/read-ask-stream'
import type { CardLink } from './card-input'
import { mayBecomeCard, readToolCard } from './read-tool-card'

export const CARD_ARGUMENTS_MAX_LENGTH = 200_000

/**
 * Follows the tool calls of one stream. A proposal gives a "pending" card when its arguments end, and every card is
 * read at its result. The later piece stands for the call.
 */
export function createCardWatcher(link: CardLink) {
  const calls = new Map<string, { readonly name: string; argumentsJson: string }>()

  function cardPieces(id: string, result: string | null): StreamPiece[] {
    const call = calls.get(id)
    const card = call && readToolCard({ ...call, id, result, answer: null, link })
    return card ? [{ kind: 'tool-card', toolCallId: id, card }] : []
  }

  return (event: AgentEvent): readonly StreamPiece[] => {
    switch (event.type) {
      case 'TOOL_CALL_START':
        if (mayBecomeCard(event.toolCallName))
          calls.set(event.toolCallId, { name: event.toolCallName, argumentsJson: '' })
        return []
      case 'TOOL_CALL_ARGS': {
        const call = calls.get(event.toolCallId)
        if (!call) return []
        call.argumentsJson += event.delta
        if (call.argumentsJson.length > CARD_ARGUMENTS_MAX_LENGTH) calls.delete(event.toolCallId)
        return []
      }
      case 'TOOL_CALL_END':
        return cardPieces(event.toolCallId, null)
      case 'TOOL_CALL_RESULT': {
        const pieces = cardPieces(event.toolCallId, event.content)
        calls.delete(event.toolCallId)
        return pieces
      }
      default:
        return []
    }
  }
}
